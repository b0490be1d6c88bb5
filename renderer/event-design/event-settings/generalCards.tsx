/*
 * Draws the settings cards for general data, gender words, time display, reference date, text
 * style and notices. The cards hold no copy of the form: they read values from the shared settings
 * object and report edits through settings.change, either directly or by way of the shared text
 * and switch fields. Names passed to those fields are keys of the form, so they select the value,
 * the error message and the edit that is written. The style card also has a button that starts
 * settings.applyStyle.
 */
import EventOutlined from '@mui/icons-material/EventOutlined';
import Female from '@mui/icons-material/Female';
import InfoOutlined from '@mui/icons-material/InfoOutlined';
import Male from '@mui/icons-material/Male';
import NotificationsOutlined from '@mui/icons-material/NotificationsOutlined';
import PlaceOutlined from '@mui/icons-material/PlaceOutlined';
import TextFields from '@mui/icons-material/TextFields';
import TimerOutlined from '@mui/icons-material/TimerOutlined';
import Wc from '@mui/icons-material/Wc';
import Box from '@mui/material/Box';
import MenuItem from '@mui/material/MenuItem';
import Stack from '@mui/material/Stack';
import TextField from '@mui/material/TextField';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import { BusyButton } from '../../ui/BusyButton';
import { ChoiceField } from '../../ui/dialogs/ChoiceField';
import { DATA_STYLE_OPTIONS, MAX_GENDER_VALUES_LENGTH, TIMEKEEPING_OPTIONS } from './eventSettingsModel';
import { SettingsCard } from './SettingsCard';
import { SettingsSwitch, SettingsText } from './settingsFields';
import type { EventSettings } from './useEventSettings';

/**
 * The whole settings object is handed down because a field needs more than its value: it also
 * looks up its error and the publication status.
 */
interface CardProps {
  settings: EventSettings;
}

/**
 * Shared by the cards that hold a single short input, so that it does not stretch over the full
 * card.
 */
const narrow = { maxWidth: 340 };

/**
 * Name, edition and start date pass a lockReason, which makes them read-only once the event is
 * published. These are the same three fields that editedSettingsForm resets to their stored
 * values, so both places must change together. The location has no reason and stays editable after
 * publishing.
 */
export function GeneralCard({ settings }: CardProps) {
  const { t } = useTranslation();
  return (
    <SettingsCard
      icon={InfoOutlined}
      title={t('General')}
      description={t(
        "Modify the event name and start date. This information cannot be modified once the event is 'Published'",
      )}
    >
      <Box sx={{ display: 'grid', gridTemplateColumns: '2fr 1fr 1fr', gap: 2, mb: 2.5 }}>
        <SettingsText
          settings={settings}
          name="name"
          label={`${t('Name')} *`}
          autoFocus
          lockReason={t('Event name cannot be modified because the event is already published')}
        />
        <SettingsText
          settings={settings}
          name="edition"
          label={t('Edition')}
          lockReason={t('Event edition cannot be modified because the event is already published')}
        />
        <SettingsText
          settings={settings}
          name="start_date"
          label={`${t('Start date')} *`}
          isDate
          lockReason={t('Event start date cannot be modified because the event is already published')}
        />
      </Box>
      <SettingsText
        settings={settings}
        name="location"
        label={t('Event location')}
        icon={<PlaceOutlined />}
        hint={t('Default map/search location for this event. Example: Rio de Janeiro, Brazil')}
      />
    </SettingsCard>
  );
}

/**
 * Each field takes a comma-separated list such as 'M, H'. A word that appears in both lists is an
 * error, and settingsErrors reports it under the female field, even if the male field was edited
 * last.
 */
export function GenderMappingCard({ settings }: CardProps) {
  const { t } = useTranslation();
  // The input limit is the same constant that settingsErrors checks. The check is still needed
  // because maxLength restricts typing but does not shorten a longer value that was already
  // stored.
  const field = { settings, maxLength: MAX_GENDER_VALUES_LENGTH };
  return (
    <SettingsCard
      icon={Wc}
      title={t('Gender mapping')}
      description={t(
        'Control how TVK maps genders with the participant data. You can provide comma-separated values to accept multiple labels.',
      )}
    >
      <Stack direction="row" spacing={2}>
        <SettingsText
          {...field}
          name="value_for_male"
          label={t('Value for male')}
          icon={<Male sx={{ color: 'genderColors.male' }} />}
        />
        <SettingsText
          {...field}
          name="value_for_female"
          label={t('Value for female')}
          icon={<Female sx={{ color: 'genderColors.female' }} />}
        />
      </Stack>
    </SettingsCard>
  );
}

