import { FormControlLabel, Switch } from '@mui/material';
import { useTranslation } from 'react-i18next';
import { FieldRow, NumberField, TeamCupEditorSection, Toggles } from './editorParts';
import { withRules } from './teamCupEditorModel';
import type { TeamCupEditor } from './useTeamCupEditor';

const CLASSIFICATIONS = { ALL: 'All members classify', TOP_X: 'Only best members classify' };
const AGE_REFERENCES = { EVENT_DAY: 'Age on race day', YEAR_OF_BIRTH: 'Year-of-birth reference' };

export function RosterTab({ editor: { form, setForm, numberField } }: { editor: TeamCupEditor }) {
  const { t } = useTranslation();
  const { classificationRules, ageRules } = form;
  return (
    <>
      <TeamCupEditorSection
        title="Team size & scoring members"
        subtitle="Roster limits and scoring depth for this cup. Leave 0 for no maximum members."
      >
        <FieldRow>
          <NumberField label="Minimum members" {...numberField('minimumMembers')} />
          <NumberField label="Maximum members" {...numberField('maximumMembers')} />
        </FieldRow>
        <Toggles
          labels={CLASSIFICATIONS}
          value={classificationRules?.mode}
          onChange={(mode) => setForm(withRules(form, 'classificationRules', { mode }))}
        />
        {classificationRules?.mode === 'TOP_X' && (
          <NumberField label="How many members score?" {...numberField('bestOfCount')} />
        )}
      </TeamCupEditorSection>
      <TeamCupEditorSection title="Age restrictions" subtitle="Enforce youth or masters specific rules.">
        <FormControlLabel
          label={t('Enable age filters')}
          control={
            <Switch
              checked={Boolean(ageRules?.enabled)}
              onChange={(_event, enabled) => setForm(withRules(form, 'ageRules', { enabled }))}
            />
          }
        />
        {ageRules?.enabled && (
          <>
            <Toggles
              labels={AGE_REFERENCES}
              value={ageRules.reference}
              onChange={(reference) => setForm(withRules(form, 'ageRules', { reference }))}
            />
            <FieldRow>
              <NumberField label="Minimum age" {...numberField('minAge')} />
              <NumberField label="Maximum age" {...numberField('maxAge')} />
            </FieldRow>
          </>
        )}
      </TeamCupEditorSection>
    </>
  );
}
