import { NgModule } from '@angular/core';
import { KelNgUiDatatableComponent } from './datatable';

/** The grid as an `NgModule`. A component that imports it must also provide `DatatableService`. */
@NgModule({ imports: [KelNgUiDatatableComponent], exports: [KelNgUiDatatableComponent] })
export class KelNgUiDatatableModule {}
