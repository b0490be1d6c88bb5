import { Alert, Box, Chip, Typography } from '@mui/material';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { ImportPreviewGrid } from '../../grids/import/ImportPreviewGrid';
import { FROM_FILE } from './columnTargets';
import { repeatedChips, reviewFigures, unknownGenders, unknownGroups } from './importParticipants';
import type { ParticipantsImport } from './useParticipantsImport';
import { useReviewColumns } from './useReviewColumns';

const MAX_NAMES = 20;

const line = { display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 1 };

export function ParticipantsReview({ wizard }: { wizard: ParticipantsImport }) {
  const { t } = useTranslation();
  const { list, progress, targets, matching, raceChoice, chipsOfOtherBibs } = wizard;
  const { duplicatePersons, ...conflicts } = wizard.conflicts;
  const { participants, unique, withoutBib } = list;
  const figures = useMemo(() => reviewFigures(participants), [participants]);
  const chips = useMemo(() => repeatedChips(unique), [unique]);
  const genderMapping = useAppConfiguration().eventConfig?.gender_mapping;
  const genders = useMemo(() => unknownGenders(unique, genderMapping), [unique, genderMapping]);
  const groups = useMemo(() => unknownGroups(unique, wizard.groups), [unique, wizard.groups]);
  const { emailCount, phoneCount, normalizedPhones, unreadBirths, unreadYears, unreadStarts, withoutRace } =
    figures;
  const needsAttention = emailCount + phoneCount + normalizedPhones > 0;
  const columns = useReviewColumns(targets, matching, needsAttention);
  const matched = new Set(matching.values());
  const fields = targets.filter(({ value }) => !matched.has(value)).map(({ label }) => label);
  return (
    <>
      <div>
        <ReadyLine wizard={wizard} />
        {participants.length > 0 && (
          <Typography variant="body2" sx={{ color: 'text.secondary' }}>
            {t('Unique BIBs ready: {{uniqueCount}} | Duplicate BIB rows skipped: {{duplicateCount}}', {
              uniqueCount: unique.length,
              duplicateCount: list.duplicated.length,
            })}
          </Typography>
        )}
        {progress && (
          <Typography role="status" variant="body2">
            {t('Importing participants: {{processed}} / {{total}}', progress)}
          </Typography>
        )}
      </div>
      {Object.values(conflicts).some(({ length }) => length > 0) && (
        <Alert severity="warning" sx={{ overflowWrap: 'anywhere' }}>
          <Names
            text="Bibs that the list gives to a different person: {{names}}"
            names={conflicts.reassignedBibs}
          />
          <Names text="Chips that the list replaces: {{names}}" names={conflicts.withOtherChips} />
          <Names
            text="Bibs from another race, whose participants are moved and overwritten: {{names}}"
            names={conflicts.raceChanges}
          />
          <Names
            text="Start times and waves from the old race that also apply in the new race: {{names}}"
            names={conflicts.keptStarts}
          />
          <Names
            text="New bibs that the event already has with different leading zeros: {{names}}"
            names={conflicts.differentZeros}
          />
          {t('To keep the data in the event, remove the row from the list.')}
        </Alert>
      )}
      <NamesWarning
        text="People who would be in the event twice: {{names}}. This is right if they take part in two races, or if two people have the same name. Otherwise, delete the participant with the old bib after the import."
        names={duplicatePersons}
      />
      {needsAttention && (
        <Alert severity="warning">
          {emailCount + phoneCount > 0 && (
            <div>
              {t(
                'Notification contact warnings: {{emailCount}} invalid email(s), {{phoneCount}} invalid phone number(s). Import is allowed, but those participants will not receive notifications through invalid channels.',
                { emailCount, phoneCount },
              )}
            </div>
          )}
          {normalizedPhones > 0 &&
            t('Phone numbers normalized to E.164: {{count}}', { count: normalizedPhones })}
        </Alert>
      )}
      {unreadBirths > 0 && (
        <Alert severity="warning">
          {t('Dates of birth that are not in the format {{format}} and are left out: {{count}}', {
            format: wizard.dateFormat,
            count: unreadBirths,
          })}
        </Alert>
      )}
      {unreadYears > 0 && (
        <Alert severity="warning">
          {t('Invalid years of birth, which are left out: {{count}}', { count: unreadYears })}
        </Alert>
      )}
      {unreadStarts > 0 && (
        <Alert severity="warning">
          {t('Start times that are not in the format HH:MM:SS and are left out: {{count}}', {
            count: unreadStarts,
          })}
        </Alert>
      )}
      <NamesWarning
        text="Chips that several participants have, of whom only one is imported: {{names}}"
        names={chips}
      />
      <NamesWarning
        text='Chips that the reference table gives to other bibs: {{names}}. The table decides who gets their readings. If the list is right, first correct or clear the table under "Manage table" in Settings.'
        names={chipsOfOtherBibs}
      />
      <NamesWarning
        text='Genders that this event does not recognize: {{names}}. Enter the words of your list for men and women under "Gender mapping" in Settings.'
        names={genders}
      />
      <NamesWarning
        text='Groups that this event does not have: {{names}}. Correct them in the list, or add them under "Groups". Two groups in one cell are written as "A (primary), B".'
        names={groups}
      />
      {withoutBib > 0 && (
        <Alert severity="warning">
          {t('Rows without a bib, which are left out: {{count}}', { count: withoutBib })}
        </Alert>
      )}
      {raceChoice === FROM_FILE && participants.length > 0 && (
        <Box sx={line}>
          <Typography variant="body2">{t('Races detected from file:')}</Typography>
          {[...figures.byRace].map(([name, count]) => (
            <Chip key={name} size="small" label={`${name || t('Unknown race')}: ${count}`} />
          ))}
          {withoutRace > 0 && (
            <Chip
              size="small"
              color="warning"
              label={t('No race matched: {{count}}', { count: withoutRace })}
            />
          )}
        </Box>
      )}
      {fields.length > 0 && (
        <Alert severity="warning">
          {t('Fields without a mapped column: {{fields}}', { fields: fields.join(', ') })}
        </Alert>
      )}
      <ImportPreviewGrid columns={columns} rows={participants} loading={wizard.isBuilding} />
    </>
  );
}

interface NamesProps {
  text: string;
  names: readonly string[];
}

function NamesWarning(props: NamesProps) {
  if (props.names.length === 0) return null;
  return (
    <Alert severity="warning" sx={{ overflowWrap: 'anywhere' }}>
      <Names {...props} />
    </Alert>
  );
}

function Names({ text, names }: NamesProps) {
  const { t } = useTranslation();
  if (names.length === 0) return null;
  const shown = names.slice(0, MAX_NAMES);
  if (names.length > MAX_NAMES) shown.push(t('and {{count}} more', { count: names.length - MAX_NAMES }));
  return <div>{t(text, { names: shown.join(', ') })}</div>;
}

function ReadyLine({ wizard: { list, raceChoice, raceOptions } }: { wizard: ParticipantsImport }) {
  const { t } = useTranslation();
  const count = list.participants.length;
  const race = raceOptions.find(({ value }) => value === raceChoice);
  if (!race) return t('There are {{count}} participants ready to import. No race selected.', { count });
  if (raceChoice === FROM_FILE) return t('There are {{count}} participants ready to import.', { count });
  return (
    <Box sx={line}>
      {t('There are {{count}} participants ready to import to race:', { count })}
      <Chip size="small" label={race.label} />
    </Box>
  );
}
