import type { TFunction } from 'i18next';

/** Texts whose translation key differs from their name in this file. */
const keys = {
  noRowsLabel: 'No_rows',
  noResultsOverlayLabel: 'No_results_found',
  toolbarQuickFilterPlaceholder: 'Search_placeholder',
  toolbarQuickFilterLabel: 'Search',
  toolbarQuickFilterDeleteIconLabel: 'Clear',
  columnsManagementSearchTitle: 'Search',
  columnsManagementNoColumns: 'No_columns',
  filterPanelAddFilter: 'Add_filter',
  filterPanelRemoveAll: 'Remove_all',
  filterPanelDeleteIconLabel: 'Delete',
  filterPanelLogicOperator: 'Logic_operator',
  filterPanelOperator: 'Operator',
  filterPanelOperatorAnd: 'And',
  filterPanelOperatorOr: 'Or',
  filterPanelColumns: 'Columns',
  filterPanelInputLabel: 'Value',
  filterPanelInputPlaceholder: 'Filter_value',
} as const;

/** Texts whose translation key is the same as their name in this file. */
const names = [
  'filterOperatorContains',
  'filterOperatorDoesNotContain',
  'filterOperatorEquals',
  'filterOperatorDoesNotEqual',
  'filterOperatorStartsWith',
  'filterOperatorEndsWith',
  'filterOperatorIsEmpty',
  'filterOperatorIsNotEmpty',
  'filterOperatorIsAnyOf',
  'filterOperator=',
  'filterOperator!=',
  'filterOperator>',
  'filterOperator>=',
  'filterOperator<',
  'filterOperator<=',
  'columnMenuLabel',
  'columnMenuManageColumns',
  'columnMenuFilter',
  'columnMenuHideColumn',
  'columnMenuUnsort',
  'columnMenuSortAsc',
  'columnMenuSortDesc',
  'footerTotalRows',
  'pinToLeft',
  'pinToRight',
  'unpin',
  'treeDataExpand',
  'treeDataCollapse',
  'columnsPanelShowAllButton',
  'columnsPanelHideAllButton',
] as const;

type FixedText = keyof typeof keys | (typeof names)[number];

export interface GridLocaleText extends Record<FixedText, string> {
  groupColumn: (name: string) => string;
  unGroupColumn: (name: string) => string;
}

export function buildGridLocaleText(t: TFunction): GridLocaleText {
  const fixed = Object.fromEntries([
    ...Object.entries(keys).map(([name, key]) => [name, t(key)]),
    ...names.map((name) => [name, t(name)]),
  ]) as Record<FixedText, string>;

  return {
    ...fixed,
    groupColumn: (name) => t('groupColumn', { name }),
    unGroupColumn: (name) => t('unGroupColumn', { name }),
  };
}
