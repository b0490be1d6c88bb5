/*
 * Builds the column definitions of the age group grid from a translator, the theme, the event's
 * races and a callback for ages being typed. Small factories produce the paired minimum and
 * maximum columns, so both ends of a range are drawn and edited the same way. Cells read from the
 * row they are given, while text typed in an age editor goes out through typeAge. The birth date
 * columns only display values that were put on the row beforehand.
 */
import type { Theme } from '@mui/material/styles';
import type { TFunction } from 'i18next';
import type { Race } from '../../domain/generated/records';
import { normalizeAgeReference } from '../../domain/rules/ageGroupRules';
import { CellChip } from '../../grids/columns/cellParts';
import { getParticipantGenderColor } from '../../grids/columns/colors';
import type { GridColumn } from '../../grids/columns/columnModel';
import type { Choice } from '../../ui/dialogs/ChoiceField';
import { choiceChips, ChoiceEditor, LiveTextEditor } from '../editable-grid/cellEditors';
import {
  AGE_GROUP_GENDER_OPTIONS,
  AGE_REFERENCE_OPTIONS,
  formatDay,
  type AgeGroupRow,
} from './ageGroupsModel';

/**
 * Tells the colour helper which gender codes mean female and male here. The third option, 'NS',
 * matches neither.
 */
const AGE_GROUP_GENDER_MAPPING = { value_for_female: 'F', value_for_male: 'M' };

interface AgeGroupColumnOptions {
  t: TFunction;
  theme: Theme;
  races: readonly Race[];
  /**
   * A null text drops the typed age, while an empty string still counts as typing and stands for
   * no age.
   */
  typeAge: (rowId: string, field: string, text: string | null) => void;
}

type Column = GridColumn<AgeGroupRow>;

export function ageGroupColumns({ t, theme, races, typeAge }: AgeGroupColumnOptions): Column[] {
  // Labels in the option constants are translation keys. The values stay as they are, because rows
  // are matched against them.
  const translated = (options: Choice[]) => options.map(({ value, label }) => ({ value, label: t(label) }));
  const genders = translated(AGE_GROUP_GENDER_OPTIONS);
  const references = translated(AGE_REFERENCE_OPTIONS);
  const raceChoices = races.map((race) => ({ value: race.race_token ?? '', label: race.name ?? '' }));
  const colorOf = (row: AgeGroupRow, maleColor?: string) =>
    getParticipantGenderColor(AGE_GROUP_GENDER_MAPPING, row, theme, maleColor);
  const colored = (row: AgeGroupRow, text: string | number | null | undefined) => (
    <span style={{ color: colorOf(row) }}>{text}</span>
  );

  // The field name is both the column key and the index into the row, so it must be a property of
  // AgeGroupRow.
  const age = (field: 'min_age' | 'max_age', headerName: string): Column => ({
    field,
    headerName,
    type: 'number',
    width: 100,
    minWidth: 100,
    editable: true,
    renderCell: ({ row }) => colored(row, row[field]),
    // The stable id goes out with the text because useAgeGroups looks up the row to recalculate by
    // that id.
    renderEditCell: (cell) => (
      <LiveTextEditor
        cell={cell}
        label={headerName}
        onType={(text) => typeAge(cell.row.__stableId, field, text)}
      />
    ),
  });
  const reference = (field: 'min_age_reference' | 'max_age_reference', headerName: string): Column => ({
    field,
    headerName,
    minWidth: 160,
    editable: true,
    // A row without its own reference for this limit falls back to the shared age_reference. If no
    // option matches the normalized value, the text is undefined and the cell stays blank.
    renderCell: ({ row }) => {
      const text = references.find(
        ({ value }) => value === normalizeAgeReference(row[field] ?? row.age_reference),
      )?.label;
      return (
        <span data-tooltip={text} style={{ display: 'block', overflow: 'hidden', textOverflow: 'ellipsis' }}>
          {text}
        </span>
      );
    },
    renderEditCell: (cell) => <ChoiceEditor cell={cell} label={headerName} options={references} />,
  });
  const birthDate = (field: 'birthDateFrom' | 'birthDateTo', headerName: string): Column => ({
    field,
    headerName,
    minWidth: 145,
    renderHeader: () => (
      <span data-tooltip={t('Birth dates are calculated from age limits and references')}>{headerName}</span>
    ),
    // Reads the row instead of the cell value. A row without a calculated date shows a dash.
    valueFormatter: (_value, row) => formatDay(row[field]),
  });

  return [
    {
      field: 'code',
      headerName: t('Code'),
      minWidth: 100,
      resizable: false,
      // The code can be typed only while the row has none. Once set it stays fixed, because saving
      // and deleting address a group by its code.
      editable: (row) => !row.code,
      renderCell: ({ row }) =>
        row.code && <CellChip color={colorOf(row, theme.palette.genderColors.male)}>{row.code}</CellChip>,
    },
    {
      field: 'label',
      headerName: t('Label'),
      minWidth: 180,
      editable: true,
      renderCell: ({ row }) => colored(row, row.label),
    },
    {
      field: 'gender',
      headerName: t('Gender'),
      minWidth: 150,
      editable: true,
      // A gender that is not among the options is shown as its raw value instead of an empty cell.
      renderCell: ({ row }) =>
        colored(row, genders.find(({ value }) => value === row.gender)?.label ?? row.gender),
      renderEditCell: (cell) => <ChoiceEditor cell={cell} label={t('Gender')} options={genders} />,
    },
    age('min_age', t('Min Age')),
    reference('min_age_reference', t('Minimum age reference')),
    age('max_age', t('Max Age')),
    reference('max_age_reference', t('Maximum age reference')),
    birthDate('birthDateFrom', t('Birth date from')),
    birthDate('birthDateTo', t('Birth date to')),
    {
      field: 'races',
      headerName: t('Races'),
      flex: 1,
      minWidth: 140,
      editable: true,
      renderCell: ({ row }) => choiceChips(row.races ?? [], raceChoices, t('All'), theme),
      renderEditCell: (cell) => (
        <ChoiceEditor cell={cell} label={t('Races')} options={raceChoices} multiple />
      ),
    },
  ];
}
