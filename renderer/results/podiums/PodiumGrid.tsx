import { useMemo } from 'react';
import type { PodiumRow } from '../../domain/results/podiumPlaces';
import { podiumDetailsOf, podiumGridColumns } from '../../grids/columns/columnSets';
import { DataGrid } from '../../grids/DataGrid';
import { openParticipant } from '../../participants/openParticipant';
import { useColumnOptions } from '../shared/useColumnOptions';

export function PodiumGrid({ rows, isTimeTrial }: { rows: readonly PodiumRow[]; isTimeTrial: boolean }) {
  const options = useColumnOptions();
  // A string, because a new array on each render would rebuild the columns each time.
  const details = podiumDetailsOf(rows).join();
  const columns = useMemo(
    () => podiumGridColumns(options, { isTimeTrial, details: details.split(',') }),
    [options, isTimeTrial, details],
  );
  return (
    <DataGrid
      label={options.t('Podiums')}
      columns={columns}
      rows={rows}
      getRowId={(row) => row.id}
      autoHeight
      footer={null}
      columnMenu={false}
      reorderableColumns={false}
      onRowOpen={openParticipant}
    />
  );
}
