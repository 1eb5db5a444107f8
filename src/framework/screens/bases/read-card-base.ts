import { Directive, type OnInit } from '@angular/core';
import { ViewBase } from './view-base';

/**
 * A read-only card of a list. The list passes in `content` and `viewConfig`, so the card renders at
 * once, without a request.
 */
@Directive()
export abstract class ReadCardBase<T> extends ViewBase<T> implements OnInit {
  override ngOnInit(): void {
    this.buildSpec();
    this.loaded.set(true);
  }
}
