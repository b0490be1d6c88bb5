/*
 * Edits which groups a participant belongs to and which of them is primary. The first field
 * accepts listed or typed groups and passes the whole selection through changedSelection; the
 * second picks the primary from the groups already chosen. Entries may be plain strings or group
 * records, so they are compared by groupEntryKey and not by identity. Outside the inline layout, a
 * summary below shows the time difference and ranking exclusions worked out from the same groups.
 */
import { Autocomplete, Box, Checkbox, Chip, TextField, Typography } from '@mui/material';
import { useTranslation } from 'react-i18next';
import type { Group } from '../../domain/generated/records';
import { multipleChoiceFilter, singleChoiceFilter } from '../../ui/dialogs/choiceFilters';
import { useTypedChoice } from '../../ui/dialogs/useTypedChoice';
import {
  changedSelection,
  groupEntryKey,
  groupTimingOf,
  lacksPrimaryGroup,
  RANKING_EXCLUSION_LABELS,
  type GroupEntry,
} from '../form/groupEntries';
import type { EditedParticipantForm } from './ParticipantTextField';

interface ParticipantGroupsSelectProps {
  state: EditedParticipantForm;
  /**
   * Offered in the first field, and also used by the summary as the definitions of the groups.
   */
  options: readonly Group[];
  /**
   * Places the fields side by side where there is room, shows the primary field even without
   * groups, and leaves out the summary.
   */
  inline?: boolean;
  size?: 'small' | 'medium';
}

/** The time difference of the primary group applies to the participant. */
export function ParticipantGroupsSelect(props: ParticipantGroupsSelectProps) {
  const { state, options, inline = false, size } = props;
  const { groups, group: primary } = state.form;
  const { t } = useTranslation();
  const typedGroup = useTypedChoice();
  // An empty key is treated as no primary group. The primary field takes this string as its value,
  // so an equal record that arrives with new data does not count as a new choice and does not
  // reset the text being typed.
  const primaryKey = groupEntryKey(primary);
  // Only marks the primary field and shows a hint. Changes are passed on regardless.
  const isIncomplete = lacksPrimaryGroup({ groups, primary });
  // Groups and primary go into one change, so the form does not pass through a state where the new
  // groups stand beside the old primary.
  const choose = (chosen: readonly GroupEntry[]) => {
    const selection = changedSelection(chosen, primary);
    state.change({ groups: selection.groups, group: selection.primary });
  };

  return (
    <Box
      sx={{
        display: 'grid',
        gap: size === 'small' ? 1.5 : 2,
        gridTemplateColumns: inline ? 'repeat(auto-fit, minmax(190px, 1fr))' : '1fr',
      }}
    >
      <Autocomplete
        multiple
        freeSolo
        // Otherwise, leaving the field would replace a new group's name with the first match.
        autoHighlight={false}
        disableCloseOnSelect
        {...typedGroup}
        size={size}
        options={options as readonly GroupEntry[]}
        value={groups}
        getOptionLabel={groupLabel}
        isOptionEqualToValue={(option, chosen) => groupEntryKey(option) === groupEntryKey(chosen)}
        filterOptions={multipleChoiceFilter((entry) =>
          groups.some((chosen) => groupEntryKey(chosen) === groupEntryKey(entry)),
        )}
        onChange={(_, chosen) => choose(chosen)}
        renderOption={({ key, ...option }, entry, { selected }) => (
          <li key={key} {...option}>
            <Checkbox size="small" checked={selected} sx={{ p: 0.5, mr: 0.5 }} />
            {groupEntryKey(entry) === primaryKey && '★ '}
            {groupLabel(entry)}
          </li>
        )}
        renderValue={(chosen, getItemProps) =>
          chosen.map((entry, index) => {
            // React expects the key to be given directly and not within spread props, so it is
            // taken out first.
            const { key, ...chip } = getItemProps({ index });
            // Comparing keys lets a typed string and a group record count as the same group.
            const isPrimary = groupEntryKey(entry) === primaryKey;
            return (
              <Chip
                key={key}
                {...chip}
                size="small"
                variant="outlined"
                color={isPrimary ? 'primary' : 'default'}
                label={isPrimary ? `★ ${groupLabel(entry)}` : groupLabel(entry)}
              />
            );
          })
        }
        renderInput={(field) => <TextField {...field} label={t('Groups')} />}
      />
      {(inline || groups.length > 0) && (
        <Autocomplete
          size={size}
          options={groups}
          value={primaryKey || null}
          getOptionValue={groupEntryKey}
          getOptionLabel={groupLabel}
          filterOptions={singleChoiceFilter((entry) => groupEntryKey(entry) === primaryKey)}
          onChange={(_, group) => state.change({ group })}
          renderInput={(field) => (
            <TextField
              {...field}
              label={t('Primary timing group')}
              error={isIncomplete}
              helperText={isIncomplete && t('Select a primary timing group')}
            />
          )}
        />
      )}
      {!inline && groups.length > 0 && (
        <GroupsSummary groups={groups} primary={primary} definitions={options} />
      )}
    </Box>
  );
}

/**
 * A typed string is its own label. A record without a label shows its code, so { code: 'W1' }
 * reads "W1"; an empty label is kept, because ?? skips only null and undefined.
 */
function groupLabel(entry: GroupEntry): string {
  return typeof entry === 'string' ? entry : (entry.label ?? entry.code ?? '');
}

interface GroupsSummaryProps {
  groups: readonly GroupEntry[];
  primary: GroupEntry | null | undefined;
  definitions: readonly Group[];
}

/**
 * Both lines come from one groupTimingOf call. With 60 seconds and the primary key "Wave 1", the
 * first reads "Time difference: 60 s · Wave 1"; it is left out if there is no primary group. The
 * exclusions line stays and says "None" for an empty list.
 */
function GroupsSummary({ groups, primary, definitions }: GroupsSummaryProps) {
  const { t } = useTranslation();
  const { seconds, exclusions } = groupTimingOf(groups, primary, definitions);
  const primaryKey = groupEntryKey(primary);
  return (
    <Box sx={{ gridColumn: '1 / -1' }}>
      {primaryKey !== '' && (
        <Typography variant="caption" component="div">
          {`${t('Time difference')}: ${seconds} s · ${primaryKey}`}
        </Typography>
      )}
      <Typography variant="caption" component="div">
        {`${t('Excluded from rankings')}: `}
        {exclusions.length === 0 && t('None')}
        {exclusions.map((scope) => (
          <Chip key={scope} size="small" label={t(RANKING_EXCLUSION_LABELS[scope])} sx={{ mr: 0.5 }} />
        ))}
      </Typography>
    </Box>
  );
}
