import { Injectable } from '@angular/core';
import { FormSpec } from './form-spec';
import type { ViewConfig } from './view-config';

@Injectable({ providedIn: 'root' })
export class KelFwFormSpecBuilder {
  /** Copies the view, so that loading it again later doesn't change the result. */
  build(viewConfig: Partial<ViewConfig>): FormSpec {
    return new FormSpec({ ...viewConfig });
  }
}
