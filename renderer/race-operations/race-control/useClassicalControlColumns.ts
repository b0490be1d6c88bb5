import { useTheme } from '@mui/material/styles';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import type { GenderMapping } from '../../domain/generated/records';
import { widthOfHeader } from '../../grids/columns/cellParts';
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
import { controlColumns } from './controlColumns';

interface ControlColumnsInput {
  checkpointDefinitions: readonly ControlCheckpoint[];
  /** The name of the segment that provides the official times. */
  officialSegment: string | null;
  timekeeping: string | null | undefined;
  genderMapping: GenderMapping | null | undefined;
}

const HIDEABLE = ['official_time_millis', 'pace', 'gap_millis'];

export function useClassicalControlColumns(input: ControlColumnsInput): GridColumn<ControlRow>[] {
  const { officialSegment, timekeeping, genderMapping } = input;
  const { t } = useTranslation();
  const theme = useTheme();

  // The columns are rebuilt only when the course changes, not when new rows arrive.
  const course = JSON.stringify(input.checkpointDefinitions);

  return useMemo(() => {
    const checkpointDefinitions = JSON.parse(course) as ControlCheckpoint[];
    const officialTimeLabel = officialSegment ? t('{{name}} official', { name: officialSegment }) : undefined;
    const options = { t, theme, timekeeping, genderMapping, checkpointDefinitions, officialTimeLabel };
    const officialTime = officialTimeColumn(options);
    return controlColumns<ControlRow>(
      HIDEABLE,
      participantTokenColumn(options),
      positionColumn(options),
      bibColumn(options),
      lapsRaceFullNameColumn(options),
      raceTimeColumn(options),
      { ...officialTime, minWidth: Math.min(200, widthOfHeader(officialTime.headerName ?? '')), flex: 0.5 },
      paceColumn(options),
      lapGapColumn(options),
      ...checkpointColumns(options),
      positionChangeColumn(options),
    );
  }, [t, theme, timekeeping, genderMapping, course, officialSegment]);
}
