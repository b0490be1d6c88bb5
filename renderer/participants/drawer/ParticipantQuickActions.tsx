/*
 * Lets the operator change a participant's status, note and penalty or bonus from one row of
 * compact controls. What they show comes from `changes.applied`, and what they store goes through
 * the functions of `changes`. The note and the penalty open a `ChipEditor`, which holds drafts
 * over the stored values and keeps them if saving fails.
 */
import PenaltyIcon from '@mui/icons-material/GavelRounded';
import NoteIcon from '@mui/icons-material/StickyNote2Outlined';
import { Box, Select, TextField } from '@mui/material';
import { alpha, useTheme } from '@mui/material/styles';
import { useTranslation } from 'react-i18next';
import { participantStatusColor } from '../../grids/columns/cellParts';
import { RestoreStatusButton, statusChoices } from '../participant-record/ParticipantStatusChoices';
import { penaltyLabel, penaltySecondsOf } from '../participant-record/penalty';
import { DraftConflictNotice } from '../participant-record/DraftConflictNotice';
import { useDraft } from '../participant-record/useDraft';
import type { ParticipantChanges } from '../participant-record/useParticipantChanges';
import { ChipEditor } from './ChipEditor';

interface ParticipantQuickActionsProps {
  changes: ParticipantChanges;
  isNarrow: boolean;
}

export function ParticipantQuickActions({ changes, isNarrow }: ParticipantQuickActionsProps) {
  // Changing or restoring a status blocks the status select and the note, which is stored as
  // `status_reason`. The penalty has its own flag and stays usable meanwhile.
  const isBusy = changes.changingStatus || changes.restoringStatus;
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 1 }}>
      <StatusSelect changes={changes} disabled={isBusy} minWidth={isNarrow ? 118 : 132} />
      <RestoreStatusButton size="small" changes={changes} />
      <NoteChip changes={changes} disabled={isBusy} />
      <PenaltyChip changes={changes} />
    </Box>
  );
}

interface StatusSelectProps {
  changes: ParticipantChanges;
  disabled: boolean;
  minWidth: number;
}

function StatusSelect({ changes, disabled, minWidth }: StatusSelectProps) {
  const { t } = useTranslation();
  const theme = useTheme();
  // A missing status becomes an empty string, which keeps the select controlled. With undefined,
  // MUI would let it hold a value of its own.
  const status = changes.applied.status ?? '';
  // Used at full strength for the outline and at 20% for the background, so that the text stays
  // readable on it.
  const color = participantStatusColor(status, theme);
  return (
    <Select
      size="small"
      value={status}
      disabled={disabled}
      onChange={(event) => void changes.updateStatus(event.target.value)}
      // The select must accept the focus even while it is disabled. Otherwise, Escape would not close the drawer after
      // a status was chosen.
      slotProps={{ input: { 'aria-label': t('Participant status'), tabIndex: 0 } }}
      sx={{
        height: 32,
        minWidth,
        borderRadius: 4,
        fontSize: '0.8125rem',
        fontWeight: 700,
        bgcolor: alpha(color, 0.2),
        '& .MuiOutlinedInput-notchedOutline': { borderColor: color },
      }}
    >
      {statusChoices(t, status)}
    </Select>
  );
}

/**
 * The chip's label is the note itself, or an invitation to add one. The typed text stays in the
 * draft until `saveNote` answers, and dismissing the editor drops it. The field takes at most 120
 * characters.
 */
function NoteChip({ changes, disabled }: { changes: ParticipantChanges; disabled: boolean }) {
  const { t } = useTranslation();
  const note = changes.applied.status_reason ?? '';
  const draft = useDraft(note);
  return (
    <ChipEditor
      icon={NoteIcon}
      label={note || t('Add note')}
      color={note ? 'primary' : 'default'}
      title={t('Participant note')}
      width={300}
      disabled={disabled || changes.isSavingNote}
      drafts={[draft]}
      onSave={() => changes.saveNote(draft.text)}
      onDismiss={draft.drop}
    >
      <TextField
        autoFocus
        multiline
        minRows={2}
        maxRows={5}
        value={draft.text}
        onChange={(event) => draft.type(event.target.value)}
        slotProps={{ htmlInput: { maxLength: 120, 'aria-label': t('Participant note') } }}
      />
      <DraftConflictNotice drafts={[draft]} stored={note} />
    </ChipEditor>
  );
}

/**
 * Seconds and reason are two drafts but are saved together. The seconds field takes only digits
 * after an optional minus: "-30" gets in, while "1.5" and "+5" are refused and leave the text as
 * it was. A lone "-" must pass, or no bonus could be typed; whether the text is a number is
 * decided on saving.
 */
function PenaltyChip({ changes }: { changes: ParticipantChanges }) {
  const { t } = useTranslation();
  // Null and undefined count as 0, which means no adjustment and gives the chip its default color.
  const seconds = changes.applied.penalty_or_reward_time_seconds || 0;
  const reason = changes.applied.penalty_or_reward_reason ?? '';
  // Zero becomes an empty field, so the operator need not delete a 0 before typing. A stored -30
  // becomes "-30".
  const secondsDraft = useDraft(seconds ? String(seconds) : '');
  const reasonDraft = useDraft(reason);

  // Text that gives no seconds ends in false without a call to the backend, just like a failed
  // save.
  async function save(): Promise<boolean> {
    const typed = penaltySecondsOf(secondsDraft.text);
    // Compared with null because 0 is a valid entry; a plain truth test would refuse it.
    return typed !== null && changes.savePenaltyOrBonus(typed, reasonDraft.text);
  }

  return (
    <ChipEditor
      icon={PenaltyIcon}
      label={penaltyLabel(seconds, reason) || t('Penalty / bonus')}
      color={seconds === 0 ? 'default' : 'warning'}
      title={t('Penalty / bonus')}
      width={320}
      disabled={changes.savingAdjustment}
      drafts={[secondsDraft, reasonDraft]}
      onSave={save}
    >
      <TextField
        autoFocus
        size="small"
        label={t('Seconds')}
        helperText={t('Positive for penalty, negative for bonus')}
        value={secondsDraft.text}
        onChange={(event) => /^-?\d*$/.test(event.target.value) && secondsDraft.type(event.target.value)}
      />
      <TextField
        size="small"
        label={t('Reason')}
        value={reasonDraft.text}
        onChange={(event) => reasonDraft.type(event.target.value)}
        slotProps={{ htmlInput: { maxLength: 120 } }}
      />
      <DraftConflictNotice drafts={[secondsDraft, reasonDraft]} stored={penaltyLabel(seconds, reason)} />
    </ChipEditor>
  );
}
