import CalendarIcon from '@mui/icons-material/CalendarMonthOutlined';
import ParticipantsIcon from '@mui/icons-material/GroupsOutlined';
import ClockIcon from '@mui/icons-material/ScheduleOutlined';
import { Box, InputAdornment, Typography } from '@mui/material';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { FormDialog } from '../../ui/dialogs/FormDialog';
import { LearnMore } from '../../ui/dialogs/LearnMore';
import { DateMaskedInput } from '../../ui/inputs/DateMaskedInput';
import { TimeOfDayMaskedInput } from '../../ui/inputs/TimeOfDayMaskedInput';
import { GenderIcons } from '../form/GenderIcons';
import { StartTimeHint } from '../form/StartTimeHint';
import { useRegistrationChoices } from '../form/useRegistrationChoices';
import { ParticipantCodeSelect } from '../participant-record/ParticipantCodeSelect';
import { ParticipantCountrySelect } from '../participant-record/ParticipantCountrySelect';
import { ParticipantGroupsSelect } from '../participant-record/ParticipantGroupsSelect';
import { ParticipantCustomFields, ParticipantTextField } from '../participant-record/ParticipantTextField';
import { saveModeLabels, SaveModeMenu } from './SaveModeMenu';
import { useNewParticipant } from './useNewParticipant';

interface NewParticipantDialogProps {
  event_token: string;
  open: boolean;
  handleClose: () => void;
}

/** "Save and reset" clears the form for the next participant. */
export function NewParticipantDialog(props: NewParticipantDialogProps) {
  const { event_token, open, handleClose } = props;
  const { t } = useTranslation();
  const choices = useRegistrationChoices(event_token);
  const dialog = useNewParticipant(event_token, handleClose);
  const { form } = dialog;

  const title = form.name ? `${t('Add')} ${form.name} ${form.lastname}`.trim() : t('Add new participant');

  return (
    <FormDialog
      open={open}
      title={title}
      icon={ParticipantsIcon}
      width={670}
      onClose={dialog.close}
      onSubmit={dialog.save}
      saving={dialog.isSaving}
      submitLabel={saveModeLabels[dialog.saveMode]}
      submitMenu={
        <SaveModeMenu mode={dialog.saveMode} disabled={dialog.isSaving} onChange={dialog.setSaveMode} />
      }
    >
      <Typography sx={{ color: 'text.secondary' }}>
        {t(
          'Adding participants manually is a simple and efficient way to ensure that all relevant details are accurately captured.',
        )}{' '}
        <LearnMore page="add-participants" />
      </Typography>

      <Section key={`personal-${dialog.savedCount}`} title={t('Personal information')}>
        <ParticipantTextField required autoFocus state={dialog} name="name" label="Name" />
        <ParticipantTextField state={dialog} name="lastname" label="Lastname" />
        <ParticipantTextField
          state={dialog}
          name="gender"
          label="Gender"
          slotProps={{ input: adornment(<GenderIcons gender={form.gender} />) }}
        />
        <ParticipantTextField
          state={dialog}
          name="dob"
          label="Date of birth"
          placeholder={t('DD.MM.YYYY')}
          slotProps={{ input: { ...adornment(<CalendarIcon />), inputComponent: DateMaskedInput } }}
        />
        <ParticipantCountrySelect state={dialog} />
        <ParticipantTextField state={dialog} name="city" label="City" />
      </Section>

      <Section title={t('Registration details')}>
        <ParticipantCodeSelect state={dialog} name="race" label="Race" options={choices.raceOptions} />
        <ParticipantTextField
          state={dialog}
          name="individual_start_time"
          label="Individual start time"
          placeholder="HH:MM:SS"
          slotProps={{
            input: {
              ...adornment(<ClockIcon />),
              inputComponent: TimeOfDayMaskedInput,
              endAdornment: <StartTimeHint />,
            },
          }}
        />
        <ParticipantTextField required state={dialog} name="bib" label="Bib number" />
        <ParticipantTextField state={dialog} name="chip" label="Chip code" />
        <ParticipantCodeSelect
          state={dialog}
          name="age_group"
          label="Age group code"
          options={choices.ageGroupOptions}
        />
        <ParticipantGroupsSelect state={dialog} options={choices.groupDefinitions} />
        <ParticipantCodeSelect state={dialog} name="team" label="Team" options={choices.teamOptions} />
        <ParticipantCodeSelect state={dialog} name="club" label="Club" options={choices.clubOptions} />
      </Section>

      <Section title={t('Contact details')}>
        <ParticipantTextField state={dialog} name="email" label="Email" />
        <ParticipantTextField state={dialog} name="telephone" label="Phone number" />
      </Section>

      {dialog.customFields.length > 0 && (
        <Section title={t('Custom fields')} columns={3}>
          <ParticipantCustomFields state={dialog} />
        </Section>
      )}
    </FormDialog>
  );
}

function adornment(content: ReactNode) {
  return { startAdornment: <InputAdornment position="start">{content}</InputAdornment> };
}

interface SectionProps {
  title: string;
  columns?: number;
  children: ReactNode;
}

function Section({ title, columns = 2, children }: SectionProps) {
  return (
    <Box component="section" sx={{ mt: 2.5 }}>
      <Typography variant="subtitle2" component="h3" sx={{ mb: 1.5 }}>
        {title}
      </Typography>
      <Box sx={{ display: 'grid', gap: 2, gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))` }}>
        {children}
      </Box>
    </Box>
  );
}
