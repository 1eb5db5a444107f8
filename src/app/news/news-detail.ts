import { Component, inject, signal, type OnDestroy, type OnInit } from '@angular/core';
import { FormControl } from '@angular/forms';
import { MatButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { ownTexts } from '@core/config/own-texts';
import { KelNgUiFileUploadMobile } from '@framework/files/mobile/file-upload-mobile';
import { SanitizeHtml } from '@framework/files/sanitize-html';
import { ViewBase } from '@framework/screens/bases/view-base';
import { injectGoBack } from '@framework/screens/inject-go-back';
import { LoadState } from '@framework/screens/load-state';
import { UnreadList } from '@framework/screens/unread-list';
import type { NewsItem } from './news-item';
import { NewsService } from './news-service';

/** The full text of the news item whose card was clicked. */
@Component({
  selector: 'app-detalhes-noticia-mobile',
  imports: [KelNgUiFileUploadMobile, LoadState, MatButton, MatIcon, SanitizeHtml, UnreadList],
  templateUrl: './news-detail.html',
  styleUrl: './news-detail.scss',
})
export class NewsDetail extends ViewBase<NewsItem | undefined> implements OnInit, OnDestroy {
  readonly #news = inject(NewsService);
  readonly goBack = injectGoBack();

  protected readonly attachments = new FormControl<File[]>([], { nonNullable: true });
  protected readonly hasFiles = signal(false);
  protected readonly areFilesMissing = signal(false);
  protected readonly filesMissing = ownTexts({
    pt: 'Não foi possível carregar todos os anexos.',
    en: 'Not all attachments could be loaded.',
  });

  constructor() {
    super();
    this.viewName.set(this.viewService.getAppName());
    this.content.set(this.#news.getNoticia());
  }

  override ngOnInit(): void {
    if (this.content()) super.ngOnInit();
    else this.goBack();
  }

  ngOnDestroy(): void {
    this.#news.setNoticia(undefined);
  }

  override setConfigurations(): void {
    void this.showWhenRead(this.readFiles(), () => {});
  }

  protected async readFiles(): Promise<void> {
    const documents = this.content()?.DOCS ?? [];
    this.areFilesMissing.set(false);
    const files = await this.unlessOvertaken(this.#news.getFiles(documents));
    this.attachments.setValue(files);
    this.hasFiles.set(files.length > 0);
    this.areFilesMissing.set(files.length < documents.length);
  }
}
