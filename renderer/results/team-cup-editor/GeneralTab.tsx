import { Autocomplete, TextField, Typography } from '@mui/material';
import { useTranslation } from 'react-i18next';
import { useEventGroups } from '../../domain/stores/useEventData';
import { ChoiceField } from '../../ui/dialogs/ChoiceField';
import { FieldRow, NumberField, TeamCupEditorSection, Toggles } from './editorParts';
import { MAX_CUP_NAME_LENGTH, withRaces, withRules } from './teamCupEditorModel';
import type { TeamCupEditor } from './useTeamCupEditor';

const COMPOSITIONS = { MALE: 'Male', FEMALE: 'Female', MIXED: 'Mixed' };
const MIXES = { MIN_ONE_EACH: 'Min 1 per gender', PERCENTAGE: 'Percent rule', NONE: 'No requirement' };

export function GeneralTab({ editor, event_token }: { editor: TeamCupEditor; event_token: string }) {
  const { t } = useTranslation();
  const { form, setForm, errors } = editor;
  const { groups } = useEventGroups(event_token);
  // Includes a deleted group that the cup still refers to, so that the operator can deselect it.
  const labels = new Set([...groups.map(({ label }) => label), form.eligibility_group_id]);

  return (
    <>
      <TeamCupEditorSection title="Cup name" subtitle="Give this cup an identity for your staff and clubs.">
        <TextField
          required
          autoFocus
          size="small"
          label={t('Team cup name')}
          value={form.name ?? ''}
          onChange={(event) => editor.rename(event.target.value)}
          error={errors.name !== ''}
          helperText={errors.name && t(errors.name)}
          slotProps={{ htmlInput: { maxLength: MAX_CUP_NAME_LENGTH } }}
        />
      </TeamCupEditorSection>
      <TeamCupEditorSection
        title="Team composition"
        subtitle="Choose which team types classify for this cup."
      >
        <Composition editor={editor} />
      </TeamCupEditorSection>
      <TeamCupEditorSection title="Eligible races" subtitle="Select races that count toward this cup.">
        <RacesField editor={editor} />
      </TeamCupEditorSection>
      <TeamCupEditorSection
        title="Eligible groups"
        subtitle="Membership in any assigned group qualifies; own ranking is not required"
      >
        <ChoiceField
          size="small"
          label={t('Eligible group')}
          options={[...labels].flatMap((label) => (label ? { label, value: label } : []))}
          value={form.eligibility_group_id ?? null}
          onChange={(eligibility_group_id) => setForm({ ...form, eligibility_group_id })}
        />
      </TeamCupEditorSection>
    </>
  );
}

function Composition({ editor: { form, setForm, numberField } }: { editor: TeamCupEditor }) {
  const type = form.teamRules?.type ?? 'MIXED';
  const mix = type === 'MIXED' ? form.teamRules?.mixedConfiguration : null;
  return (
    <>
      <Toggles
        labels={COMPOSITIONS}
        value={type}
        onChange={(type) => setForm(withRules(form, 'teamRules', { type }))}
      />
      {type === 'MIXED' && (
        <Toggles
          labels={MIXES}
          value={mix}
          onChange={(mixedConfiguration) => setForm(withRules(form, 'teamRules', { mixedConfiguration }))}
        />
      )}
      {mix === 'MIN_ONE_EACH' && (
        <FieldRow>
          <NumberField label="Min females" {...numberField('minFemaleMembers')} />
          <NumberField label="Min males" {...numberField('minMaleMembers')} />
        </FieldRow>
      )}
      {mix === 'PERCENTAGE' && (
        <NumberField label="Minimum % per gender" step={5} {...numberField('minGenderPercentage')} />
      )}
    </>
  );
}

function RacesField({
  editor: { form, setForm, errors, raceOptions, chosenRaces },
}: {
  editor: TeamCupEditor;
}) {
  const { t } = useTranslation();
  return (
    <>
      <Autocomplete
        multiple
        filterSelectedOptions
        size="small"
        options={raceOptions}
        value={chosenRaces}
        getOptionKey={({ value }) => value}
        isOptionEqualToValue={(option, chosen) => option.value === chosen.value}
        noOptionsText={t('No_results_found')}
        onChange={(_event, chosen) =>
          setForm(
            withRaces(
              form,
              chosen.map(({ value }) => value),
            ),
          )
        }
        renderInput={(params) => (
          <TextField
            {...params}
            label={t('Select race/s')}
            placeholder={t('Search races')}
            error={errors.races !== ''}
            helperText={errors.races && t(errors.races)}
          />
        )}
      />
      {raceOptions.length === 0 && (
        <Typography variant="body2" sx={{ color: 'text.secondary' }}>
          {t('No races available for this event yet.')}
        </Typography>
      )}
    </>
  );
}
