import { Directive, type OnInit } from '@angular/core';
import { ViewBase } from './view-base';

/** A card that shows its `content` by its list's `viewConfig`: whole at its first drawing, and without a request. */
@Directive()
export abstract class ReadCardBase<T> extends ViewBase<T> implements OnInit {
  override ngOnInit(): void {
    this.buildSpec();
    this.loaded.set(true);
  }
}
