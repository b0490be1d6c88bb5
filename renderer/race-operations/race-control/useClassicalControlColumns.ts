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
import type { ControlCheckpoint, ControlRow } from './classicalControlRows';

interface ControlColumnsInput {
  checkpointDefinitions: readonly ControlCheckpoint[];
  /** The segment whose times are the official ones. */
  officialSegment: string | null;
  timekeeping: string | null | undefined;
  genderMapping: GenderMapping | null | undefined;
}

const HIDEABLE = ['official_time_millis', 'pace', 'gap_millis'];

/** The columns of the control grid. The race orders its rows, so none can be sorted or searched by itself. */
export function useClassicalControlColumns(input: ControlColumnsInput): GridColumn<ControlRow>[] {
  const { officialSegment, timekeeping, genderMapping } = input;
  const { t } = useTranslation();
  const theme = useTheme();

  // The same columns stay while the course does, however often rows come in.
  const course = JSON.stringify(input.checkpointDefinitions);

  return useMemo(() => {
    const checkpointDefinitions = JSON.parse(course) as ControlCheckpoint[];
    const officialTimeLabel = officialSegment ? t('{{name}} official', { name: officialSegment }) : undefined;
    const options = { t, theme, timekeeping, genderMapping, checkpointDefinitions, officialTimeLabel };
    const columns: GridColumn<ControlRow>[] = [
      participantTokenColumn(options),
      positionColumn(options),
      bibColumn(options),
      lapsRaceFullNameColumn(options),
      raceTimeColumn(options),
      // Wide enough for the segment's name.
      { ...officialTimeColumn(options), minWidth: 150, flex: 0.5 },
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
  }, [t, theme, timekeeping, genderMapping, course, officialSegment]);
}
