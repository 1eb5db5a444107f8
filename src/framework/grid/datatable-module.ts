import { NgModule } from '@angular/core';
import { KelNgUiDatatableComponent } from './datatable';

/** For a host that imports modules. It provides nothing: each host brings its `DatatableService`. */
@NgModule({ imports: [KelNgUiDatatableComponent], exports: [KelNgUiDatatableComponent] })
export class KelNgUiDatatableModule {}
