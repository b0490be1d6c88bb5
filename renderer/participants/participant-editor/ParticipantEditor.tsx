import DeleteIcon from '@mui/icons-material/DeleteOutlineRounded';
import { Box, Button, Skeleton, Stack } from '@mui/material';
import { useTranslation } from 'react-i18next';
import {
  useNotificationsDockLeftInset,
  useNotificationsDockBottomInset,
} from '../../tabs/raceNotificationsDockState';
import { ParticipantLoadError } from '../participant-record/ParticipantLoadError';
import { ParticipantRecordDialogs } from '../participant-record/ParticipantRecordDialogs';
import { ParticipantSaveControls } from '../participant-record/ParticipantSaveControls';
import { ParticipantFormCards } from './ParticipantFormCards';
import { ParticipantIdentity } from './ParticipantIdentity';
import { ParticipantRaceCards } from './ParticipantRaceCards';
import { ParticipantStatusColumn } from './ParticipantStatusColumn';
import {
  useParticipantEditor,
  type ParticipantEditorData,
  type ParticipantEditorProps,
} from './useParticipantEditor';

export function ParticipantEditor(props: ParticipantEditorProps) {
  const editor = useParticipantEditor(props);
  const { record, form, changes, dialog, openDialog } = editor;
  if (!record) return <MissingParticipant editor={editor} />;

  return (
    <Stack spacing={2} sx={{ minHeight: 1 }}>
      <Box sx={{ display: 'flex', flexDirection: { xs: 'column', md: 'row' }, gap: 2 }}>
        <ParticipantIdentity
          event_token={props.event_token}
          participant={record}
          form={form.form}
          applied={changes.applied}
        />
        {record.race_token && <ParticipantStatusColumn changes={changes} />}
      </Box>
      <ParticipantRaceCards editor={editor} />
      <ParticipantFormCards editor={editor} />
      <BottomStrip editor={editor} />
      <ParticipantRecordDialogs
        event_token={props.event_token}
        participant={record}
        changes={changes}
        raceWarning={form.raceWarning}
        dialog={dialog}
        closeDialog={() => openDialog(null)}
      />
    </Stack>
  );
}

interface EditorPartProps {
  editor: ParticipantEditorData;
}

function MissingParticipant({ editor }: EditorPartProps) {
  const { t } = useTranslation();
  const { isLoading, error, refreshParticipantDetails } = editor;
  if (isLoading) {
    return (
      <Stack role="status" aria-label={t('Loading...')} spacing={2}>
        <Skeleton variant="rounded" height={108} width="40%" />
        <Skeleton variant="rounded" height={280} />
        <Skeleton variant="rounded" height={280} />
      </Stack>
    );
  }
  return <ParticipantLoadError error={error} onRetry={refreshParticipantDetails} />;
}

function BottomStrip({ editor }: EditorPartProps) {
  const { t } = useTranslation();
  const { form, openDialog } = editor;
  const roomForDock = useNotificationsDockBottomInset();
  const roomBesideDock = useNotificationsDockLeftInset();
  return (
    <Box
      sx={{
        position: 'sticky',
        // Compensates for the padding of the tab.
        bottom: -16,
        '&&': { mx: -2, mb: -2 },
        pl: `${16 + roomBesideDock}px`,
        pr: 2,
        zIndex: 2,
        display: 'flex',
        justifyContent: 'space-between',
        pt: 1,
        pb: `${8 + roomForDock}px`,
        borderTop: 1,
        borderColor: 'divider',
        bgcolor: 'custom.tabBackground',
      }}
    >
      <Button variant="text" color="error" startIcon={<DeleteIcon />} onClick={() => openDialog('delete')}>
        {t('Delete participant')}
      </Button>
      <ParticipantSaveControls
        dirty={form.isDirty}
        pending={form.isSaving}
        ready={form.isReady}
        onSave={() => void form.save()}
      />
    </Box>
  );
}
