import { useTheme } from '@mui/material/styles';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import type { TimeTrialLap } from '../../domain/results/timeTrialLaps';
import * as columns from '../../grids/columns/lapColumns';
import { DataGrid } from '../../grids/DataGrid';

interface ParticipantLapsGridProps {
  laps?: readonly (TimeTrialLap | null)[] | null;
  participantStatus?: string | null;
  fastestLapNo?: number | null;
  timekeeping?: string | null;
  targetLaps?: number | null;
  loading?: boolean;
}

export function ParticipantLapsGrid(props: ParticipantLapsGridProps) {
  const { laps, participantStatus, fastestLapNo, timekeeping, targetLaps, loading = false } = props;
  const { t } = useTranslation();
  const theme = useTheme();
  const lapColumns = useMemo(() => {
    const options = { t, theme, timekeeping, targetLaps };
    return [
      columns.lapNoColumn(options),
      columns.lapTimeColumn(options),
      columns.accumulatedTimeColumn(options),
      columns.lapGapColumn(options),
      columns.lapIntervalColumn(options),
      columns.lapRankColumn(options),
      columns.lapPositionChangeColumn(options),
      columns.lapPaceColumn(options),
    ];
  }, [t, theme, timekeeping, targetLaps]);
  const rows = useMemo(
    () =>
      (laps ?? []).flatMap((lap) =>
        lap ? { ...lap, participant_status: participantStatus, fastest_lap_no: fastestLapNo } : [],
      ),
    [laps, participantStatus, fastestLapNo],
  );

  return (
    <DataGrid
      label={t('Laps')}
      columns={lapColumns}
      rows={rows}
      getRowId={(lap) => String(lap.lap_no)}
      height={220}
      columnMenu={false}
      reorderableColumns={false}
      loading={loading}
      noRowsLabel={t('No laps to show')}
      footer={null}
    />
  );
}
