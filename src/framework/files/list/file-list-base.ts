import { LiveAnnouncer } from '@angular/cdk/a11y';
import {
  computed,
  DestroyRef,
  Directive,
  ElementRef,
  inject,
  input,
  output,
  signal,
  viewChild,
  type OnChanges,
  type SimpleChanges,
} from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import type { Subscription } from 'rxjs';
import { MessageBar } from '@core/message-bar/message-bar';
import { nextTurn } from '@core/next-turn';
import { RepeatedPresses } from '@core/presses';
import { FormReads } from '@framework/screens/bases/form-reads';
import type { ViewConfig } from '@framework/view-config/view-config';
import { KelNgValidatorsService } from '@framework/view-config/validation/validators-service';
import { filesIn, isImage } from '../file-facts';
import { injectFileActionNames } from '../file-action-names';
import { controlOrOwn, type Flag, type Setting } from '../file-settings';
import { KelNgUiFileService } from '../file-service';
import type { ProcessId } from '../wfm-document';

export interface UploadedFileEntry {
  /** The address of an image's preview. Empty for other files, and if no preview has loaded. */
  base64: string;
  file: File;
}

/** For each control, the file that was picked last. Without `multiple`, no earlier one is added. */
const latestPicks = new WeakMap<AbstractControl, File>();

/** Systems without an office suite give these files no MIME type. */
const OFTEN_UNTYPED = ['xlsx', 'docx'];

/** The base of the browser's uploader and the phone's file list. Keeps the files in a control. */
@Directive({ host: { '[attr.id]': 'null' } })
export abstract class FileListBase implements OnChanges {
  readonly id = input<string | null>();
  /** The process whose documents fill a control that starts without a value. */
  readonly wfProcId = input<ProcessId>();
  /** MIME types, separated by commas without spaces. */
  readonly supportedFiles = input<Setting>();
  /** In bytes. */
  readonly maximumFileSize = input<Setting<number | string>>();
  readonly label = input<Setting>();
  readonly controller = input.required({ transform: controlOrOwn });
  readonly multiple = input<Flag>();
  readonly canUpload = input<Flag>();
  readonly canDownload = input<Flag>();
  readonly canRemove = input<Flag>();
  readonly canCrop = input<Flag>();
  /** "round", "square" or "panoramic". */
  readonly imageType = input<Setting>();
  readonly imageQuality = input<Setting>();
  readonly imageWidthResize = input<Setting>();
  readonly imageHeightResize = input<Setting>();
  readonly viewConfig = input<ViewConfig | null>();
  /** The dialog that the list sits in. */
  readonly dialogRef = input<object | null>();

  readonly fileAccept = output<File[]>();
  /** Emits the remaining files, or `undefined` if the last one was removed. */
  readonly fileRemove = output<File[] | undefined>();

  readonly loaded = signal(false);
  readonly uploadedFiles = signal<UploadedFileEntry[]>([]);
  readonly errorMessages = signal<string[]>([]);
  readonly files = computed(() => this.uploadedFiles().map(({ file }) => file));
  readonly supportedFileTypes = computed(() => {
    const types = this.supportedFiles();
    // An organisation's view may contain a list instead of a text.
    return types ? String(types).split(',') : [];
  });

  protected readonly maximum = computed(() => Number(this.maximumFileSize()) || 0);
  protected readonly names = injectFileActionNames();
  protected readonly lifetime = inject(DestroyRef);
  protected readonly sizeText = (bytes: number) => this.getSize(bytes);
  private readonly trigger = viewChild('trigger', { read: ElementRef<HTMLElement> });

  readonly #documents = inject(KelNgUiFileService);
  readonly #announcer = inject(LiveAnnouncer);
  readonly #bar = inject(MessageBar);
  readonly #presses = inject(RepeatedPresses);
  #following?: Subscription;

