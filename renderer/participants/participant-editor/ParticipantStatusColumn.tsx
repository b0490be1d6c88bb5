import { Box, Stack, TextField } from '@mui/material';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { isOutOfRaceStatus } from '../../domain/results/resultRows';
import { RestoreStatusButton, statusChoices } from '../participant-record/ParticipantStatusChoices';
import { penaltyLabel, penaltySecondsOf } from '../participant-record/penalty';
import type { ParticipantChanges } from '../participant-record/useParticipantChanges';
import { EditedLine } from './EditedLine';

interface StatusColumnProps {
  changes: ParticipantChanges;
}

/** What is applied to the participant at once: status, note, penalty or bonus. */
export function ParticipantStatusColumn({ changes }: StatusColumnProps) {
  const { t } = useTranslation();
  const status = changes.applied.status ?? '';
  const isBusy = changes.isChangingStatus || changes.isRestoringStatus;
  return (
    <Stack spacing={1} sx={{ width: { xs: 1, md: 236 }, flexShrink: 0 }}>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 0.5 }}>
        <TextField
          select
          fullWidth
          size="small"
          label={t('Status')}
          value={status}
          disabled={isBusy}
          onChange={(event) => void changes.setStatus(event.target.value)}
        >
          {statusChoices(t, status)}
        </TextField>
        <RestoreStatusButton changes={changes} />
      </Box>
      <NoteLine changes={changes} />
      <PenaltyLine changes={changes} />
    </Stack>
  );
}

function NoteLine({ changes }: StatusColumnProps) {
  const { t } = useTranslation();
  const [typed, setTyped] = useState('');
  const status = changes.applied.status ?? '';
  const note = changes.applied.status_reason?.trim() ?? '';
  const isOut = isOutOfRaceStatus(status);
  const placeholder = t(isOut ? 'Add status reason' : 'Add participant note');
  return (
    <EditedLine
      label={t('Participant note')}
      text={note}
      placeholder={placeholder}
      disabled={changes.isChangingStatus || changes.isRestoringStatus || changes.isSavingNote || !status}
      onOpen={() => setTyped(note)}
      onCommit={() => typed.trim() !== note && void changes.saveNote(typed.trim())}
      onClear={() => void changes.saveNote('')}
    >
      <TextField
        autoFocus
        fullWidth
        size="small"
        placeholder={placeholder}
        value={typed}
        onChange={(event) => setTyped(event.target.value)}
        slotProps={{ htmlInput: { maxLength: 120, 'aria-label': t('Participant note') } }}
      />
    </EditedLine>
  );
}

function PenaltyLine({ changes }: StatusColumnProps) {
  const { t } = useTranslation();
  const [typed, setTyped] = useState({ seconds: '', reason: '' });
  const seconds = changes.applied.penalty_or_reward_time_seconds || 0;
  const reason = changes.applied.penalty_or_reward_reason?.trim() ?? '';

  function commit(): void {
    const typedSeconds = penaltySecondsOf(typed.seconds);
    const typedReason = typed.reason.trim();
    if (typedSeconds === null || (typedSeconds === seconds && typedReason === reason)) return;
    void changes.savePenalty(typedSeconds, typedReason);
  }

  return (
    <EditedLine
      label={t('Penalty & Bonus')}
      text={penaltyLabel(seconds, reason)}
      placeholder={t('Penalty & Bonus')}
      disabled={changes.isSavingPenalty || changes.isChangingStatus || changes.isRestoringStatus}
      onOpen={() => setTyped({ seconds: seconds ? String(seconds) : '', reason })}
      onCommit={commit}
      onClear={() => void changes.savePenalty(0, '')}
    >
      <TextField
        autoFocus
        size="small"
        placeholder="0"
        value={typed.seconds}
        onChange={({ target }) =>
          /^-?\d*$/.test(target.value) && setTyped((values) => ({ ...values, seconds: target.value }))
        }
        slotProps={{ htmlInput: { maxLength: 6, inputMode: 'numeric', 'aria-label': t('Seconds') } }}
        sx={{ width: 84, flexShrink: 0 }}
      />
      <TextField
        size="small"
        placeholder={t('Reason')}
        value={typed.reason}
        onChange={({ target }) => setTyped((values) => ({ ...values, reason: target.value }))}
        slotProps={{ htmlInput: { maxLength: 120, 'aria-label': t('Reason') } }}
      />
    </EditedLine>
  );
}