/**
 * The chosen value goes into the form as one of the constants from TIMEKEEPING_OPTIONS, such as
 * 'SECONDS'; just the label is translated.
 */
export function TimekeepingCard({ settings }: CardProps) {
  const { t } = useTranslation();
  return (
    <SettingsCard
      icon={TimerOutlined}
      title={t('Timekeeping')}
      description={t('Control how TVK displays time information across al the views reports and exports.')}
    >
      <Box sx={narrow}>
        <ChoiceField
          label={t('Select your flavour')}
          options={TIMEKEEPING_OPTIONS.map(({ value, label }) => ({ value, label: t(label) }))}
          value={settings.form.timekeeping}
          onChange={(timekeeping) => settings.change({ timekeeping })}
        />
      </Box>
    </SettingsCard>
  );
}

/**
 * The field may be left blank: settingsErrors skips the date check then, and buildEventInfoInput
 * sends null. Text that is not blank must be a valid date in the form DD.MM.YYYY.
 */
export function ReferenceDateCard({ settings }: CardProps) {
  const { t } = useTranslation();
  return (
    <SettingsCard
      icon={EventOutlined}
      title={t('Event reference date')}
      description={t(
        'Control how TVK calculates the age of the participants. The event start date will be used as default if no date is provided.',
      )}
    >
      <Box sx={narrow}>
        <SettingsText
          settings={settings}
          name="season_date"
          label={t('Reference date for age calculation')}
          isDate
        />
      </Box>
    </SettingsCard>
  );
}

/**
 * The five choices are ordinary form fields, so picking one merely records an edit. Changing
 * participants that already exist takes the separate button below, which calls
 * settings.applyStyle.
 */
export function DataStyleCard({ settings }: CardProps) {
  const { t } = useTranslation();
  // The const assertion keeps the names as literal types, so that settings.form[name] is known to
  // be a style field and not just some string key.
  const fields = [
    ['data_style_name', t('Name')],
    ['data_style_lastname', t('Lastname')],
    ['data_style_city', t('City')],
    ['data_style_team', t('Team')],
    ['data_style_club', t('Club')],
  ] as const;
  // The computed key in the change handler writes exactly one style field and leaves the other
  // four alone. The button is disabled while settings.canSave is false, and it shows its busy
  // label just while settings.work is 'applying', not during other work.
  return (
    <SettingsCard
      icon={TextFields}
      title={t('Participant data style')}
      description={t('Choose how participant text fields are normalized during imports and manual creation.')}
    >
      <Stack direction="row" spacing={2}>
        {fields.map(([name, label]) => (
          <TextField
            key={name}
            select
            fullWidth
            label={label}
            value={settings.form[name]}
            onChange={({ target }) => settings.change({ [name]: target.value })}
          >
            {DATA_STYLE_OPTIONS.map((option) => (
              <MenuItem key={option.value} value={option.value}>
                {t(option.label)}
              </MenuItem>
            ))}
          </TextField>
        ))}
      </Stack>
      <Stack direction="row" spacing={2} sx={{ mt: 2, alignItems: 'center' }}>
        <BusyButton
          variant="outlined"
          isBusy={settings.work === 'applying'}
          busyLabel={t('Applying...')}
          disabled={!settings.canSave}
          onClick={settings.applyStyle}
        >
          {t('Apply to current participants')}
        </BusyButton>
        <Typography variant="caption" sx={{ color: 'text.secondary' }}>
          {t('Saves current style options and normalizes existing participant records.')}
        </Typography>
      </Stack>
    </SettingsCard>
  );
}

/**
 * A notice that was never set is undefined in the form and appears as off. The first click stores
 * an explicit true, and from then on the value is part of the saved input. Until then the key is
 * left out of the JSON, so looking at the card does not turn a missing setting into false.
 */
export function NotificationsCard({ settings }: CardProps) {
  const { t } = useTranslation();
  return (
    <SettingsCard
      icon={NotificationsOutlined}
      title={t('Notifications')}
      description={t('Control the notifications you want to receive.')}
    >
      <Stack>
        <SettingsSwitch settings={settings} name="valid_passings" label={t('VALID passings')} />
        <SettingsSwitch settings={settings} name="eotr_passings" label={t('EOTR & CLOSED passings')} />
        <SettingsSwitch
          settings={settings}
          name="orphan_passings"
          label={t('ORPHAN, NO_RACE & WRONG_RACE passings')}
        />
        <SettingsSwitch
          settings={settings}
          name="bounced_passings"
          label={t('BOUNCED & TIME_INVALID passings')}
        />
      </Stack>
    </SettingsCard>
  );
}
