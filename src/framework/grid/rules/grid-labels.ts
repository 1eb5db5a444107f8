const pt = {
  emptyMessage: 'Sem resultados',
  interface: {
    exportLabel: 'Exportar',
    importLabel: 'Importar',
    actionsLabel: 'ACÇÕES',
    filtersLabel: 'FILTROS AVANÇADOS',
    columnsACLabel: 'Adicione um filtro',
    filtersACLabel: 'Adicionar template',
    saveFilterLabel: 'Gravar',
    newFilterLabel: 'Novo',
    removeFilterLabel: 'Remover',
    clearFilterLabel: 'Limpar',
    filterLabel: 'Filtro',
    saveFilterMessage: 'Confirme a gravação do',
    removeFilterMessage: 'Confirme a remoção do',
    inputLabel: 'Nome',
    inputRequiredLabel: 'Campo Obrigatório',
    cancelLabel: 'CANCELAR',
    confirmLabel: 'CONFIRMAR',
    successMessage: 'Submetido com sucesso',
  },
  settings: { lowDensityLabel: 'Baixa Densidade', highDensityLabel: 'Alta Densidade' },
  footer: {
    pagingLabel: '##CURRENT## - ##SIZE## de ##TOTAL##',
    resultsLabel: 'Resultados',
    activeFiltersLabel: 'Filtros Ativos',
  },
};

export type GridLabels = typeof pt;

const en: GridLabels = {
  emptyMessage: 'No results',
  interface: {
    exportLabel: 'Export',
    importLabel: 'Import',
    actionsLabel: 'ACTIONS',
    filtersLabel: 'ADVANCED FILTERS',
    columnsACLabel: 'Add a filter',
    filtersACLabel: 'Saved filters',
    saveFilterLabel: 'Save',
    newFilterLabel: 'New',
    removeFilterLabel: 'Remove',
    clearFilterLabel: 'Clear',
    filterLabel: 'Filter',
    saveFilterMessage: 'Confirm saving',
    removeFilterMessage: 'Confirm removing',
    inputLabel: 'Name',
    inputRequiredLabel: 'Required field',
    cancelLabel: 'CANCEL',
    confirmLabel: 'CONFIRM',
    successMessage: 'Submitted successfully',
  },
  settings: { lowDensityLabel: 'Low Density', highDensityLabel: 'High Density' },
  footer: {
    pagingLabel: '##CURRENT## - ##SIZE## of ##TOTAL##',
    resultsLabel: 'Results',
    activeFiltersLabel: 'Active Filters',
  },
};

/** The grid's texts, where the parent component gives no others. */
export const GRID_LABELS = { pt, en };
