import {
  afterNextRender,
  Component,
  forwardRef,
  inject,
  input,
  model,
  output,
  signal,
  viewChild,
  type ElementRef,
  type OnChanges,
  type OnInit,
  type SimpleChanges,
} from '@angular/core';
import { NG_VALUE_ACCESSOR, type ControlValueAccessor } from '@angular/forms';
import { EditorCommandExecutorService } from './command-executor-service';
import {
  canEnableToolbarOptions,
  canResize,
  defaultEditorConfig,
  getEditorConfiguration,
  type EditorConfig,
} from './editor-config';
import { EditorGrippie } from './grippie';
import { cleanHtml } from './html/clean-html';
import { EditorMessageLine } from './message-line';
import { EditorMessageService } from './message-service';
import { restoreSelection, saveSelection } from './selection';
import { EditorToolbar } from './toolbar/toolbar';

/** A browser leaves a line break in an area that has been emptied. */
const isEmpty = (html: string) => html === '' || html === '<br>';

/** Edits the HTML text of a form control. Disabling the control has no effect: use `editable`. */
@Component({
  selector: 'kel-ng-ui-editor-wysiwyg',
  imports: [EditorGrippie, EditorMessageLine, EditorToolbar],
  providers: [
    EditorCommandExecutorService,
    EditorMessageService,
    { provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => KelNgUiEditor), multi: true },
  ],
  templateUrl: './editor.html',
  styleUrl: './editor.scss',
})
export class KelNgUiEditor implements ControlValueAccessor, OnChanges, OnInit {
  /** The first config is completed in place with the defaults. A later one is used as it is. */
  readonly config = input<EditorConfig>();
  // Except for `resizer`, each of these inputs overrides the same key in the first `config`.
  // Changing them later has no effect.
  readonly editable = input<boolean>();
  readonly spellcheck = input<boolean>();
  readonly placeholder = input<string>();
  readonly translate = input<string>();
  /**
   * The editing area's height. Without a value, this gets the height of the first rendering.
   * `EditorGrippie` changes it.
   */
  readonly height = model<string>();
  readonly minHeight = input<string>();
  readonly width = input<string>();
  readonly minWidth = input<string>();
  readonly toolbar = input<string[][]>();
  readonly showToolbar = input<boolean>();
  readonly enableToolbar = input<boolean>();
  readonly imageEndPoint = input<string>();
  /** For resizing, "stack" shows the `EditorGrippie`, and "basic" the browser's own handle. */
  readonly resizer = input('stack');

  /** The editing area's name for screen readers. By default, its placeholder. */
  readonly label = input('');
  readonly isRequired = input(false);
  readonly isInvalid = input(false);
  /** The id of the element that holds the error message. */
  readonly errorId = input<string>();

  /* eslint-disable @angular-eslint/no-output-native -- the native events of these names don't bubble */
  readonly focus = output<'focus'>();
  readonly blur = output<'blur'>();
  /* eslint-enable @angular-eslint/no-output-native */

  readonly Utils = {
    getEditorConfiguration,
    canEnableToolbarOptions,
    canResize,
    saveSelection,
    restoreSelection,
  };

  protected readonly settings = signal<EditorConfig>(defaultEditorConfig());
  protected readonly showsPlaceholder = signal(true);
  protected readonly drawnHeight = signal(0);
  protected readonly holdsFocus = signal(false);
  protected ownPlaceholder?: string;

  private readonly areaRef = viewChild.required<ElementRef<HTMLElement>>('area');
  readonly #executor = inject(EditorCommandExecutorService);
  readonly #messages = inject(EditorMessageService);
  #onChange?: (html: string) => void;
  #onTouched?: () => void;

  constructor() {
    afterNextRender(() => {
      this.drawnHeight.set(this.#area.offsetHeight);
      this.height.update((height) => height ?? `${this.drawnHeight()}px`);
    });
  }

  ngOnChanges({ config }: SimpleChanges): void {
    if (config && !config.firstChange) this.settings.set(this.config() ?? defaultEditorConfig());
  }

  ngOnInit(): void {
    const defaults = defaultEditorConfig();
    const keys = Object.keys(defaults) as (keyof EditorConfig)[];
    const inputs: EditorConfig = Object.fromEntries(keys.map((key) => [key, this[key]()]));
    this.settings.set(getEditorConfiguration(this.config() ?? {}, defaults, inputs));
    this.ownPlaceholder = inputs.placeholder;
    this.executeCommand('enableObjectResizing');
  }

  writeValue(value: string | null | undefined): void {
    const html = value ?? '';
    this.showsPlaceholder.set(isEmpty(html));
    // Writing the same HTML again would move the caret and lose the undo steps.
    if (html !== this.#area.innerHTML) this.#area.innerHTML = isEmpty(html) ? '' : cleanHtml(html);
  }

  registerOnChange(onChange: (html: string) => void): void {
    this.#onChange = onChange;
  }

  registerOnTouched(onTouched: () => void): void {
    this.#onTouched = onTouched;
  }

  executeCommand(command: string): void {
    if (this.#executor.savedSelection) {
      // In a read-only editor, undo and redo would change another field of the page.
      if (!this.settings().editable) return;
      this.#returnToText();
    }
    this.#messages.tellFailureOf(() => this.#executor.execute(command));
  }

  resizeTextArea(delta: number): void {
    const height = `${Math.max(0, Math.round(this.#area.offsetHeight + delta))}px`;
    this.height.set(height);
    this.#area.style.height = height;
    this.drawnHeight.set(this.#area.offsetHeight);
  }

  protected reportInput(): void {
    if (!this.#onChange) return;
    const html = this.#area.innerHTML;
    this.#onChange(html);
    this.showsPlaceholder.set(isEmpty(html));
  }

  protected leaveText(): void {
    this.#executor.savedSelection = saveSelection();
    this.#onTouched?.();
    this.blur.emit('blur');
  }

  /** Tapping a button on an iPhone doesn't blur the area, so `leaveText` isn't called. */
  protected storeSelectionOnPress(): void {
    if (document.activeElement === this.#area) this.#executor.savedSelection = saveSelection();
  }

  protected handOnFocus(event: FocusEvent): void {
    if (!staysInside(event)) this.#area.focus();
  }

  protected noteFocusOut(event: FocusEvent): void {
    this.holdsFocus.set(staysInside(event));
  }

  get #area(): HTMLElement {
    return this.areaRef().nativeElement;
  }

  /** Restores focus and selection, since a command changes whichever editor has the selection. */
  #returnToText(): void {
    const isHere = this.#area.contains(saveSelection()?.commonAncestorContainer ?? null);
    this.#area.focus({ preventScroll: true });
    if (!isHere) restoreSelection(this.#executor.savedSelection);
  }
}

/** Whether the focus moves within the listening element, and not into or out of it. */
export function staysInside({ currentTarget, relatedTarget }: FocusEvent): boolean {
  return relatedTarget instanceof Node && (currentTarget as Node).contains(relatedTarget);
}
