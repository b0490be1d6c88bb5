import FemaleIcon from '@mui/icons-material/Female';
import InfoIcon from '@mui/icons-material/InfoOutlined';
import MaleIcon from '@mui/icons-material/Male';
import { Box, IconButton, TextField, Tooltip } from '@mui/material';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { DateMaskedInput } from '../../data/DateMaskedInput';
import { mapGenderValue } from '../../domain/rules/genderMapping';
import { useAppConfiguration } from '../../shell/AppConfigurationProvider';
import { SectionCard } from '../detail-sections/SectionCard';
import { CodeSelect } from '../form/CodeSelect';
import { CountryPicker } from '../form/CountryPicker';
import { ParticipantGroupsSelect } from '../form/ParticipantGroupsSelect';
import { START_TIME_HINT } from '../form/startTimeHint';
import { TimeOfDayMaskedInput } from '../form/TimeOfDayMaskedInput';
import { useRegistrationChoices } from '../form/useRegistrationChoices';
import { toSnakeKey } from '../participant-record/participantForm';
import { EmailField, ParticipantTextField, PhoneField } from '../participant-record/ParticipantTextField';
import type { ParticipantFormState } from '../participant-record/useParticipantForm';
import { BibSwapButton } from './BibSwapButton';
import { RaceChangeHint } from './RaceChangeHint';
import type { ParticipantEditorData } from './useParticipantEditor';

interface CardProps {
  editor: ParticipantEditorData;
}

/** The participant's registration. Nothing is sent before it is saved. */
export function ParticipantFormCards({ editor }: CardProps) {
  const { t } = useTranslation();
  const { form: state } = editor;
  return (
    <Box
      sx={{
        display: 'grid',
        gap: 2,
        alignItems: 'start',
        // On a tall screen the strip below still stands at the bottom.
        flexGrow: 1,
        alignContent: 'start',
        gridTemplateColumns: { xs: 'minmax(0, 1fr)', md: 'repeat(2, minmax(0, 1fr))' },
      }}
    >
      <Box sx={{ display: 'grid', gap: 2 }}>
        <FormCard title={t('Personal information')}>
          <PersonalFields state={state} />
        </FormCard>
        <FormCard title={t('Contact details')}>
          <EmailField
            state={state}
            warning="Invalid email for notifications. Participant can be saved, but will not receive email notifications."
          />
          <PhoneField
            state={state}
            warning="Invalid phone number for notifications. Use E.164 format, for example +34600111222. Participant can be saved, but will not receive SMS notifications."
          />
        </FormCard>
      </Box>
      <Box sx={{ display: 'grid', gap: 2 }}>
        <FormCard title={t('Registration details')}>
          <RegistrationFields editor={editor} />
        </FormCard>
        {state.customFields.length > 0 && (
          <FormCard title={t('Custom fields')}>
            {state.customFields.map((label) => {
              const key = toSnakeKey(label);
              return (
                <TextField
                  key={key}
                  label={label}
                  value={state.form.customFields[key] ?? ''}
                  onChange={(event) => state.change({ customFields: { [key]: event.target.value } })}
                />
              );
            })}
          </FormCard>
        )}
      </Box>
    </Box>
  );
}

function FormCard({ title, children }: { title: string; children: ReactNode }) {
  return (
    <SectionCard title={title}>
      <Box
        sx={{
          display: 'grid',
          alignItems: 'start',
          gap: 2,
          mt: 1,
          gridTemplateColumns: 'repeat(2, minmax(0, 1fr))',
        }}
      >
        {children}
      </Box>
    </SectionCard>
  );
}

function PersonalFields({ state }: { state: ParticipantFormState }) {
  const { t } = useTranslation();
  const { eventConfig } = useAppConfiguration();
  const { form, change } = state;
  const { isMale, isFemale } = mapGenderValue(eventConfig?.gender_mapping, form.gender);
  return (
    <>
      <ParticipantTextField state={state} name="name" label="Name" required />
      <ParticipantTextField state={state} name="lastname" label="Lastname" />
      <ParticipantTextField
        state={state}
        name="gender"
        label="Gender"
        slotProps={{
          input: {
            endAdornment: (
              <>
                <FemaleIcon
                  fontSize="small"
                  sx={{ color: isFemale ? 'genderColors.female' : 'text.disabled' }}
                />
                <MaleIcon fontSize="small" sx={{ color: isMale ? 'genderColors.male' : 'text.disabled' }} />
              </>
            ),
          },
        }}
      />
      <ParticipantTextField
        state={state}
        name="dob"
        label="Date of birth"
        placeholder={t('DD.MM.YYYY')}
        slotProps={{ input: { inputComponent: DateMaskedInput } }}
      />
      <CountryPicker
        t={t}
        name="country"
        formValues={form}
        handleOnChange={(_, country) => change({ country })}
      />
      <ParticipantTextField state={state} name="city" label="City" />
    </>
  );
}

const wholeRow = { gridColumn: '1 / -1' };

function RegistrationFields({ editor }: CardProps) {
  const { t } = useTranslation();
  const { event_token, form: state } = editor;
  const choices = useRegistrationChoices(event_token);
  const { form, change } = state;
  return (
    <>
      <Box sx={{ display: 'flex', alignItems: 'center' }}>
        <CodeSelect
          allowCustom={false}
          label={t('Race')}
          options={choices.races}
          value={form.race}
          onChange={(race) => change({ race })}
        />
        <RaceChangeHint editor={editor} />
      </Box>
      <ParticipantTextField
        state={state}
        name="individual_start_time"
        label="Individual start time"
        placeholder="HH:MM:SS"
        slotProps={{
          input: {
            inputComponent: TimeOfDayMaskedInput,
            endAdornment: (
              <Tooltip title={t(START_TIME_HINT)}>
                <IconButton size="small" tabIndex={-1} aria-label={t(START_TIME_HINT)}>
                  <InfoIcon fontSize="small" />
                </IconButton>
              </Tooltip>
            ),
          },
        }}
      />
      <ParticipantTextField
        state={state}
        name="bib"
        label="Bib number"
        required
        slotProps={{ input: { endAdornment: <BibSwapButton editor={editor} /> } }}
      />
      <ParticipantTextField state={state} name="chip" label="Chip code" />
      <Box sx={wholeRow}>
        <CodeSelect
          label={t('Age group code')}
          options={choices.ageGroups}
          value={form.age_group}
          onChange={(age_group) => change({ age_group })}
        />
      </Box>
      <CodeSelect
        label={t('Team')}
        options={choices.teams}
        value={form.team}
        onChange={(team) => change({ team })}
      />
      <CodeSelect
        label={t('Club')}
        options={choices.clubs}
        value={form.club}
        onChange={(club) => change({ club })}
      />
      <Box sx={wholeRow}>
        <ParticipantGroupsSelect
          inline
          variant="outlined"
          showSummary={false}
          options={choices.groups}
          value={form.groups}
          primary={form.group}
          onChange={(chosen, group) => change({ groups: chosen, group })}
        />
      </Box>
    </>
  );
}
