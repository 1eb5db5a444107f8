import { Component, DestroyRef, inject, input, output, signal, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { AbstractControl } from '@angular/forms';
import { of, type Observable } from 'rxjs';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { KelNgUiAutocomplete } from '@framework/fields/autocomplete/autocomplete';
import type { Declaration } from './declaration';
import { DeclarationsService } from './declarations-service';

/** Picks one of the employee's declarations. Shows the projected content if there are none. */
@Component({
  selector: 'declaracoes-ac',
  imports: [KelNgUiAutocomplete, KelNgUiPreloader],
  template: `
    @if (declarations(); as declarations) {
      <kel-ng-ui-autocomplete
        filterMode="local"
        valueValidator="id"
        descValidator="description"
        [label]="label()"
        [controller]="controller()"
        [listOfValues]="declarations"
        [showFunction]="descriptionOf"
      />
      @if (isEmpty()) {
        <ng-content />
      }
    } @else {
      <kel-ng-ui-preloader />
    }
  `,
  styles: ':host { --kel-preloader-height: 4.875rem }',
})
export class DeclaracoesAc implements OnInit {
  readonly label = input('');
  readonly controller = input.required<AbstractControl>();
  /** The list could not be read. */
  readonly failed = output<unknown>();

  readonly #service = inject(DeclarationsService);
  readonly #lifetime = inject(DestroyRef);

  protected readonly declarations = signal<Observable<Declaration[]> | undefined>(undefined);
  protected readonly isEmpty = signal(false);
  protected readonly descriptionOf = (item: unknown) => (item as Declaration).description;

  ngOnInit(): void {
    this.#service
      .get()
      .pipe(takeUntilDestroyed(this.#lifetime))
      .subscribe({
        next: (declarations) => {
          if (declarations.length === 1) this.controller().setValue(declarations[0]);
          this.isEmpty.set(!declarations.length);
          this.declarations.set(of(declarations));
        },
        error: (failure) => this.failed.emit(failure),
      });
  }
}
