/*
 * Shows the segments of a participant in a grid of fixed height without a footer. `segmentRows`
 * turns the segments into sorted rows with clock times, and the columns depend on language, theme
 * and timekeeping. Both results are memoized, so the grid gets new arrays only when an input
 * changes.
 */
import { useTheme } from '@mui/material/styles';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import * as columns from '../../grids/columns/segmentColumns';
import { DataGrid } from '../../grids/DataGrid';
import { segmentRows, type ListedSegment } from './segmentRows';

interface ParticipantSegmentsGridProps {
  segments?: readonly ListedSegment[];
  participantStatus?: string | null;
  timekeeping?: string | null;
  loading?: boolean;
}

/**
 * Shared default for missing segments. A new `[]` on each render would defeat the memo of the
 * rows.
 */
const noSegments: readonly ListedSegment[] = [];

export function ParticipantSegmentsGrid(props: ParticipantSegmentsGridProps) {
  const { segments = noSegments, participantStatus, timekeeping, loading = false } = props;
  const { t } = useTranslation();
  const theme = useTheme();
  const segmentColumns = useMemo(() => {
    const options = { t, theme, timekeeping };
    return [
      columns.segmentNameColumn(options),
      columns.startTimestampColumn(options),
      columns.endTimestampColumn(options),
      columns.participantSegmentTimeColumn(options),
      columns.segmentPaceColumn(options),
      columns.segmentRankColumn(options),
    ];
  }, [t, theme, timekeeping]);
  // The status is an input because `segmentRows` clears the ranks of a participant who is out of
  // the race, for example with the status 'DNF'.
  const rows = useMemo(() => segmentRows(segments, participantStatus), [segments, participantStatus]);

  return (
    <DataGrid
      label={t('Segments')}
      columns={segmentColumns}
      rows={rows}
      getRowId={(segment) => segment.id}
      height={260}
      columnMenu={false}
      reorderableColumns={false}
      loading={loading}
      noRowsLabel={t('No segments to show')}
      footer={null}
    />
  );
}
