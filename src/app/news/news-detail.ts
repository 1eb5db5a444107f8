import { Component, inject, type OnDestroy, type OnInit } from '@angular/core';
import { FormControl } from '@angular/forms';
import { MatButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { ActivatedRoute, Router } from '@angular/router';
import { KelNgUiFileUploadMobile } from '@framework/files/mobile/file-upload-mobile';
import { SanitizeHtml } from '@framework/files/sanitize-html';
import { ViewBase } from '@framework/screens/bases/view-base';
import { LoadState } from '@framework/screens/load-state';
import type { NewsItem } from './news-item';
import { NewsService } from './news-service';

/** The item whose card was pressed, whole. */
@Component({
  selector: 'app-detalhes-noticia-mobile',
  imports: [KelNgUiFileUploadMobile, LoadState, MatButton, MatIcon, SanitizeHtml],
  templateUrl: './news-detail.html',
  styleUrl: './news-detail.scss',
})
export class NewsDetail extends ViewBase<NewsItem | undefined> implements OnInit, OnDestroy {
  readonly #news = inject(NewsService);
  readonly #router = inject(Router);
  readonly #route = inject(ActivatedRoute);

  protected readonly attachments = new FormControl<File[]>([], { nonNullable: true });

  constructor() {
    super();
    this.viewName.set(this.viewService.getAppName());
    this.content.set(this.#news.getNoticia());
  }

  override ngOnInit(): void {
    // This address leaves the history, or the back button would lead into it again and again.
    if (this.content()) super.ngOnInit();
    else void this.#router.navigate(['../'], { relativeTo: this.#route, replaceUrl: true });
  }

  ngOnDestroy(): void {
    this.#news.setNoticia(undefined);
  }

  override setConfigurations(): void {
    const downloads = this.#news.getFiles(this.content()?.DOCS ?? []);
    void this.showWhenRead(downloads, (files) => this.attachments.setValue(files));
  }

  goBack(): void {
    void this.#router.navigate(['../'], { relativeTo: this.#route });
  }
}
