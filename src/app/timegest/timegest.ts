import { Component, inject } from '@angular/core';
import { RouterOutlet } from '@angular/router';
import { AuthService } from '@core/auth/auth-service';
import { ViewBase } from '@framework/screens/bases/view-base';

/** The host of the time area. Its screens start on their own, without waiting for its view. */
@Component({
  selector: 'app-timegest',
  imports: [RouterOutlet],
  template: '<router-outlet />',
})
export class Timegest extends ViewBase {
  readonly #auth = inject(AuthService);

  constructor() {
    super();
    this.viewName.set('FenwaGestaoTempo');
  }

  override beforeGetView(): void {
    super.beforeGetView();
    this.paramNames = ['pv_cad_nre'];
    this.paramValues = [String(this.#auth.getAuthUser().userCode)];
  }
}
