import { useQuery } from '@apollo/client/react';
import { useDeferredValue, useState } from 'react';
import type { EventConfig } from '../../data/AppConfigurationProvider';
import { GetChipBibReferenceTablePageDocument } from '../../data/generated/graphql';
import { hasChipBibReferenceTable } from '../../domain/rules/referenceTable';
import type { GridPaginationModel } from '../../grids/state/gridHandle';
import { emptyTableText } from './referenceTableModel';

/** Kept after the dialog is closed. */
let lastPageSize = 100;

function keepPageSize(pageSize: number) {
  lastPageSize = pageSize;
}

const NO_ROWS: never[] = [];

export type ReferencePage = ReturnType<typeof useReferencePage>;

/** The backend filters the rows. */
export function useReferencePage(event_token: string, eventInfo: EventConfig) {
  const [filter, setFilter] = useState('');
  const deferredFilter = useDeferredValue(filter);
  const search = deferredFilter.trim() || null;
  const [chosen, setChosen] = useState({ page: 0, pageSize: lastPageSize, search });
  if (chosen.search !== search) setChosen({ ...chosen, page: 0, search });
  const { page, pageSize } = chosen;

  const { data, previousData, loading, error, refetch } = useQuery(GetChipBibReferenceTablePageDocument, {
    variables: { event_token, offset: page * pageSize, limit: pageSize, search },
    fetchPolicy: 'network-only',
    notifyOnNetworkStatusChange: true,
  });
  const answer = (data ?? previousData)?.getChipBibReferenceTablePage;
  const rowCount = answer?.total_count ?? eventInfo.chip_bib_reference_count ?? 0;
  // The only row of the last page was deleted.
  if (data && page > 0 && page * pageSize >= rowCount) setChosen({ ...chosen, page: page - 1 });
  const isLoaded = hasChipBibReferenceTable(eventInfo) || rowCount > 0;

  return {
    rows: answer?.items ?? NO_ROWS,
    rowCount,
    isLoaded,
    loading,
    error,
    retry: () => void refetch().catch(() => undefined),
    emptyText: emptyTableText(isLoaded, search !== null),
    filter,
    setFilter,
    isFiltering: filter !== deferredFilter || (search !== null && loading),
    paginationModel: chosen,
    turnTo: (model: GridPaginationModel) => {
      keepPageSize(model.pageSize);
      setChosen({ search, pageSize: model.pageSize, page: model.pageSize === pageSize ? model.page : 0 });
    },
  };
}
