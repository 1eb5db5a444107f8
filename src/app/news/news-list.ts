import { Component, inject } from '@angular/core';
import { askedEarly } from '@core/asked-early';
import { ConfigService } from '@core/config/config-service';
import { HttpApiService } from '@core/http/http-api-service';
import { GrowingList } from '@framework/records/growing-list';
import { MoreCards } from '@framework/records/more-cards';
import { RecordCards } from '@framework/records/record-cards';
import { EmployeeViewBase } from '@framework/screens/bases/employee-view-base';
import { LoadState } from '@framework/screens/load-state';
import { NewsCard } from './news-card';
import { toNewsItem, type NewsItem } from './news-item';
import { NewsService } from './news-service';

@Component({
  selector: 'app-noticias-mobile',
  imports: [LoadState, MoreCards, NewsCard, RecordCards],
  template: `
    @if (loaded()) {
      <record-cards [empty]="!content().length" [noData]="getLabel('noData')">
        @for (item of visibleCards(); track item) {
          <app-noticias-card-mobile
            [content]="item"
            [viewConfig]="viewConfig()"
            (opened)="cards.leave(NAME)"
          />
        }
      </record-cards>
      <more-cards [list]="cards" />
    } @else {
      <load-state [page]="this" />
    }
  `,
})
export class NewsListComponent extends EmployeeViewBase<NewsItem[]> {
  readonly #server = inject(HttpApiService).getHttpServer();
  readonly #config = inject(ConfigService);
  readonly #news = inject(NewsService);
  #rows = askedEarly(this.#news.get());

  protected readonly NAME = 'news';
  protected readonly cards = new GrowingList<NewsItem>();
  readonly visibleCards = this.cards.visible;
  readonly sliceBy = this.cards.sliceBy;
  readonly loadingMore = this.cards.loadingMore;

  constructor() {
    super();
    this.viewName.set(this.viewService.getAppName());
    // Without this, the base class would clear the approval process and deselect the employee.
    this.colabService.setWfProc(this.colabService.getWfProc());
  }

  /** The news is the same for every employee, so it's read again only after a failure. */
  override start(): Promise<void> {
    if (this.error()) this.#rows = askedEarly(this.#news.get());
    return super.start();
  }

  override acColaborador(): void {
    this.colabService.hideColabAutocompleteVisble();
  }

  override setConfigurations(): void {
    void this.showWhenRead(this.#rows, (rows) => {
      const language = this.#config.getLanguage();
      this.content.set(rows.map((row) => toNewsItem(row, this.#server, language)));
      this.cards.set(this.content(), this.NAME);
    });
  }

  loadMore(): void {
    this.cards.loadMore();
  }
}