  constructor() {
    this.lifetime.onDestroy(() => this.#following?.unsubscribe());
  }

  abstract getSize(bytes: number): string;
  abstract downloadFile(file: File): void;
  /** Resolves to `undefined` if the image can't be read, after informing the user. */
  protected abstract readPreview(file: File): Promise<string | undefined>;

  ngOnChanges(changes: SimpleChanges): void {
    if (changes['controller']) void this.start(this.controller());
  }

  /** Chosen, dropped and photographed files all come in here. */
  onFileInput(input: { files: ArrayLike<unknown> | null }): void {
    const files = Array.from(input.files ?? []).filter((file) => file instanceof File);
    const valid = files.filter((file) => this.isFileValid(file) === 0);
    void this.#acceptAll(valid);
    for (const file of files) if (this.isFileValid(file) !== 0) this.rejectHandler(file);
  }

  /** -3 empty, -2 too large, -1 of a type that is not accepted, 0 valid. */
  isFileValid(file: File): -3 | -2 | -1 | 0 {
    if (!file.size) return -3;
    if (this.maximum() && file.size > this.maximum()) return -2;
    const knownByName = OFTEN_UNTYPED.some(
      (type) => file.name.endsWith(`.${type}`) && this.#typeNames().includes(type),
    );
    return this.#isListed(file) || (!file.type && knownByName) ? 0 : -1;
  }

  /**
   * Adds the file to the list, or without `multiple` replaces the listed one. It is added only after
   * it has been read. Until then the form can't be saved, and asks before it closes. Resolves to
   * whether the file was added.
   */
  async acceptHandler(picked: File, emit = true): Promise<boolean> {
    const control = this.controller();
    const reading = this.#read(picked);
    const target = this.multiple() ? picked : this;
    FormReads.of(control).ask({ owner: control, target, name: picked.name }, () => reading);
    latestPicks.set(control, picked);
    const wasPristine = control.root.pristine;
    // Not the control: that would count as filled in, even if the file can't be read.
    if (emit) control.parent?.markAsDirty();

    const entry = await reading;
    // Lets a stored record's form become pristine again.
    if (!entry && wasPristine) control.updateValueAndValidity();
    const isReplaced = !this.multiple() && latestPicks.get(control) !== picked;
    if (!entry || isReplaced || control !== this.controller()) return false;
    // If this list has closed meanwhile, another one may have changed the control.
    this.#show(filesIn(control.value));
    const entries = [...(this.multiple() ? this.uploadedFiles() : []), entry];
    const files = emit ? this.change(entries) : this.#store(entries);
    if (emit && !this.lifetime.destroyed) this.fileAccept.emit(files);
    return true;
  }

  rejectHandler(file: File): void {
    const verdict = this.isFileValid(file);
    if (verdict === -3) {
      const text = KelNgValidatorsService.getValidatorErrorMessage('fileEmpty');
      return this.addError([file.name, text].filter(Boolean).join(' - '));
    }
    if (verdict === -2) {
      const limit = message('fileDropSize', '##SIZE##', this.getSize(this.maximum()));
      this.addError(`${file.name} - ${this.getSize(file.size)} - ${limit}`);
    }
    if (verdict !== 0 && !this.#isListed(file)) {
      const types = this.supportedFileTypesLabel().replaceAll('.', '*.');
      this.addError(message('fileDropExt', '##TYPES##', types) || file.name);
    }
  }

  removeFile(index: number): void {
    const { name } = this.files()[index];
    const files = this.change(this.uploadedFiles().filter((_, place) => place !== index));
    this.fileRemove.emit(files.length ? files : undefined);
    this.keepFocus();
    void this.#announcer.announce(`${this.names().spoken.removed}: ${name}`);
  }

  supportedFileTypesLabel(): string {
    return this.#typeNames()
      .map((name) => `.${name}`)
      .join(', ');
  }

  /** The file extension for the part of a MIME type after its "/". By default, that part itself. */
  decodeMimeType(subtype: string): string {
    return subtype;
  }

  protected async start(control: AbstractControl): Promise<void> {
    this.#following?.unsubscribe();
    const following = control.valueChanges.subscribe((value) => this.#show(filesIn(value)));
    this.#following = following;

    let files = filesIn(control.value);
    if (!control.value && this.wfProcId()) {
      this.loaded.set(false);
      ({ files } = await this.#documents.getAttachments(this.wfProcId()));
      if (following.closed) return;
    } else if (!control.value) {
      control.setValue([], { emitEvent: false });
    }
    this.#show(files);
    this.loaded.set(true);
    if (!files.length) return;
    // This change of value may enable the form's description field, which must not happen while the
    // form is being rendered.
    nextTurn(() => following.closed || this.#store(this.uploadedFiles()));
  }

  protected takeFrom(chooser: HTMLInputElement): void {
    this.onFileInput(chooser);
    // Empty the input: otherwise choosing the same file again would raise no change event.
    chooser.value = '';
  }

  /**
   * Stores a change by the user. Marks the control dirty first, because a form marks itself
   * pristine again if the change brings back its loaded values.
   */
  protected change(entries: UploadedFileEntry[]): File[] {
    this.controller().markAsDirty();
    this.controller().markAsTouched();
    return this.#store(entries);
  }

  /** Tells the user why a file isn't added. */
  protected refuse(reason: string): undefined {
    this.#bar.show({ message: reason, status: 0 });
  }

  protected addError(text: string): void {
    this.errorMessages.update((messages) => [...messages, text]);
  }

  /** Moves the focus to the button that adds files: the clicked one is about to disappear. */
  protected keepFocus(): void {
    // The next file or message moves to the place of the removed one: a double click must not
    // remove both.
    this.#presses.swallowRest();
    this.trigger()?.nativeElement.focus({ preventScroll: true });
  }

  async #acceptAll(files: File[]): Promise<void> {
    const control = this.controller();
    const added: string[] = [];
    // One after the other, so that the list has them in the same order.
    for (const file of files) {
      // The list may belong to another record by now.
      if (control !== this.controller()) return;
      if (await this.acceptHandler(file)) added.push(file.name);
    }
    // One announcement for all files: a second one would interrupt the first.
    if (added.length) void this.#announcer.announce(added.join(', '));
  }

  /** Resolves to `undefined` if the file can't be read, after informing the user. */
  async #read(picked: File): Promise<UploadedFileEntry | undefined> {
    try {
      const file = await inMemory(picked);
      if (await isRenamedHeic(file)) return this.refuse(this.names().unreadableImage);
      const base64 = isImage(file) ? await this.readPreview(file) : '';
      return base64 === undefined ? undefined : { base64, file };
    } catch {
      return this.refuse(this.names().unreadable(picked.name));
    }
  }

  #store(entries: UploadedFileEntry[]): File[] {
    this.uploadedFiles.set(entries);
    const files = [...this.files()];
    this.controller().setValue(files);
    return files;
  }

  /**
   * Lists the control's files. A file whose preview can't be read stays in the list, because the
   * next save sends it too.
   */
  #show(files: File[]): void {
    const known = new Map(this.uploadedFiles().map((entry) => [entry.file, entry]));
    this.uploadedFiles.set(files.map((file) => known.get(file) ?? { base64: '', file }));
    for (const file of files) if (isImage(file) && !known.has(file)) void this.#addPreview(file);
  }

