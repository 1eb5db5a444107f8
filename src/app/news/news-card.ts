import { Location } from '@angular/common';
import { Component, inject, output } from '@angular/core';
import { MatIcon } from '@angular/material/icon';
import { ActivatedRoute, Router } from '@angular/router';
import { ReadCardBase } from '@framework/screens/bases/read-card-base';
import type { NewsItem } from './news-item';
import { NewsService } from './news-service';

/** One item of the list. Its title is a link that lies over the whole card. */
@Component({
  selector: 'app-noticias-card-mobile',
  imports: [MatIcon],
  template: `
    @let item = content();
    <div class="picture">
      <mat-icon>newspaper</mat-icon>
      @if (item.FOTO_NOME) {
        <img alt="" loading="lazy" [src]="item.FOTO_LINK" />
      }
    </div>
    <div class="texts">
      <small>{{ item.DATA_PUBLICACAO }}</small>
      <h2>
        <a [href]="href" (click)="$event.preventDefault(); onClick()">{{ item.TITULOTRUNC }}</a>
      </h2>
      <p>{{ item.SUBTITULOTRUNC }}</p>
    </div>
  `,
  styleUrl: './news-card.scss',
  host: { class: 'kel-card' },
})
export class NewsCard extends ReadCardBase<NewsItem> {
  readonly #news = inject(NewsService);
  readonly #router = inject(Router);
  readonly #page = this.#router.createUrlTree(['DetalhesNoticia'], {
    relativeTo: inject(ActivatedRoute),
  });

  /** Emits just before the item's page opens. */
  readonly opened = output();

  protected readonly href = inject(Location).prepareExternalUrl(this.#page.toString());

  onClick(): void {
    this.#news.setNoticia(this.content());
    this.opened.emit();
    void this.#router.navigateByUrl(this.#page);
  }
}
