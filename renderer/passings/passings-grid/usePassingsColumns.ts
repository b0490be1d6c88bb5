import { useTheme } from '@mui/material/styles';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { isChipColumnHidden } from '../../domain/rules/chipColumn';
import { readerAddresses } from '../../domain/stores/readerAddresses';
import { useStoreSnapshot } from '../../domain/stores/useStoreSnapshot';
import type { ColumnFactoryOptions } from '../../grids/columns/columnModel';
import * as person from '../../grids/columns/participantColumns';
import * as passing from '../../grids/columns/passingColumns';
import type { PassingsGridLayout, PlaceField } from './passingsGridModel';

const PLACE_COLUMNS = {
  checkpoint_name: passing.checkpointNameColumn,
  race_name: passing.raceNameColumn,
  lap_id: passing.lapIdColumn,
  lap_no: passing.passingLapNoColumn,
  plain_lap_no: (options: ColumnFactoryOptions) =>
    passing.passingLapNoColumn({ ...options, showClosesLap: false }),
  lap_id_or_lap_no: passing.lapIdOrLapNoColumn,
  virtual_lap: passing.virtualLapColumn,
  sector_seq: passing.sectorSeqColumn,
} satisfies Record<PlaceField, unknown>;

export function usePassingsColumns(layout: PassingsGridLayout) {
  const { placeFields, hiddenByDefault, showParticipantStatus = false } = layout;
  const { t } = useTranslation();
  const theme = useTheme();
  const { eventConfig } = useAppConfiguration();
  const { gender_mapping: genderMapping, timekeeping } = eventConfig ?? {};
  // If the grid hides the chip column by default, the column is not removed, so that the operator can show it.
  const hidesChips = isChipColumnHidden(eventConfig) && !hiddenByDefault.includes('chip');
  // Joined to a string, so that the columns are created again only if the fields have changed.
  const places = placeFields.join(' ');
  const addresses = useStoreSnapshot(readerAddresses);

  return useMemo(() => {
    const options = {
      t,
      theme,
      genderMapping,
      timekeeping,
      showParticipantStatus,
      readerAddresses: addresses,
    };
    return [
      person.participantTokenColumn(options),
      passing.passingTokenColumn(options),
      person.bibColumn(options),
      ...(hidesChips ? [] : [person.chipColumn(options)]),
      person.fullNameColumn(options),
      person.genderColumn(options),
      person.ageGroupColumn(options),
      ...(places.split(' ') as PlaceField[]).map((field) => PLACE_COLUMNS[field](options)),
      passing.passingRaceTimeColumn(options),
      passing.timestampColumn(options),
      { ...passing.passingStatusColumn(options), minWidth: 150 },
      passing.passingTypeColumn(options),
      passing.deviceNameColumn(options),
    ];
  }, [t, theme, genderMapping, timekeeping, showParticipantStatus, hidesChips, places, addresses]);
}
