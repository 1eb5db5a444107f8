import { added, type FieldOverride, type FieldOverrides, type Twin } from '../additions';
import { perOrganisation } from '../organisation';

/** Lets users edit a tab. The record's shipped views don't: each organisation decides. */
export const mayEdit = (): Record<string, FieldOverride> => ({
  switch: { label: { pt: 'Editar', en: 'Edit' }, visible: true, type: '1', modes: ['view'] },
});

/** The text that a tab shows if it can't be read. The record's shipped views have none. */
export const failure = (pt: string, en: string): Record<string, FieldOverride> => ({
  error: { label: { pt, en }, visible: true, type: '1', modes: ['view'] },
});

const beta = (): FieldOverrides => ({
  Tarvelo: {
    badge: { label: { pt: 'Em análise', en: 'Under review' } },
    noData: { label: { pt: 'Ainda não há registos', en: 'No records yet' } },
  },
});

/**
 * A test may replace the rules of a view:
 * `fieldOverridesOf(hr.acme)[view] = { key: { visible: false } }`.
 */
export const fieldOverridesOf = perOrganisation((org) => {
  const views: FieldOverrides = org.code === 'beta' ? beta() : {};
  for (const [view, keys] of added(org, 'fieldRules').flatMap((some) => Object.entries(some))) {
    views[view] = { ...views[view], ...structuredClone(keys) };
  }
  return views;
});

export interface MessageOverride {
  type: string;
  pattern?: string;
  errorMessage: Twin;
}

export const messageOverridesOf = perOrganisation((org): MessageOverride[] =>
  org.code === 'beta'
    ? [
        {
          type: 'required',
          errorMessage: { pt: 'Preencha este campo.', en: 'Fill in this field.' },
        },
      ]
    : [],
);
