import { useApolloClient } from '@apollo/client/react';
import CloseIcon from '@mui/icons-material/Close';
import Button from '@mui/material/Button';
import IconButton from '@mui/material/IconButton';
import Typography from '@mui/material/Typography';
import { closeSnackbar, enqueueSnackbar } from 'notistack';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { GetParticipantsRegistrationSummaryDocument } from '../../data/generated/graphql';
import { useNotification } from '../../data/live/notifications/NotificationProvider';
import type { ParticipantImportSummary } from '../../data/live/notifications/participantImportResult';
import { PlainDialog } from '../../ui/dialogs/PlainDialog';

const LINES = [
  ['Imported new', 'imported_new'],
  ['Updated', 'updated'],
  ['Not imported', 'not_imported'],
  ['Duplicated', 'duplicated'],
] as const;

/** Tells of each finished import once, whether the wizard or the cloud reported it. */
export function ParticipantImportNotice({ event_token }: { event_token: string }) {
  const { t } = useTranslation();
  const client = useApolloClient();
  const {
    importParticipantsNotificationPayload: payload,
    setImportParticipantsNotificationPayload: setPayload,
  } = useNotification();
  const [shown, setShown] = useState<ParticipantImportSummary | null>(null);
  const [toasts] = useState(() => new Set<string | number>());

  useEffect(() => {
    if (!payload) return;
    setPayload(null);
    client
      .query({
        query: GetParticipantsRegistrationSummaryDocument,
        variables: { event_token },
        fetchPolicy: 'network-only',
      })
      .catch(() => {});
    const seeMore = () => {
      closeSnackbar(toast);
      setShown(payload);
    };
    const toast = enqueueSnackbar(t('Participants import finished'), {
      variant: 'success',
      persist: true,
      // The notice of an earlier import may still stand, and leads to other figures.
      preventDuplicate: false,
      action: (key) => (
        <>
          <Button variant="text" color="inherit" size="small" onClick={seeMore}>
            {t('See more')}
          </Button>
          <IconButton color="inherit" size="small" aria-label={t('Close')} onClick={() => closeSnackbar(key)}>
            <CloseIcon fontSize="small" />
          </IconButton>
        </>
      ),
    });
    toasts.add(toast);
  }, [payload, setPayload, client, event_token, t, toasts]);

  // Outside its event a notice would lead nowhere.
  useEffect(() => () => toasts.forEach((toast) => closeSnackbar(toast)), [toasts, event_token]);

  if (!shown) return null;
  return (
    <PlainDialog title={t('Participant import result')} width={450} onClose={() => setShown(null)}>
      {LINES.map(([label, list]) => (
        <Typography key={list}>
          <b>{t(label)}:</b> {shown[list].length}
        </Typography>
      ))}
    </PlainDialog>
  );
}
