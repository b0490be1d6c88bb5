import type { TFunction } from 'i18next';
import { pageLocale } from '../../domain/formats/pageLocale';

/** Texts whose translation key differs from their name in this file. */
const keys = {
  noRowsLabel: 'No_rows',
  noResultsOverlayLabel: 'No_results_found',
  toolbarDensity: 'Density',
  toolbarDensityLabel: 'Density',
  toolbarDensityCompact: 'Compact',
  toolbarDensityStandard: 'Standard',
  toolbarDensityComfortable: 'Comfortable',
  toolbarColumns: 'Columns',
  toolbarColumnsLabel: 'Select_columns',
  toolbarFilters: 'Filters',
  toolbarFiltersLabel: 'Show_filters',
  toolbarFiltersTooltipHide: 'Hide_filters',
  toolbarFiltersTooltipShow: 'Show_filters',
  toolbarQuickFilterPlaceholder: 'Search_placeholder',
  toolbarQuickFilterLabel: 'Search',
  toolbarQuickFilterDeleteIconLabel: 'Clear',
  toolbarExport: 'Export',
  toolbarExportLabel: 'Export',
  toolbarExportCSV: 'Download_as_CSV',
  toolbarExportPrint: 'Print',
  toolbarExportExcel: 'Download_as_Excel',
  columnsManagementSearchTitle: 'Search',
  columnsManagementNoColumns: 'No_columns',
  columnsManagementShowHideAllText: 'Show_Hide_All',
  columnsManagementReset: 'Reset',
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
  'filterOperatorIs',
  'filterOperatorNot',
  'filterOperatorAfter',
  'filterOperatorOnOrAfter',
  'filterOperatorBefore',
  'filterOperatorOnOrBefore',
  'filterOperatorIsEmpty',
  'filterOperatorIsNotEmpty',
  'filterOperatorIsAnyOf',
  'filterOperator=',
  'filterOperator!=',
  'filterOperator>',
  'filterOperator>=',
  'filterOperator<',
  'filterOperator<=',
  'headerFilterOperatorContains',
  'headerFilterOperatorDoesNotContain',
  'headerFilterOperatorEquals',
  'headerFilterOperatorDoesNotEqual',
  'headerFilterOperatorStartsWith',
  'headerFilterOperatorEndsWith',
  'headerFilterOperatorIs',
  'headerFilterOperatorNot',
  'headerFilterOperatorAfter',
  'headerFilterOperatorOnOrAfter',
  'headerFilterOperatorBefore',
  'headerFilterOperatorOnOrBefore',
  'headerFilterOperatorIsEmpty',
  'headerFilterOperatorIsNotEmpty',
  'headerFilterOperatorIsAnyOf',
  'headerFilterOperator=',
  'headerFilterOperator!=',
  'headerFilterOperator>',
  'headerFilterOperator>=',
  'headerFilterOperator<',
  'headerFilterOperator<=',
  'filterValueAny',
  'filterValueTrue',
  'filterValueFalse',
  'columnMenuLabel',
  'columnMenuShowColumns',
  'columnMenuManageColumns',
  'columnMenuFilter',
  'columnMenuHideColumn',
  'columnMenuUnsort',
  'columnMenuSortAsc',
  'columnMenuSortDesc',
  'columnHeaderFiltersLabel',
  'columnHeaderSortIconLabel',
  'footerTotalRows',
  'checkboxSelectionHeaderName',
  'checkboxSelectionSelectAllRows',
  'checkboxSelectionUnselectAllRows',
  'checkboxSelectionSelectRow',
  'checkboxSelectionUnselectRow',
  'booleanCellTrueLabel',
  'booleanCellFalseLabel',
  'actionsCellMore',
  'pinToLeft',
  'pinToRight',
  'unpin',
  'treeDataGroupingHeaderName',
  'treeDataExpand',
  'treeDataCollapse',
  'groupingColumnHeaderName',
  'detailPanelToggle',
  'expandDetailPanel',
  'collapseDetailPanel',
  'rowReorderingHeaderName',
  'aggregationMenuItemHeader',
  'aggregationFunctionLabelSum',
  'aggregationFunctionLabelAvg',
  'aggregationFunctionLabelMin',
  'aggregationFunctionLabelMax',
  'aggregationFunctionLabelSize',
  'columnMenuSortRemove',
  'columnMenuPinLeft',
  'columnMenuPinRight',
  'columnMenuGroupBy',
  'columnMenuUngroup',
  'columnsPanelShowAllButton',
  'columnsPanelHideAllButton',
] as const;

type FixedText = keyof typeof keys | (typeof names)[number];

export interface GridLocaleText extends Record<FixedText, string> {
  groupColumn: (name: string) => string;
  unGroupColumn: (name: string) => string;
  toolbarFiltersTooltipActive: (count: number) => string;
  columnHeaderFiltersTooltipActive: (count: number) => string;
  footerRowSelected: (count: number) => string;
  footerTotalVisibleRows: (visible: number, total: number) => string;
}

/** The grid's texts in the operator's language. Texts with a count are always in English. */
export function buildGridLocaleText(t: TFunction): GridLocaleText {
  const fixed = Object.fromEntries([
    ...Object.entries(keys).map(([name, key]) => [name, t(key)]),
    ...names.map((name) => [name, t(name)]),
  ]) as Record<FixedText, string>;

  return {
    ...fixed,
    groupColumn: (name) => t('groupColumn', { name }),
    unGroupColumn: (name) => t('unGroupColumn', { name }),
    toolbarFiltersTooltipActive: activeFilters,
    columnHeaderFiltersTooltipActive: activeFilters,
    footerRowSelected: (count) =>
      `${count.toLocaleString(pageLocale())} ${count === 1 ? 'row selected' : 'rows selected'}`,
    footerTotalVisibleRows: (visible, total) =>
      `${visible.toLocaleString(pageLocale())} of ${total.toLocaleString(pageLocale())}`,
  };
}

function activeFilters(count: number): string {
  return `${count} ${count === 1 ? 'active filter' : 'active filters'}`;
}
