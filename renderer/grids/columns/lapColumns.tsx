import { formatGapCompact } from '../../domain/results/gaps';
import { MissingValue } from './cellParts';
import type { ColumnFactoryOptions, GridColumn } from './columnModel';

export function lapGapColumn({ t, theme, timekeeping }: ColumnFactoryOptions): GridColumn {
  return {
    field: 'gap_millis',
    headerName: t('grid.participantLaps.gap'),
    minWidth: 120,
    flex: 0.6,
    align: 'center',
    headerAlign: 'center',
    renderCell: ({ value }) =>
      value == null ? <MissingValue theme={theme} /> : formatGapCompact(value, timekeeping),
  };
}