  async #addPreview(file: File): Promise<void> {
    const base64 = (await this.readPreview(file)) ?? '';
    this.uploadedFiles.update((entries) =>
      entries.map((entry) => (entry.file === file ? { base64, file } : entry)),
    );
  }

  #isListed(file: File): boolean {
    const types = this.supportedFileTypes();
    return !types.length || types.includes(file.type);
  }

  #typeNames(): string[] {
    return this.supportedFileTypes()
      .map((type) => type.split('/')[1])
      .filter((subtype) => !!subtype)
      .map((subtype) => this.decodeMimeType(subtype));
  }
}

/**
 * A copy that no longer depends on the disk. If the user changes, moves or deletes a chosen file, or
 * Android withdraws it, browsers send the form without it, in part, or not at all.
 */
async function inMemory(file: File): Promise<File> {
  const { name, type, lastModified } = file;
  return new File([await file.arrayBuffer()], name, { type, lastModified });
}

/** Whether it's an iPhone's picture that somebody has named ".jpg": few programs open those. */
const isRenamedHeic = async (file: File) =>
  /^image\/(jpeg|png|gif)$/.test(file.type) &&
  // AVIF pictures begin in the same way, but browsers open them.
  /^ftyp(?!avi)/.test(await file.slice(4, 12).text());

function message(type: string, marker: string, value: string): string {
  return (KelNgValidatorsService.getValidatorErrorMessage(type) || '').replace(marker, () => value);
}
