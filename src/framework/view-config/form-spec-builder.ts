import { Injectable } from '@angular/core';
import { FormSpec } from './form-spec';
import type { ViewConfig } from './view-config';

@Injectable({ providedIn: 'root' })
export class KelFwFormSpecBuilder {
  /** The result keeps the maps that the view has now, also when a later load replaces them. */
  build(viewConfig: Partial<ViewConfig>): FormSpec {
    return new FormSpec({ ...viewConfig });
  }
}
