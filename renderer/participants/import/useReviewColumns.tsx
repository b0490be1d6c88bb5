import { Chip } from '@mui/material';
import { useTheme } from '@mui/material/styles';
import type { TFunction } from 'i18next';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import type { GridColumn } from '../../grids/columns/columnModel';
import type { ParticipantFields } from '../../grids/columns/columnRows';
import { formatParticipantGroups } from '../../grids/columns/groupTexts';
import { countryColumn, genderColumn } from '../../grids/columns/participantColumns';
import type { PreviewColumn } from '../../grids/import/ImportPreviewGrid';
import type { Choice } from '../../ui/dialogs/ChoiceField';
import type { ColumnMatching } from '../../ui/files/fileTable';
import { CUSTOM_PREFIX } from './columnTargets';
import type { ImportParticipant } from './importParticipants';

type Column = PreviewColumn<ImportParticipant>;

function valueOf({ input, raceName }: ImportParticipant, target: string): unknown {
  if (target === 'race') return raceName;
  if (!target.startsWith(CUSTOM_PREFIX)) return input[target as keyof typeof input];
  return input.custom_fields?.find(({ field_name }) => CUSTOM_PREFIX + field_name === target)?.value;
}

/** Renders the cell as in the participants grid. */
function drawnAs({ field, renderCell }: GridColumn<ParticipantFields>): Column['renderCell'] {
  return ({ row, value }) => {
    const { gender, country } = row.item.input;
    return renderCell?.({
      field,
      row: { gender, country },
      value: String(value).toLowerCase(),
      allRows: () => [],
    });
  };
}

function notificationsColumn(t: TFunction): Column {
  const mark = (text: string, variant?: 'outlined') => (
    <Chip size="small" color="warning" variant={variant} label={t(text)} sx={{ mr: 0.5 }} />
  );
  return {
    headerName: t('Notifications'),
    minWidth: 280,
    valueOf: (item) => item,
    renderCell: ({ row: { item } }) =>
      item.hasInvalidEmail || item.hasInvalidPhone || item.hasNormalizedPhone ? (
        <>
          {item.hasInvalidEmail && mark('Invalid email')}
          {item.hasInvalidPhone && mark('Invalid phone')}
          {item.hasNormalizedPhone && mark('Phone normalized', 'outlined')}
        </>
      ) : (
        t('OK')
      ),
  };
}

export function useReviewColumns(
  targets: readonly Choice[],
  matching: ColumnMatching,
  needsAttention: boolean,
): Column[] {
  const { t } = useTranslation();
  const theme = useTheme();
  const genderMapping = useAppConfiguration().eventConfig?.gender_mapping;
  return useMemo(() => {
    const options = { t, theme, genderMapping };
    const looks = new Map<string, Partial<Column>>([
      ['gender', { renderCell: drawnAs(genderColumn(options)) }],
      ['country', { renderCell: drawnAs(countryColumn(options)) }],
      ['age_group', { headerName: t('Age group') }],
      ['group_id', { valueOf: ({ input }) => formatParticipantGroups(input, t('primary')) }],
    ]);
    const matched = new Set(matching.values());
    const columns = targets
      .filter(({ value }) => matched.has(value))
      .sort((a, b) => Number(b.value === 'bib') - Number(a.value === 'bib'))
      .map(({ label, value }): Column => ({
        headerName: label,
        valueOf: (item) => valueOf(item, value),
        ...looks.get(value),
      }));
    return needsAttention ? [notificationsColumn(t), ...columns] : columns;
  }, [t, theme, genderMapping, targets, matching, needsAttention]);
}
