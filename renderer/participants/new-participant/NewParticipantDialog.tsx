import CalendarIcon from '@mui/icons-material/CalendarMonthOutlined';
import ClockIcon from '@mui/icons-material/ScheduleOutlined';
import FemaleIcon from '@mui/icons-material/Female';
import InfoIcon from '@mui/icons-material/InfoOutlined';
import MaleIcon from '@mui/icons-material/Male';
import ParticipantsIcon from '@mui/icons-material/GroupsOutlined';
import { Autocomplete, Box, IconButton, InputAdornment, TextField, Tooltip, Typography } from '@mui/material';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { DateMaskedInput } from '../../data/DateMaskedInput';
import type { ParticipantsRegistrationSummary, Race } from '../../domain/generated/records';
import { mapGenderValue } from '../../domain/rules/genderMapping';
import { useEventAgeGroups, useEventGroups } from '../../domain/stores/useEventData';
import { FormDialog } from '../../shell/dialogs/FormDialog';
import { LearnMore } from '../../shell/dialogs/LearnMore';
import { useTypedChoice } from '../../shell/dialogs/useTypedChoice';
import { ageGroupEntries, codeEntries, raceEntries } from '../form/codeEntries';
import { CodeSelect } from '../form/CodeSelect';
import { CountryPicker } from '../form/CountryPicker';
import { ParticipantGroupsSelect } from '../form/ParticipantGroupsSelect';
import { START_TIME_HINT } from '../form/startTimeHint';
import { TimeOfDayMaskedInput } from '../form/TimeOfDayMaskedInput';
import { toSnakeKey } from '../participant-record/participantForm';
import { ParticipantTextField } from '../participant-record/ParticipantTextField';
import { SaveModeMenu, saveModeLabels } from './SaveModeMenu';
import { useNewParticipant } from './useNewParticipant';

interface NewParticipantDialogProps {
  event_token: string;
  open: boolean;
  handleClose: () => void;
  races: readonly Race[];
  /** Offers the teams and clubs that participants already have. */
  summaryData: ParticipantsRegistrationSummary | null;
}

/** Adds one participant by hand, or one after the other: "Save and reset" begins again in the first field. */
export function NewParticipantDialog(props: NewParticipantDialogProps) {
  const { event_token, open, handleClose, races, summaryData } = props;
  const { t } = useTranslation();
  const { groups } = useEventGroups(event_token);
  const { ageGroups } = useEventAgeGroups(event_token);
  const typedRace = useTypedChoice();
  const dialog = useNewParticipant(event_token, handleClose);
  const { form, change } = dialog;
  const { isMale, isFemale } = mapGenderValue(dialog.genderMapping, form.gender);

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
          slotProps={{
            input: adornment(
              <>
                <FemaleIcon
                  fontSize="small"
                  sx={{ color: isFemale ? 'genderColors.female' : 'text.disabled' }}
                />
                <MaleIcon fontSize="small" sx={{ color: isMale ? 'genderColors.male' : 'text.disabled' }} />
              </>,
            ),
          }}
        />
        <ParticipantTextField
          state={dialog}
          name="dob"
          label="Date of birth"
          placeholder={t('DD.MM.YYYY')}
          slotProps={{ input: { ...adornment(<CalendarIcon />), inputComponent: DateMaskedInput } }}
        />
        <CountryPicker
          t={t}
          name="country"
          formValues={form}
          handleOnChange={(_, country) => change({ country })}
        />
        <ParticipantTextField state={dialog} name="city" label="City" />
      </Section>

      <Section title={t('Registration details')}>
        <Autocomplete
          autoHighlight
          {...typedRace}
          options={raceEntries(races)}
          value={form.race}
          getOptionKey={({ code }) => code}
          isOptionEqualToValue={(option, race) => option.code === race.code}
          onChange={(_, race) => change({ race })}
          renderInput={(input) => <TextField {...input} label={t('Race')} />}
        />
        <ParticipantTextField
          state={dialog}
          name="individual_start_time"
          label="Individual start time"
          placeholder="HH:MM:SS"
          slotProps={{
            input: {
              ...adornment(<ClockIcon />),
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
        <ParticipantTextField required state={dialog} name="bib" label="Bib number" />
        <ParticipantTextField state={dialog} name="chip" label="Chip code" />
        <CodeSelect
          label={t('Age group code')}
          options={ageGroupEntries(ageGroups)}
          value={form.age_group}
          onChange={(age_group) => change({ age_group })}
        />
        <ParticipantGroupsSelect
          variant="outlined"
          options={groups}
          value={form.groups}
          primary={form.group}
          onChange={(chosen, group) => change({ groups: chosen, group })}
        />
        <CodeSelect
          label={t('Team')}
          options={codeEntries(summaryData?.teams_summary?.map((row) => row?.value))}
          value={form.team}
          onChange={(team) => change({ team })}
        />
        <CodeSelect
          label={t('Club')}
          options={codeEntries(summaryData?.clubs_summary?.map((row) => row?.value))}
          value={form.club}
          onChange={(club) => change({ club })}
        />
      </Section>

      <Section title={t('Contact details')}>
        <ParticipantTextField state={dialog} name="email" label="Email" />
        <ParticipantTextField state={dialog} name="telephone" label="Phone number" />
      </Section>

      {dialog.customFields.length > 0 && (
        <Section title={t('Custom fields')} columns={3}>
          {dialog.customFields.map((name) => {
            const key = toSnakeKey(name);
            return (
              <TextField
                key={key}
                fullWidth
                label={name}
                value={form.customFields[key] ?? ''}
                onChange={(event) =>
                  change({ customFields: { ...form.customFields, [key]: event.target.value } })
                }
              />
            );
          })}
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
