import { useTheme } from '@mui/material/styles';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import type { GenderMapping } from '../../domain/generated/records';
import type { GridColumn } from '../../grids/columns/columnModel';
import { lapGapColumn } from '../../grids/columns/lapColumns';
import {
  bibColumn,
  lapsRaceFullNameColumn,
  participantTokenColumn,
} from '../../grids/columns/participantColumns';
import {
  checkpointColumns,
  officialTimeColumn,
  paceColumn,
  positionChangeColumn,
  positionColumn,
  raceTimeColumn,
} from '../../grids/columns/resultColumns';
import type { ControlCheckpoint } from './classicalControlRows';

interface ControlColumnsInput {
  checkpointDefinitions: readonly ControlCheckpoint[];
  officialTimeLabel: string | undefined;
  timekeeping: string | null | undefined;
  genderMapping: GenderMapping | null | undefined;
}

const HIDEABLE = ['official_time_millis', 'pace', 'gap_millis'];

/** The columns of the control grid. The race orders its rows, so none can be sorted or searched by itself. */
export function useClassicalControlColumns(input: ControlColumnsInput): GridColumn[] {
  const { checkpointDefinitions, officialTimeLabel, timekeeping, genderMapping } = input;
  const { t } = useTranslation();
  const theme = useTheme();

  return useMemo(() => {
    const options = { t, theme, timekeeping, genderMapping, checkpointDefinitions, officialTimeLabel };
    const columns = [
      participantTokenColumn(options),
      positionColumn(options),
      bibColumn(options),
      lapsRaceFullNameColumn(options),
      raceTimeColumn(options),
      officialTimeColumn(options),
      paceColumn(options),
      lapGapColumn(options),
      ...checkpointColumns(options),
      positionChangeColumn(options),
    ];
    return columns.map((column) => ({
      ...column,
      sortable: false,
      filterable: false,
      groupable: false,
      hideable: HIDEABLE.includes(column.field),
    }));
  }, [t, theme, timekeeping, genderMapping, checkpointDefinitions, officialTimeLabel]);
}
