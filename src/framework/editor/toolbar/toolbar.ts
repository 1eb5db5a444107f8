import { FocusKeyManager } from '@angular/cdk/a11y';
import {
  Component,
  computed,
  DestroyRef,
  inject,
  Injector,
  input,
  linkedSignal,
  output,
  signal,
  viewChildren,
  type OnInit,
} from '@angular/core';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { MatTooltip } from '@angular/material/tooltip';
import { ownTexts } from '@core/config/own-texts';
import { injectDialog } from '@core/inject-dialog';
import type { FieldMap } from '@framework/view-config/view-config';
import { EditorCommandExecutorService } from '../command-executor-service';
import { canEnableToolbarOptions, type EditorConfig } from '../editor-config';
import { EditorMessageService } from '../message-service';
import { LinkDialog, type LinkDialogData, type LinkForm } from './link-dialog';
import { BUTTON_GROUPS, type ToolbarButton } from './toolbar-buttons';
import { EditorToolbarViewConfigService } from './toolbar-view-config-service';

/** The editor's formatting buttons. They are one Tab stop: arrow keys move between them. */
@Component({
  selector: 'kel-wysiwyg-editor-toolbar',
  imports: [MatIcon, MatIconButton, MatTooltip],
  templateUrl: './toolbar.html',
  styleUrl: './toolbar.scss',
})
export class EditorToolbar implements OnInit {
  readonly config = input.required<EditorConfig>();
  readonly execute = output<string>();
  readonly viewConfig = signal<FieldMap | undefined>(undefined);

  protected readonly name = ownTexts({ pt: 'Formatação', en: 'Formatting' });
  protected readonly groups = computed(() =>
    BUTTON_GROUPS.map((group) => group.filter(({ name }) => this.canEnableToolbarOptions(name))),
  );
  protected readonly tabStop = linkedSignal(() => this.groups().flat().at(0));
  private readonly buttons = viewChildren(MatIconButton);
  protected readonly keys = new FocusKeyManager(this.buttons, inject(Injector))
    .withHorizontalOrientation('ltr')
    .withHomeAndEnd()
    .withWrap();

  readonly #views = inject(EditorToolbarViewConfigService);
  readonly #executor = inject(EditorCommandExecutorService);
  readonly #messages = inject(EditorMessageService);
  readonly #dialogs = injectDialog();

  constructor() {
    inject(DestroyRef).onDestroy(() => this.keys.destroy());
  }

  ngOnInit(): void {
    void this.#views.getViewConfig().then((view) => this.viewConfig.set(view?.view));
  }

  canEnableToolbarOptions(name: string): boolean {
    return canEnableToolbarOptions(name, this.config().toolbar);
  }

  triggerCommand(command: string): void {
    this.execute.emit(command);
  }

  openLinkDialog(): void {
    const data: LinkDialogData = { viewConfig: this.viewConfig() ?? {} };
    this.#dialogs
      .open<LinkDialog, LinkForm>(LinkDialog, { data })
      .afterClosed()
      .subscribe((form) => {
        if (form) this.#messages.tellFailureOf(() => this.#executor.createLink(form.getRawValue()));
      });
  }

  protected press({ command }: ToolbarButton): void {
    if (command === 'link') this.openLinkDialog();
    else this.triggerCommand(command);
  }

  protected tooltipOf({ key, name }: ToolbarButton): string {
    return this.viewConfig()?.[key]?.label || name;
  }

  protected stopAt(button: ToolbarButton, drawn: MatIconButton): void {
    this.tabStop.set(button);
    this.keys.updateActiveItem(drawn);
  }
}
