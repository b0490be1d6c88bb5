import WarningIcon from '@mui/icons-material/WarningAmberRounded';
import SwapIcon from '@mui/icons-material/SwapHorizRounded';
import { Box, Button, TextField, Typography, type TextFieldProps } from '@mui/material';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { DateMaskedInput } from '../../data/DateMaskedInput';
import {
  useEventAgeGroups,
  useEventGroups,
  useEventParticipantSummary,
  useEventRaces,
} from '../../domain/stores/useEventData';
import { ageGroupEntries, codeEntries, raceEntries } from '../form/codeEntries';
import { CodeSelect } from '../form/CodeSelect';
import { normalizeEmailInput, normalizePhoneInput } from '../form/contactFields';
import { CountryPicker } from '../form/CountryPicker';
import { ParticipantGroupsSelect } from '../form/ParticipantGroupsSelect';
import { TimeOfDayMaskedInput } from '../form/TimeOfDayMaskedInput';
import { toSnakeKey, type ParticipantForm } from '../participant-record/participantForm';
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
        <Field editor={editor} name="name" label="Name" />
        <Field editor={editor} name="lastname" label="Last name" />
        <Field editor={editor} name="gender" label="Gender" />
        <Field
          editor={editor}
          name="dob"
          label="Date of birth"
          placeholder={t('DD.MM.YYYY')}
          slotProps={{ input: { inputComponent: DateMaskedInput } }}
        />
        <Field editor={editor} name="yob" label="Year of birth" type="number" />
        <CountryPicker
          t={t}
          size="small"
          name="country"
          formValues={form}
          handleOnChange={(_, country) => change({ country })}
        />
        <Field editor={editor} name="city" label="City" />
      </Section>
      <Section title={t('Registration')} columns={columns}>
        <RegistrationFields {...props} />
      </Section>
      <Section title={t('Contact')} columns={columns}>
        <EmailField editor={editor} />
        <PhoneField editor={editor} />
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
  const { races } = useEventRaces(eventToken);
  const { ageGroups } = useEventAgeGroups(eventToken);
  const { groups } = useEventGroups(eventToken);
  const { summary } = useEventParticipantSummary(eventToken);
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
        options={raceEntries(races)}
        value={form.race}
        onChange={(race) => change({ race })}
      />
      <Field
        editor={editor}
        name="individual_start_time"
        label="Individual start time"
        placeholder="HH:MM:SS"
        slotProps={{ input: { inputComponent: TimeOfDayMaskedInput } }}
      />
      <Field
        editor={editor}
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
      <Field editor={editor} name="chip" label="Chip code" />
      <CodeSelect
        size="small"
        label={t('Age group code')}
        options={ageGroupEntries(ageGroups)}
        value={form.age_group}
        onChange={(age_group) => change({ age_group })}
      />
      <CodeSelect
        size="small"
        label={t('Team')}
        options={codeEntries(summary?.teams_summary?.map((row) => row?.value))}
        value={form.team}
        onChange={(team) => change({ team })}
      />
      <CodeSelect
        size="small"
        label={t('Club')}
        options={codeEntries(summary?.clubs_summary?.map((row) => row?.value))}
        value={form.club}
        onChange={(club) => change({ club })}
      />
      <Box sx={{ gridColumn: '1 / -1' }}>
        <ParticipantGroupsSelect
          inline
          size="small"
          variant="outlined"
          showSummary={false}
          options={groups}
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

function EmailField({ editor }: { editor: ParticipantDrawerEditor }) {
  const { t } = useTranslation();
  const { isValid } = normalizeEmailInput(editor.form.form.email);
  return (
    <Field
      editor={editor}
      name="email"
      label="Email"
      onBlur={() => editor.form.normalizeContact('email')}
      {...(!isValid && warning(t('Invalid email for notifications')))}
    />
  );
}

function PhoneField({ editor }: { editor: ParticipantDrawerEditor }) {
  const { t } = useTranslation();
  const { isValid, changed, normalized } = normalizePhoneInput(editor.form.form.telephone);
  return (
    <Field
      editor={editor}
      name="telephone"
      label="Phone number"
      onBlur={() => editor.form.normalizeContact('telephone')}
      {...(changed && { helperText: t('Will be saved as {{phone}}', { phone: normalized }) })}
      {...(!isValid && warning(t('Use E.164 format, for example +34600111222')))}
    />
  );
}

function warning(helperText: string) {
  return { helperText, color: 'warning', focused: true } as const;
}

type TextFieldName = {
  [Name in keyof ParticipantForm]: ParticipantForm[Name] extends string ? Name : never;
}[keyof ParticipantForm];

interface FieldProps extends Omit<TextFieldProps, 'name' | 'label'> {
  editor: ParticipantDrawerEditor;
  name: TextFieldName;
  label: string;
}

/** A text of the form, with what is wrong about it. */
function Field({ editor, name, label, ...field }: FieldProps) {
  const { t } = useTranslation();
  const { form, problems, change } = editor.form;
  const problem = problems[name];
  return (
    <TextField
      size="small"
      name={name}
      label={t(label)}
      value={form[name]}
      onChange={(event) => change({ [name]: event.target.value })}
      {...field}
      {...(problem && { error: true, helperText: t(problem) })}
    />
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
