import { Component, inject, type OnDestroy, type OnInit } from '@angular/core';
import { RouterOutlet } from '@angular/router';
import { AuthService } from '@core/auth/auth-service';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';

/**
 * The parent of all approval screens. These are always for the signed-in user, never for a selected
 * colleague.
 */
@Component({ selector: 'app-workflow', imports: [RouterOutlet], template: '<router-outlet />' })
export class Workflow implements OnInit, OnDestroy {
  readonly #toolbar = inject(ToolbarService);
  readonly #colleagues = inject(KelColaboradorService);
  readonly #auth = inject(AuthService);

  ngOnInit(): void {
    this.#toolbar.resetHeaderLocation();
    this.#colleagues.hideColabAutocompleteVisble();
    this.#colleagues.clear();
  }

  /**
   * Selects the user again. Otherwise the colleague picker would be empty above the user's own
   * record.
   */
  ngOnDestroy(): void {
    const { userId, userCode } = this.#auth.getAuthUser();
    if (userId >= 0) this.#colleagues.setColaborador(userCode);
  }
}
