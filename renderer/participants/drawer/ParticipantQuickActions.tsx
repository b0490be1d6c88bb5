import PenaltyIcon from '@mui/icons-material/GavelRounded';
import NoteIcon from '@mui/icons-material/StickyNote2Outlined';
import { Box, Select, TextField } from '@mui/material';
import { alpha, useTheme } from '@mui/material/styles';
import { useTranslation } from 'react-i18next';
import { participantStatusColor } from '../../grids/columns/cellParts';
import { RestoreStatusButton, statusChoices } from '../participant-record/ParticipantStatusChoices';
import { penaltyLabel, penaltySecondsOf } from '../participant-record/penalty';
import type { ParticipantChanges } from '../participant-record/useParticipantChanges';
import { ChipEditor } from './ChipEditor';
import { useDraft } from './useDraft';

interface ParticipantQuickActionsProps {
  changes: ParticipantChanges;
  isNarrow: boolean;
}

/** What is applied to the participant at once: status, note, penalty or bonus. */
export function ParticipantQuickActions({ changes, isNarrow }: ParticipantQuickActionsProps) {
  const isBusy = changes.isChangingStatus || changes.isRestoringStatus;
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
  const status = changes.applied.status ?? '';
  const color = participantStatusColor(status, theme);
  return (
    <Select
      size="small"
      value={status}
      disabled={disabled}
      onChange={(event) => void changes.setStatus(event.target.value)}
      slotProps={{ input: { 'aria-label': t('Participant status') } }}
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

function NoteChip({ changes, disabled }: { changes: ParticipantChanges; disabled: boolean }) {
  const { t } = useTranslation();
  const note = changes.applied.status_reason ?? '';
  const [draft, setDraft] = useDraft(note);
  return (
    <ChipEditor
      icon={NoteIcon}
      label={note || t('Add note')}
      color={note ? 'primary' : 'default'}
      title={t('Participant note')}
      width={300}
      disabled={disabled || changes.isSavingNote}
      onClear={() => setDraft('')}
      onSave={() => changes.saveNote(draft)}
      onDismiss={() => setDraft(note)}
    >
      <TextField
        autoFocus
        multiline
        minRows={2}
        maxRows={5}
        value={draft}
        onChange={(event) => setDraft(event.target.value)}
        slotProps={{ htmlInput: { maxLength: 120, 'aria-label': t('Participant note') } }}
      />
    </ChipEditor>
  );
}

function PenaltyChip({ changes }: { changes: ParticipantChanges }) {
  const { t } = useTranslation();
  const seconds = changes.applied.penalty_or_reward_time_seconds || 0;
  const reason = changes.applied.penalty_or_reward_reason ?? '';
  const [secondsDraft, setSecondsDraft] = useDraft(seconds ? String(seconds) : '');
  const [reasonDraft, setReasonDraft] = useDraft(reason);

  async function save(): Promise<boolean> {
    const typed = penaltySecondsOf(secondsDraft);
    return typed !== null && changes.savePenalty(typed, reasonDraft);
  }

  return (
    <ChipEditor
      icon={PenaltyIcon}
      label={penaltyLabel(seconds, reason) || t('Penalty / bonus')}
      color={seconds === 0 ? 'default' : 'warning'}
      title={t('Penalty / bonus')}
      width={320}
      disabled={changes.isSavingPenalty}
      onClear={() => {
        setSecondsDraft('');
        setReasonDraft('');
      }}
      onSave={save}
    >
      <TextField
        autoFocus
        size="small"
        label={t('Seconds')}
        helperText={t('Positive for penalty, negative for bonus')}
        value={secondsDraft}
        onChange={(event) => /^-?\d*$/.test(event.target.value) && setSecondsDraft(event.target.value)}
      />
      <TextField
        size="small"
        label={t('Reason')}
        value={reasonDraft}
        onChange={(event) => setReasonDraft(event.target.value)}
        slotProps={{ htmlInput: { maxLength: 120 } }}
      />
    </ChipEditor>
  );
}
