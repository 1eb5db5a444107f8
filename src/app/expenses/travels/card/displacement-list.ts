import { Component, computed, input } from '@angular/core';
import { MatIcon } from '@angular/material/icon';
import { ReadCardBase } from '@framework/screens/bases/read-card-base';
import type { ViewConfig } from '@framework/view-config/view-config';
import { TravelDisplacement } from '../travel-displacement';
import type { TravelRecord } from '../travel-rows';
import type { TravelDisplacementRecord } from '../travel-part-rows';

type Row = TravelDisplacementRecord | TravelDisplacement;

/**
 * One leg of a travel in one line: from where to where, and when it starts. Renders nothing for a
 * blank leg.
 */
@Component({
  selector: 'displacement-item',
  imports: [MatIcon],
  template: `
    @if (leg(); as leg) {
      <p>
        <mat-icon>{{ isReturn() ? 'west' : 'east' }}</mat-icon>
        @if (isVisible('displacementRoute')) {
          <span class="kel-unseen">{{ labelText('displacementRoute') }}</span>
          <span>{{ leg.ZONE_1_DESC }} - {{ leg.ZONE_2_DESC }}</span>
        }
        @if (isVisible('displacementStart')) {
          <span class="kel-unseen">{{ labelText('displacementStart') }}</span>
          <small>{{ leg.D_START }} {{ leg.H_START }}</small>
        }
      </p>
    }
  `,
  styles: `
    p {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 0 var(--kel-space-2);
      min-height: 2rem;
      margin: 0;
    }

    mat-icon {
      width: 1em;
      height: 1em;
      color: var(--mat-sys-on-surface-variant);
      font-size: 1.125rem;
    }

    small {
      margin-left: auto;
      color: var(--mat-sys-on-surface-variant);
      font: var(--mat-sys-body-small);
    }
  `,
})
export class DisplacementItem extends ReadCardBase<undefined> {
  readonly displacement = input.required<Row>();
  /** Where the travel began. A leg that ends there is the way back. */
  readonly home = input<string>();

  protected readonly leg = computed(() => {
    const row = this.displacement();
    return row instanceof TravelDisplacement ? undefined : row;
  });
  protected readonly isReturn = computed(() => this.leg()?.ZONE_2_DESC === this.home());
}

/** A travel's legs, as one tinted block on its card. */
@Component({
  selector: 'displacement-list',
  imports: [DisplacementItem],
  template: `
    @for (displacement of displacements(); track $index) {
      <displacement-item
        [displacement]="displacement"
        [home]="travel()?.DEPARTURE_LOCAL"
        [viewConfig]="viewConfig()"
      />
    }
  `,
  styles: `
    :host {
      display: block;
      margin-bottom: var(--kel-space-2);
      padding: var(--kel-space-2) var(--kel-space-3);
      border-radius: var(--mat-sys-corner-small);
      background: var(--mat-sys-surface-container-low);
    }

    :host(.none) {
      display: none;
    }
  `,
  host: { '[class.none]': 'isEmpty()' },
})
export class DisplacementList {
  readonly travel = input<TravelRecord>();
  readonly displacements = input<readonly Row[]>([]);
  readonly viewConfig = input<ViewConfig>();

  protected readonly isEmpty = computed(() =>
    this.displacements().every((row) => row instanceof TravelDisplacement),
  );
}
