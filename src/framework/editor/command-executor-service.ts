import { HttpClient, type HttpEvent } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { withScheme } from '@framework/values/links';
import { isSafeAddress } from './html/clean-html';
import { escapeHtml } from './html/html-references';
import { keepCaret, restoreSelection } from './selection';

const LISTS = ['insertUnorderedList', 'insertOrderedList'];

export interface EditorLink {
  urlLink: string;
  urlText: string;
  urlNewTab: boolean;
}

export interface EditorVideo {
  videoUrl: string;
  width: string;
  height: string;
}

/**
 * Runs the browser's editing commands for one editor. The errors that it throws have texts for the
 * editor's message line.
 */
@Injectable()
export class EditorCommandExecutorService {
  readonly #http = inject(HttpClient);

  /** What was selected when the user last left the editing area. */
  savedSelection?: Range;

  /** Acts on the page's current selection, and not on `savedSelection`. */
  execute(command: string): void {
    if (command === 'enableObjectResizing') return void run(command, 'true', true);
    if (!this.savedSelection) throw new Error('Range out of Editor');
    if (command === 'blockquote') run('formatBlock', 'blockquote');
    else if (command === 'removeBlockquote') run('formatBlock', 'div');
    else if (LISTS.includes(command)) keepCaret(() => run(command));
    else run(command);
  }

  /** With `urlNewTab`, inserts a new link that shows `urlText`. Else links the selected content. */
  createLink({ urlLink: typed, urlText, urlNewTab }: EditorLink): void {
    const range = this.#storedRange();
    const urlLink = withScheme(typed);
    requireSafe('a', urlLink);
    if (urlNewTab && window.getSelection()?.type === 'Range') {
      throw new Error('Only new links can be inserted. You cannot edit URL`s');
    }
    if (!restoreSelection(range)) return;
    if (!urlNewTab) return void run('createLink', urlLink);
    const link = startTag('a', { href: urlLink, target: '_blank' });
    this.insertHtml(`${link}${escapeHtml(urlText)}</a>`);
  }

  insertHtml(markup: string): void {
    if (!run('insertHTML', markup)) throw new Error('Unable to perform the operation');
  }

  #storedRange(): Range {
    if (!this.savedSelection) throw new Error('Range out of the editor');
    return this.savedSelection;
  }

  // Public API: organisations' own screens use these.

  insertImage(address: string): void {
    const range = this.#storedRange();
    if (!address) return;
    requireSafe('img', address);
    if (restoreSelection(range) && !run('insertImage', address)) throw new Error('Invalid URL');
  }

  insertVideo(video: EditorVideo | undefined): void {
    const range = this.#storedRange();
    if (!video || !restoreSelection(range)) return;
    const { videoUrl: src, width, height } = video;
    if (this.isYoutubeLink(src)) {
      requireSafe('iframe', src);
      return this.insertHtml(`${startTag('iframe', { width, height, src })}</iframe>`);
    }
    if (!this.checkTagSupportInBrowser('video')) throw new Error('Unable to insert video');
    if (!this.isValidURL(src)) throw new Error('Invalid video URL');
    requireSafe('source', src);
    const player = startTag('video', { width, height, controls: 'true' });
    this.insertHtml(`${player}${startTag('source', { src })}</video>`);
  }

  /** The response's `url` is the address to give to `insertImage`. */
  uploadImage(file?: File, endPoint?: string): Observable<HttpEvent<{ url: string }>> {
    if (!endPoint) throw new Error('Image Endpoint isn`t provided or invalid');
    if (!file) throw new Error('Invalid Image');
    const form = new FormData();
    form.append('file', file);
    const options = { observe: 'events', reportProgress: true } as const;
    return this.#http.post<{ url: string }>(endPoint, form, options);
  }

  /** Colours the text if `target` is "textColor", and otherwise the background. */
  insertColor(colour: string, target: string): void {
    if (!restoreSelection(this.#storedRange())) return;
    this.checkSelection();
    run(target === 'textColor' ? 'foreColor' : 'hiliteColor', colour);
  }

  setFontSize(size: string | number): void {
    this.#restyle(`font-size: ${size}${this.isNumeric(size) ? 'px' : ''};`);
  }

  setFontName(family: string): void {
    this.#restyle(`font-family: ${family};`);
  }

  /** Removes the content of `savedSelection` from the editor, and returns its text. */
  deleteAndGetElement(): string | false {
    if (!this.savedSelection) return false;
    const text = this.savedSelection.toString();
    this.savedSelection.deleteContents();
    return text;
  }

  checkSelection(): true {
    if (!this.savedSelection?.toString()) throw new Error('No Selection Made');
    return true;
  }

  isNumeric(text: string | number): boolean {
    return /^-?\d+$/.test(String(text));
  }

  isValidURL(address: string): boolean {
    return /https?:\/\/\S/.test(address);
  }

  isYoutubeLink(address: string): boolean {
    return /^(https?:\/\/)?(www.)?(youtube\.com|youtu\.be)\/./.test(address);
  }

  checkTagSupportInBrowser(tag: string): boolean {
    return !(document.createElement(tag) instanceof HTMLUnknownElement);
  }

  #restyle(style: string): void {
    const range = this.#storedRange();
    this.checkSelection();
    const text = escapeHtml(this.deleteAndGetElement() || '');
    if (restoreSelection(range)) this.insertHtml(`${startTag('span', { style })}${text}</span>`);
  }
}

/**
 * `execCommand` is marked deprecated, but has no successor: nothing else edits the area's own
 * markup and keeps the browser's undo. Returns false in a browser without it.
 */
function run(command: string, value?: string, showUi = false): boolean {
  return 'execCommand' in document && document.execCommand(command, showUi, value);
}

function requireSafe(tag: string, address: string): void {
  if (!isSafeAddress(tag, address)) throw new Error('Invalid URL');
}

function startTag(tag: string, attributes: Record<string, string>): string {
  const pairs = Object.entries(attributes).map(
    ([name, value]) => ` ${name}="${escapeHtml(String(value))}"`,
  );
  return `<${tag}${pairs.join('')}>`;
}
