import { Box } from '@mui/material';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { hasChipBibReferenceTable } from '../../domain/rules/referenceTable';
import { DateMaskedInput } from '../../ui/inputs/DateMaskedInput';
import { TimeOfDayMaskedInput } from '../../ui/inputs/TimeOfDayMaskedInput';
import { SectionCard } from '../detail-sections/SectionCard';
import { GenderIcons } from '../form/GenderIcons';
import { StartTimeHint } from '../form/StartTimeHint';
import { useRegistrationChoices } from '../form/useRegistrationChoices';
import { ParticipantCodeSelect } from '../participant-record/ParticipantCodeSelect';
import { ParticipantCountrySelect } from '../participant-record/ParticipantCountrySelect';
import { ParticipantGroupsSelect } from '../participant-record/ParticipantGroupsSelect';
import {
  EmailField,
  ParticipantCustomFields,
  ParticipantTextField,
  PhoneField,
} from '../participant-record/ParticipantTextField';
import { ReferenceChips } from '../participant-record/ReferenceChips';
import type { ParticipantFormState } from '../participant-record/useParticipantForm';
import { BibSwapButton } from './BibSwapButton';
import { RaceChangeHint } from './RaceChangeHint';
import type { ParticipantEditorData } from './useParticipantEditor';

interface CardProps {
  editor: ParticipantEditorData;
}

export function ParticipantFormCards({ editor }: CardProps) {
  const { t } = useTranslation();
  const { form: state } = editor;
  return (
    <Box
      sx={{
        display: 'grid',
        gap: 2,
        alignItems: 'start',
        // On a tall screen, the strip below this grid stays at the bottom.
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
            <ParticipantCustomFields state={state} />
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
  return (
    <>
      <ParticipantTextField state={state} name="name" label="Name" required />
      <ParticipantTextField state={state} name="lastname" label="Lastname" />
      <ParticipantTextField
        state={state}
        name="gender"
        label="Gender"
        slotProps={{ input: { endAdornment: <GenderIcons gender={state.form.gender} /> } }}
      />
      <ParticipantTextField
        state={state}
        name="dob"
        label="Date of birth"
        placeholder={t('DD.MM.YYYY')}
        slotProps={{ input: { inputComponent: DateMaskedInput } }}
      />
      <ParticipantCountrySelect state={state} />
      <ParticipantTextField state={state} name="city" label="City" />
    </>
  );
}

const wholeRow = { gridColumn: '1 / -1' };

function RegistrationFields({ editor }: CardProps) {
  const { event_token, form: state } = editor;
  const { t } = useTranslation();
  const hasReferenceTable = hasChipBibReferenceTable(useAppConfiguration().eventConfig);
  const choices = useRegistrationChoices(event_token);
  return (
    <>
      <Box sx={{ display: 'flex', alignItems: 'center' }}>
        <ParticipantCodeSelect state={state} name="race" label="Race" options={choices.raceOptions} />
        <RaceChangeHint editor={editor} />
      </Box>
      <ParticipantTextField
        state={state}
        name="individual_start_time"
        label="Individual start time"
        placeholder="HH:MM:SS"
        slotProps={{ input: { inputComponent: TimeOfDayMaskedInput, endAdornment: <StartTimeHint /> } }}
      />
      <ParticipantTextField
        state={state}
        name="bib"
        label="Bib number"
        required
        slotProps={{ input: { endAdornment: <BibSwapButton editor={editor} /> } }}
      />
      <ParticipantTextField
        state={state}
        name="chip"
        label="Chip code"
        helperText={
          hasReferenceTable &&
          t(
            'A chip that you enter here replaces the one in the reference table. Empty this field when the participant wears that one again.',
          )
        }
      />
      <ReferenceChips event_token={event_token} bib={state.form.bib.trim() || (editor.record?.bib ?? '')} />
      <Box sx={wholeRow}>
        <ParticipantCodeSelect
          state={state}
          name="age_group"
          label="Age group code"
          options={choices.ageGroupOptions}
        />
      </Box>
      <ParticipantCodeSelect state={state} name="team" label="Team" options={choices.teamOptions} />
      <ParticipantCodeSelect state={state} name="club" label="Club" options={choices.clubOptions} />
      <Box sx={wholeRow}>
        <ParticipantGroupsSelect inline state={state} options={choices.groupDefinitions} />
      </Box>
    </>
  );
}
