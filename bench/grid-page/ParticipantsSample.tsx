/*
 * Renders the application's own grid with the participant columns and a quick filter in its
 * toolbar, for a benchmark that drives it from outside. New rows come in as a prop, while the
 * caller searches and groups through the handle in `apiRef`. Nothing can be selected, because
 * selection changes are ignored.
 */
import { useTheme } from '@mui/material';
import { useMemo, type Ref } from 'react';
import { useTranslation } from 'react-i18next';
import * as participant from '../../renderer/grids/columns/participantColumns';
import { DataGrid } from '../../renderer/grids/DataGrid';
import type { GridHandle } from '../../renderer/grids/state/gridHandle';
import { GridQuickFilter } from '../../renderer/grids/frame/GridQuickFilter';
import { GridToolbar } from '../../renderer/grids/frame/GridToolbar';
import { races, type Person } from './people';

/**
 * Shared by all renders. A literal `[]` in the JSX would be a new array each time and look like a
 * changed selection.
 */
const noSelection: string[] = [];

interface ParticipantsSampleProps {
  rows: Person[];
  apiRef: Ref<GridHandle>;
}

/** All columns of the participants view are visible. */
export function ParticipantsSample({ rows, apiRef }: ParticipantsSampleProps) {
  const { t } = useTranslation();
  const theme = useTheme();
  // The columns are rebuilt only when the translation function or the theme changes. A render with
  // new rows therefore passes the same array, and a live update is measured without the cost of
  // new columns.
  const columns = useMemo(() => {
    const options = {
      t,
      theme,
      races,
      genderMapping: { value_for_female: 'F', value_for_male: 'M' },
      customFields: ['Shirt Size', 'Nickname', 'Bus', 'Meal'],
    };
    return [
      participant.bibColumn(options),
      participant.chipColumn(options),
      participant.fullNameColumn(options),
      participant.genderColumn(options),
      participant.ageGroupColumn(options),
      participant.groupIdColumn(options),
      participant.raceDisplayNameColumn(options),
      participant.individualStartTimeColumn(options),
      participant.dobColumn(options),
      participant.yobColumn(options),
      participant.countryColumn(options),
      participant.cityColumn(options),
      participant.clubColumn(options),
      participant.teamColumn(options),
      participant.emailColumn(options),
      participant.telephoneColumn(options),
      ...participant.customFieldColumns(options),
    ];
  }, [t, theme]);

  return (
    <DataGrid
      label={t('Participants')}
      apiRef={apiRef}
      columns={columns}
      rows={rows}
      getRowId={(row) => row.participant_token}
      selectedIds={noSelection}
      onSelectionChange={() => {}}
      toolbar={
        <GridToolbar>
          <GridQuickFilter />
        </GridToolbar>
      }
    />
  );
}
