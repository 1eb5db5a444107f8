import { Injectable } from '@angular/core';
import { FormSpec } from './form-spec';
import type { ViewConfig } from './view-config';

@Injectable({ providedIn: 'root' })
export class KelFwFormSpecBuilder {
  /** The result keeps the view's current maps, even if the view is loaded again later. */
  build(viewConfig: Partial<ViewConfig>): FormSpec {
    return new FormSpec({ ...viewConfig });
  }
}
