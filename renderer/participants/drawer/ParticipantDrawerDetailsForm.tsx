/*
 * Shows the details of a participant as titled groups of fields, all bound to the form state of
 * the drawer's editor. The fields receive that state as a whole and pick their value by `name`, so
 * nothing is copied into local state here. The registration fields also load the event's choices
 * and warn when a race change may affect existing passings. Saving happens outside, in the
 * drawer's footer.
 */
import SwapIcon from '@mui/icons-material/SwapHorizRounded';
import WarningIcon from '@mui/icons-material/WarningAmberRounded';
import { Box, Button, Typography } from '@mui/material';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { DateMaskedInput } from '../../ui/inputs/DateMaskedInput';
import { TimeOfDayMaskedInput } from '../../ui/inputs/TimeOfDayMaskedInput';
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
import type { DrawerLayoutMode } from './participantDrawerModel';
import type { ParticipantDrawerEditor } from './useParticipantDrawerEditor';

interface ParticipantDrawerDetailsFormProps {
  eventToken: string;
  editor: ParticipantDrawerEditor;
  layoutMode: DrawerLayoutMode;
}

export function ParticipantDrawerDetailsForm(props: ParticipantDrawerDetailsFormProps) {
  const { layoutMode } = props;
  // This is the form state with its values and handlers. The values themselves are one level
  // deeper, as in `form.form.bib`.
  const { form } = props.editor;
  const { t } = useTranslation();
  // Applies to every section. In the narrow layout the fields stand below each other, otherwise in
  // pairs.
  const columns = layoutMode === 'narrow' ? 1 : 2;
  return (
    <Box sx={{ border: 1, borderColor: 'divider', borderRadius: 2 }}>
      <Section title={t('Personal')} columns={columns}>
        <ParticipantTextField size="small" state={form} name="name" label="Name" />
        <ParticipantTextField size="small" state={form} name="lastname" label="Last name" />
        <ParticipantTextField size="small" state={form} name="gender" label="Gender" />
        <ParticipantTextField
          size="small"
          state={form}
          name="dob"
          label="Date of birth"
          placeholder={t('DD.MM.YYYY')}
          slotProps={{ input: { inputComponent: DateMaskedInput } }}
        />
        <ParticipantTextField size="small" state={form} name="yob" label="Year of birth" type="number" />
        <ParticipantCountrySelect size="small" state={form} />
        <ParticipantTextField size="small" state={form} name="city" label="City" />
      </Section>
      <Section title={t('Registration')} columns={columns}>
        <RegistrationFields {...props} />
      </Section>
      <Section title={t('Contact')} columns={columns}>
        <EmailField size="small" state={form} warning="Invalid email for notifications" />
        <PhoneField size="small" state={form} warning="Use E.164 format, for example +34600111222" />
      </Section>
      {form.customFields.length > 0 && (
        <Section title={t('Custom fields')} columns={columns}>
          <ParticipantCustomFields size="small" state={form} />
        </Section>
      )}
    </Box>
  );
}

/**
 * Returns a fragment on purpose: the fields become direct items of the grid in `Section`. A
 * wrapping box would put them all into a single cell. The groups and the warning use `1 / -1` to
 * span the full row with either number of columns.
 */
function RegistrationFields({ eventToken, editor, layoutMode }: ParticipantDrawerDetailsFormProps) {
  const { t } = useTranslation();
  // Supplies the options for the race, age group, team, club and groups fields, based on the event
  // and not on the participant.
  const choices = useRegistrationChoices(eventToken);
  // `form` holds the unsaved input and `record` the stored participant, and the race warning below
  // compares the two. The reference chips get the trimmed bib from the form, so they follow the
  // typing. The swap button changes no field itself. It only asks the editor to open the swap
  // dialog.
  const { form, participantPassings, record } = editor;
  // Undefined when no race is chosen. The code of a race choice is compared with the record's
  // `race_token`, so both must use the same identifier.
  const race = form.form.race?.code;
  // True only if the stored participant has a race, the form differs from it, and there are
  // passings. With stored race A and 3 passings, choosing B or clearing the race shows the
  // warning, and choosing A again hides it. Without a stored race or without passings it stays
  // hidden. It informs only and does not block the form.
  const losesPassings =
    Boolean(record?.race_token) && race !== record?.race_token && participantPassings.length > 0;
  return (
    <>
      <ParticipantCodeSelect
        size="small"
        state={form}
        name="race"
        label="Race"
        options={choices.raceOptions}
      />
      <ParticipantTextField
        size="small"
        state={form}
        name="individual_start_time"
        label="Individual start time"
        placeholder="HH:MM:SS"
        slotProps={{ input: { inputComponent: TimeOfDayMaskedInput } }}
      />
      <ParticipantTextField
        size="small"
        state={form}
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
      <ParticipantTextField size="small" state={form} name="chip" label="Chip code" />
      <ReferenceChips event_token={eventToken} bib={form.form.bib.trim()} />
      <ParticipantCodeSelect
        size="small"
        state={form}
        name="age_group"
        label="Age group code"
        options={choices.ageGroupOptions}
      />
      <ParticipantCodeSelect
        size="small"
        state={form}
        name="team"
        label="Team"
        options={choices.teamOptions}
      />
      <ParticipantCodeSelect
        size="small"
        state={form}
        name="club"
        label="Club"
        options={choices.clubOptions}
      />
      <Box sx={{ gridColumn: '1 / -1' }}>
        <ParticipantGroupsSelect inline size="small" state={form} options={choices.groupDefinitions} />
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
  /**
   * Must be at least 1, because it goes into the CSS `repeat()`.
   */
  columns: number;
  children: ReactNode;
}

/**
 * Draws a divider above each section that follows another one, so the first has none and leaving
 * out the custom fields leaves no stray line. The `minmax(0, 1fr)` tracks let columns shrink below
 * the width of their content. With 2 columns, a long value cannot push its neighbor out of the
 * drawer.
 */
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
