import { Box, Stack, TextField } from '@mui/material';
import { useTranslation } from 'react-i18next';
import { isOutOfRaceStatus } from '../../domain/results/resultRows';
import { RestoreStatusButton, statusChoices } from '../participant-record/ParticipantStatusChoices';
import { penaltyLabel, penaltySecondsOf } from '../participant-record/penalty';
import { DraftConflictNotice } from '../participant-record/DraftConflictNotice';
import { useDraft } from '../participant-record/useDraft';
import type { ParticipantChanges } from '../participant-record/useParticipantChanges';
import { InlineEditor } from './InlineEditor';

interface StatusColumnProps {
  changes: ParticipantChanges;
}

export function ParticipantStatusColumn({ changes }: StatusColumnProps) {
  const { t } = useTranslation();
  const status = changes.applied.status ?? '';
  const isBusy = changes.changingStatus || changes.restoringStatus;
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
          onChange={(event) => void changes.updateStatus(event.target.value)}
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
  const status = changes.applied.status ?? '';
  const note = changes.applied.status_reason?.trim() ?? '';
  const draft = useDraft(note);
  const isOut = isOutOfRaceStatus(status);
  const placeholder = t(isOut ? 'Add status reason' : 'Add participant note');
  return (
    <InlineEditor
      label={t('Participant note')}
      text={note}
      placeholder={placeholder}
      disabled={changes.changingStatus || changes.restoringStatus || changes.isSavingNote || !status}
      onOpen={draft.drop}
      onCommit={() => draft.text.trim() !== note && void changes.saveNote(draft.text.trim())}
      onClear={() => void changes.saveNote('')}
    >
      <TextField
        autoFocus
        fullWidth
        size="small"
        placeholder={placeholder}
        value={draft.text}
        onChange={(event) => draft.type(event.target.value)}
        slotProps={{ htmlInput: { maxLength: 120, 'aria-label': t('Participant note') } }}
      />
      <DraftConflictNotice drafts={[draft]} stored={note} />
    </InlineEditor>
  );
}

function PenaltyLine({ changes }: StatusColumnProps) {
  const { t } = useTranslation();
  const seconds = changes.applied.penalty_or_reward_time_seconds || 0;
  const reason = changes.applied.penalty_or_reward_reason?.trim() ?? '';
  const secondsDraft = useDraft(seconds ? String(seconds) : '');
  const reasonDraft = useDraft(reason);

  function commitPenaltyInput(): void {
    const typedSeconds = penaltySecondsOf(secondsDraft.text);
    const typedReason = reasonDraft.text.trim();
    if (typedSeconds === null || (typedSeconds === seconds && typedReason === reason)) return;
    void changes.savePenaltyOrBonus(typedSeconds, typedReason);
  }

  return (
    <InlineEditor
      label={t('Penalty & Bonus')}
      text={penaltyLabel(seconds, reason)}
      placeholder={t('Penalty & Bonus')}
      disabled={changes.savingAdjustment || changes.changingStatus || changes.restoringStatus}
      onOpen={() => {
        secondsDraft.drop();
        reasonDraft.drop();
      }}
      onCommit={commitPenaltyInput}
      onClear={() => void changes.savePenaltyOrBonus(0, '')}
    >
      <TextField
        autoFocus
        size="small"
        placeholder="0"
        value={secondsDraft.text}
        onChange={({ target }) => /^-?\d*$/.test(target.value) && secondsDraft.type(target.value)}
        slotProps={{ htmlInput: { maxLength: 6, inputMode: 'numeric', 'aria-label': t('Seconds') } }}
        sx={{ width: 84, flexShrink: 0 }}
      />
      <TextField
        size="small"
        placeholder={t('Reason')}
        sx={{ flex: 1 }}
        value={reasonDraft.text}
        onChange={({ target }) => reasonDraft.type(target.value)}
        slotProps={{ htmlInput: { maxLength: 120, 'aria-label': t('Reason') } }}
      />
      <DraftConflictNotice drafts={[secondsDraft, reasonDraft]} stored={penaltyLabel(seconds, reason)} />
    </InlineEditor>
  );
}
