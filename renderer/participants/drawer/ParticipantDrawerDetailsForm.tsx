import WarningIcon from '@mui/icons-material/WarningAmberRounded';
import SwapIcon from '@mui/icons-material/SwapHorizRounded';
import { Box, Button, TextField, Typography } from '@mui/material';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { DateMaskedInput } from '../../data/DateMaskedInput';
import { CodeSelect } from '../form/CodeSelect';
import { CountryPicker } from '../form/CountryPicker';
import { ParticipantGroupsSelect } from '../form/ParticipantGroupsSelect';
import { TimeOfDayMaskedInput } from '../form/TimeOfDayMaskedInput';
import { useRegistrationChoices } from '../form/useRegistrationChoices';
import { toSnakeKey } from '../participant-record/participantForm';
import { EmailField, ParticipantTextField, PhoneField } from '../participant-record/ParticipantTextField';
import type { DrawerLayoutMode } from './participantDrawerModel';
import type { ParticipantDrawerEditor } from './useParticipantDrawerEditor';

interface ParticipantDrawerDetailsFormProps {
  eventToken: string;
  editor: ParticipantDrawerEditor;
  layoutMode: DrawerLayoutMode;
}

/** The participant's registration. Nothing is sent before it is saved. */
export function ParticipantDrawerDetailsForm(props: ParticipantDrawerDetailsFormProps) {
  const { editor, layoutMode } = props;
  const { t } = useTranslation();
  const { form, change, customFields } = editor.form;
  const columns = layoutMode === 'narrow' ? 1 : 2;
  return (
    <Box sx={{ border: 1, borderColor: 'divider', borderRadius: 2 }}>
      <Section title={t('Personal')} columns={columns}>
        <ParticipantTextField size="small" state={editor.form} name="name" label="Name" />
        <ParticipantTextField size="small" state={editor.form} name="lastname" label="Last name" />
        <ParticipantTextField size="small" state={editor.form} name="gender" label="Gender" />
        <ParticipantTextField
          size="small"
          state={editor.form}
          name="dob"
          label="Date of birth"
          placeholder={t('DD.MM.YYYY')}
          slotProps={{ input: { inputComponent: DateMaskedInput } }}
        />
        <ParticipantTextField
          size="small"
          state={editor.form}
          name="yob"
          label="Year of birth"
          type="number"
        />
        <CountryPicker
          t={t}
          size="small"
          name="country"
          formValues={form}
          handleOnChange={(_, country) => change({ country })}
        />
        <ParticipantTextField size="small" state={editor.form} name="city" label="City" />
      </Section>
      <Section title={t('Registration')} columns={columns}>
        <RegistrationFields {...props} />
      </Section>
      <Section title={t('Contact')} columns={columns}>
        <EmailField size="small" state={editor.form} warning="Invalid email for notifications" />
        <PhoneField size="small" state={editor.form} warning="Use E.164 format, for example +34600111222" />
      </Section>
      {customFields.length > 0 && (
        <Section title={t('Custom fields')} columns={columns}>
          {customFields.map((label) => {
            const key = toSnakeKey(label);
            return (
              <TextField
                key={key}
                size="small"
                label={label}
                value={form.customFields[key] ?? ''}
                onChange={(event) => change({ customFields: { [key]: event.target.value } })}
              />
            );
          })}
        </Section>
      )}
    </Box>
  );
}

function RegistrationFields({ eventToken, editor, layoutMode }: ParticipantDrawerDetailsFormProps) {
  const { t } = useTranslation();
  const choices = useRegistrationChoices(eventToken);
  const { form, change } = editor.form;
  const { participantPassings, record } = editor;
  const losesPassings =
    Boolean(record?.race_token) && form.race?.code !== record?.race_token && participantPassings.length > 0;
  return (
    <>
      <CodeSelect
        size="small"
        allowCustom={false}
        label={t('Race')}
        options={choices.races}
        value={form.race}
        onChange={(race) => change({ race })}
      />
      <ParticipantTextField
        size="small"
        state={editor.form}
        name="individual_start_time"
        label="Individual start time"
        placeholder="HH:MM:SS"
        slotProps={{ input: { inputComponent: TimeOfDayMaskedInput } }}
      />
      <ParticipantTextField
        size="small"
        state={editor.form}
        name="bib"
        label="Bib number"
        slotProps={{
          input: {
            endAdornment: (
              <Button
                variant="text"
                size="small"
                aria-label={t('Swap')}
                onClick={() => editor.openDialog('swap')}
                sx={{ minWidth: 0, flexShrink: 0, gap: 0.5 }}
              >
                <SwapIcon fontSize="small" />
                {layoutMode !== 'narrow' && t('Swap')}
              </Button>
            ),
          },
        }}
      />
      <ParticipantTextField size="small" state={editor.form} name="chip" label="Chip code" />
      <CodeSelect
        size="small"
        label={t('Age group code')}
        options={choices.ageGroups}
        value={form.age_group}
        onChange={(age_group) => change({ age_group })}
      />
      <CodeSelect
        size="small"
        label={t('Team')}
        options={choices.teams}
        value={form.team}
        onChange={(team) => change({ team })}
      />
      <CodeSelect
        size="small"
        label={t('Club')}
        options={choices.clubs}
        value={form.club}
        onChange={(club) => change({ club })}
      />
      <Box sx={{ gridColumn: '1 / -1' }}>
        <ParticipantGroupsSelect
          inline
          size="small"
          variant="outlined"
          showSummary={false}
          options={choices.groups}
          value={form.groups}
          primary={form.group}
          onChange={(chosen, group) => change({ groups: chosen, group })}
        />
      </Box>
      {losesPassings && (
        <Typography
          variant="body2"
          sx={{ gridColumn: '1 / -1', display: 'flex', gap: 1, color: 'warning.main' }}
        >
          <WarningIcon fontSize="small" />
          {t(
            'Changing race may reprocess or invalidate existing passings. You will review the impact before saving.',
          )}
        </Typography>
      )}
    </>
  );
}

interface SectionProps {
  title: string;
  columns: number;
  children: ReactNode;
}

function Section({ title, columns, children }: SectionProps) {
  return (
    <Box component="section" sx={{ p: 1.5, '& + &': { borderTop: 1, borderColor: 'divider' } }}>
      <Typography
        variant="overline"
        component="h3"
        sx={{ mb: 1, color: 'text.secondary', fontWeight: 800, letterSpacing: '0.12em', lineHeight: 1.6 }}
      >
        {title}
      </Typography>
      <Box sx={{ display: 'grid', gap: 1.5, gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))` }}>
        {children}
      </Box>
    </Box>
  );
}
