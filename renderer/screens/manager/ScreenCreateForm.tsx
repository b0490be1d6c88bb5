import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import {
  EVEN_VISIBLE_ROW_OPTIONS,
  hasLowResForm,
  isKioskScreenType,
  ODD_VISIBLE_ROW_OPTIONS,
  ROW_COUNT_OPTIONS,
  SCREEN_PODIUM_TOP_N_OPTIONS,
  SCREEN_TYPES,
  type ScreenType,
} from '../../domain/contracts/screenOptions';
import { unlessDoubleClick } from '../../ui/dialogs/unlessDoubleClick';
import { SCREEN_TYPE_LABELS } from '../screenNames';
import { MultiSelectField, SelectField, SwitchField } from './formFields';
import { withPinWinner } from './screenFormModel';
import type { ScreenFormState } from './useScreenForm';

const RACES_HELP: Partial<Record<ScreenType, string>> = {
  'bib-check': 'Bib Check kiosks search across all races',
  'race-check': 'Race Check kiosks search across all races',
};

export function ScreenCreateForm(state: ScreenFormState) {
  const { form, choices, change, canLaunch, launch } = state;
  const { t } = useTranslation();
  const isKiosk = isKioskScreenType(form.type);
  const racesHelp = t(RACES_HELP[form.type] ?? 'Select one or more races');
  return (
    <Stack spacing={1.75}>
      <MultiSelectField
        label={t('Races')}
        help={choices.races.length > 0 ? racesHelp : t('No races available for this event')}
        disabled={isKiosk}
        options={choices.races}
        value={form.races}
        onChange={(races) => change({ races })}
      />
      <Stack direction="row" spacing={1}>
        <SelectField
          label={t('Screen or kiosk type')}
          options={SCREEN_TYPES}
          labelOf={(type) => t(SCREEN_TYPE_LABELS[type])}
          value={form.type}
          onChange={(type) => change({ type })}
        />
        <SwitchField
          label={t('Low-res')}
          disabled={!hasLowResForm(form.type)}
          value={form.lowRes}
          onChange={(lowRes) => change({ lowRes })}
        />
      </Stack>
      <OptionsOfType {...state} />
      <Button variant="contained" disabled={!canLaunch} onClick={unlessDoubleClick(() => void launch())}>
        {isKiosk ? t('Launch new kiosk') : t('Launch new screen')}
      </Button>
    </Stack>
  );
}

function OptionsOfType({ form, choices, change }: ScreenFormState) {
  const { t } = useTranslation();
  const rows = { label: t('Visible rows'), labelOf: (count: number) => t('Rows {{count}}', { count }) };
  const picker = (list: 'podiums' | 'checkpoints' | 'fields', label: string, help: string) => (
    <MultiSelectField
      label={label}
      help={help}
      options={choices[list]}
      value={form[list]}
      onChange={(picked) => change({ [list]: picked })}
    />
  );

  switch (form.type) {
    case 'last-arrivals':
      return (
        <Stack direction="row" spacing={1}>
          <SelectField
            {...rows}
            options={form.pinWinner ? ODD_VISIBLE_ROW_OPTIONS : EVEN_VISIBLE_ROW_OPTIONS}
            value={form.arrivalRows}
            onChange={(arrivalRows) => change({ arrivalRows })}
          />
          <SwitchField
            label={t('Pin winner')}
            value={form.pinWinner}
            onChange={(isPinned) => change(withPinWinner(form, isPinned))}
          />
        </Stack>
      );
    case 'podiums':
      return (
        <>
          {picker('podiums', t('Podiums'), t('Select one or more podiums'))}
          <Stack direction="row" spacing={1}>
            <SelectField
              label={t('Rankings')}
              options={SCREEN_PODIUM_TOP_N_OPTIONS}
              labelOf={(count) => t('Top {{count}}', { count })}
              value={form.topLimit}
              onChange={(topLimit) => change({ topLimit })}
            />
            <SwitchField
              label={t('Exclude winners')}
              value={form.excludeWinners}
              onChange={(excludeWinners) => change({ excludeWinners })}
            />
          </Stack>
        </>
      );
    case 'checkpoint-info':
      return (
        <>
          {picker('checkpoints', t('Checkpoint'), t('Select one or more checkpoints'))}
          <SelectField
            {...rows}
            options={ROW_COUNT_OPTIONS}
            value={form.checkpointRows}
            onChange={(checkpointRows) => change({ checkpointRows })}
          />
        </>
      );
    case 'bib-check':
      return picker(
        'fields',
        t('Visible fields'),
        t('Choose the registration fields shown after bib lookup'),
      );
    case 'race-check':
      return (
        <Typography variant="body2" color="textSecondary">
          {t(
            'Race Check kiosks search across all races and show live results, rankings, and a timed presentation mode for photo moments.',
          )}
        </Typography>
      );
    default:
      return null;
  }
}
