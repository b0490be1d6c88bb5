/*
 * Builds the columns of the laps control grid from the translation, the theme, the race's display
 * settings and the current sectors. The hook bundles these into one options object, passes it to
 * the column factories and hands the result to controlColumns. The list is memoised, so its
 * identity stays the same until one of the inputs changes. The column for the initial section is
 * defined here and is included only on request.
 */
import { useTheme } from '@mui/material/styles';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { formatRaceTime } from '../../domain/formats/formatRaceTime';
import type { ColumnFactoryOptions, GridColumn } from '../../grids/columns/columnModel';
import {
  fastestLapColumn,
  gapColumn,
  intervalColumn,
  lapsProgressColumn,
  lastLapTimeColumn,
  sectorColumns,
  totalElapsedTimeColumn,
} from '../../grids/columns/lapsRaceColumns';
import {
  ageGroupColumn,
  bibColumn,
  cityColumn,
  clubColumn,
  countryColumn,
  groupIdColumn,
  lapsRaceFullNameColumn,
  participantTokenColumn,
  teamColumn,
} from '../../grids/columns/participantColumns';
import { lapsRacePaceColumn, positionChangeColumn, positionColumn } from '../../grids/columns/resultColumns';
import { controlColumns } from '../race-control/controlColumns';
import type { LapsControlRow } from './lapsControlRows';

/**
 * Must survive a round trip through JSON, because the hook turns it into text and back. Plain
 * strings and numbers do; functions would be lost.
 */
type Sectors = Pick<ColumnFactoryOptions, 'sectorDefinitions' | 'bestSectorTimes'>;

interface LapsColumnsInput extends Pick<ColumnFactoryOptions, 'timekeeping' | 'genderMapping'> {
  sectors: Sectors;
  hasInitialSection: boolean;
}

/**
 * Used both in HIDDEN_AT_FIRST and in the first argument of controlColumns, so a field added here
 * reaches both.
 */
const DEMOGRAPHICS = ['age_group', 'group_id', 'club', 'team', 'city', 'country'];
export const HIDDEN_AT_FIRST = ['participant_token', ...DEMOGRAPHICS];

export function useLapsControlColumns(input: LapsColumnsInput): GridColumn<LapsControlRow>[] {
  const { timekeeping, genderMapping, hasInitialSection } = input;
  const { t } = useTranslation();
  const theme = useTheme();

  // The columns are rebuilt only when the sectors change, not when new rows arrive.
  const sectors = JSON.stringify(input.sectors);

  // React compares dependencies by identity, and the text of the sectors compares by content. A
  // new object with the same sectors therefore keeps the columns, while a best time that drops
  // from 31000 to 30500 rebuilds them.
  return useMemo(() => {
    // Reads the sectors back from the text instead of from the input, so that the callback uses
    // nothing outside its dependency list. A tooltip that is undefined disappears in the text,
    // which reads the same afterwards.
    const options = { t, theme, timekeeping, genderMapping, ...(JSON.parse(sectors) as Sectors) };
    return controlColumns<LapsControlRow>(
      [...DEMOGRAPHICS, 'fastest_lap_millis'],
      participantTokenColumn(options),
      positionColumn(options),
      bibColumn(options),
      lapsRaceFullNameColumn(options),
      ageGroupColumn(options),
      groupIdColumn(options),
      clubColumn(options),
      teamColumn(options),
      cityColumn(options),
      countryColumn(options),
      lapsProgressColumn(options),
      ...(hasInitialSection ? [initialSectionColumn(options)] : []),
      lastLapTimeColumn(options),
      totalElapsedTimeColumn(options),
      gapColumn(options),
      intervalColumn(options),
      ...sectorColumns(options),
      positionChangeColumn(options),
      lapsRacePaceColumn(options),
      fastestLapColumn(options),
    );
  }, [t, theme, timekeeping, genderMapping, hasInitialSection, sectors]);
}

function initialSectionColumn({ t, theme, timekeeping }: ColumnFactoryOptions): GridColumn<LapsControlRow> {
  return {
    field: 'initial_section',
    headerName: t('Initial section'),
    minWidth: 160,
    align: 'center',
    headerAlign: 'center',
    renderCell: ({ row }) => {
      const millis = row.initial_section?.time_millis;
      // Compares with null so that a time of 0 still counts as recorded.
      if (millis != null) {
        return (
          <span data-tooltip={t('Recorded without adding a lap')}>{formatRaceTime(timekeeping, millis)}</span>
        );
      }
      // Without a time, the flag on the row decides whether the section will not come, because the
      // first reading already counts as a full lap, or is still awaited.
      return (
        <span style={{ fontSize: '0.75rem', color: theme.palette.text.secondary }}>
          {row.tt_initial_section_missing ? t('First reading is a full lap') : t('Pending')}
        </span>
      );
    },
  };
}
