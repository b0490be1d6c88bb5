/*
 * Builds the column list of the participants grid from the event configuration, the races and the
 * adjustment filter. The configuration is reduced to the few values the columns need, which are
 * then passed as one options object to every column factory. The array is memoized, so the grid
 * gets the same column objects until one of those values changes.
 */
import { useTheme } from '@mui/material/styles';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import type { EventConfig } from '../../data/AppConfigurationProvider';
import type { Race } from '../../domain/generated/records';
import { isChipColumnHidden } from '../../domain/rules/chipColumn';
import type { GridColumn } from '../../grids/columns/columnModel';
import * as columns from '../../grids/columns/participantColumns';
import type { ParticipantRow } from '../participantOperations';

interface ParticipantsColumnsInput {
  eventConfig: EventConfig | null;
  races: readonly Race[];
  /** True if only participants with a penalty or bonus are shown. */
  showAdjustments: boolean;
}

export function useParticipantsColumns(input: ParticipantsColumnsInput): GridColumn<ParticipantRow>[] {
  const { eventConfig, races, showAdjustments } = input;
  const { t } = useTranslation();
  const theme = useTheme();
  const genderMapping = eventConfig?.gender_mapping;
  const customFields = eventConfig?.custom_fields;
  // Reduced to a boolean outside the memo, so a new eventConfig object with the same content in
  // the used fields does not by itself rebuild the columns.
  const hidesChips = isChipColumnHidden(eventConfig);

  return useMemo(() => {
    const options = { t, theme, genderMapping, races, customFields };
    // The array order is the column order. A column that does not apply is left out by spreading
    // an empty array; with showAdjustments, the two penalty columns come right after the full
    // name.
    return [
      columns.participantTokenColumn(options),
      columns.raceTokenColumn(options),
      columns.bibColumn(options),
      ...(hidesChips ? [] : [columns.chipColumn(options)]),
      columns.fullNameColumn(options),
      ...(showAdjustments
        ? [columns.penaltyOrRewardTimeColumn(options), columns.penaltyOrRewardReasonColumn(options)]
        : []),
      columns.genderColumn(options),
      columns.ageGroupColumn(options),
      columns.groupIdColumn(options),
      columns.raceDisplayNameColumn(options),
      columns.individualStartTimeColumn(options),
      columns.dobColumn(options),
      columns.yobColumn(options),
      columns.countryColumn(options),
      columns.cityColumn(options),
      columns.clubColumn(options),
      columns.teamColumn(options),
      columns.emailColumn(options),
      columns.telephoneColumn(options),
      ...columns.customFieldColumns(options),
    ];
  }, [t, theme, genderMapping, races, customFields, hidesChips, showAdjustments]);
}
