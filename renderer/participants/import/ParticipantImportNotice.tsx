import { useApolloClient } from '@apollo/client/react';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { closeSnackbar } from 'notistack';
import { Fragment, useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { GetParticipantsRegistrationSummaryDocument } from '../../data/generated/graphql';
import { useNotification } from '../../data/live/notifications/NotificationProvider';
import type {
  ImportedRow,
  ParticipantImportSummary,
} from '../../data/live/notifications/participantImportResult';
import { PlainDialog } from '../../ui/dialogs/PlainDialog';
import { CloseToast, showLastingNotice } from '../../ui/toasts/toasts';

const LABELS = {
  imported_new: 'Imported new',
  updated: 'Updated',
  not_imported: 'Not imported',
  duplicated: 'Duplicated',
};
const LISTS = Object.keys(LABELS) as (keyof typeof LABELS)[];
const MAX_NOTICES = 3;
/** The notice shows every bib of these lists, because the operator has to check them. */
const LEFT_OUT = ['not_imported', 'duplicated'] as const;

const REASONS: Record<string, string> = {
  TAKEN_CHIP: 'Their chip belongs to another participant',
  UNKNOWN_RACE: 'Their race is not in this event',
};

const recordOf = (row: ImportedRow) => (typeof row === 'string' ? { bib: row } : row);

function bibsByReason(rows: readonly ImportedRow[]): Map<string, string[]> {
  const bibs = new Map<string, string[]>();
  for (const { bib, chip, reason = '' } of rows.map(recordOf)) {
    if (!bib) continue;
    if (!bibs.has(reason)) bibs.set(reason, []);
    bibs.get(reason)!.push(reason === 'TAKEN_CHIP' && chip ? `${bib} (${chip})` : bib);
  }
  return bibs;
}

function LeftOut({ rows }: { rows: readonly ImportedRow[] }) {
  const { t } = useTranslation();
  return [...bibsByReason(rows)].map(([reason, bibs]) => (
    <Typography key={reason} variant="body2" sx={{ mb: 1, overflowWrap: 'anywhere' }}>
      {reason in REASONS && `${t(REASONS[reason]!)}: `}
      {bibs.join(', ')}
    </Typography>
  ));
}

/** Shows an import's result, which comes from the wizard or from the cloud. */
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
    const missing = LEFT_OUT.filter((list) => payload[list].length > 0).map(
      (list) => ` · ${t(LABELS[list])}: ${payload[list].length}`,
    );
    const toast = showLastingNotice(t('Participants import finished') + missing.join(''), {
      variant: missing.length > 0 ? 'warning' : 'success',
      action: (key) => (
        <>
          <Button variant="text" color="inherit" size="small" onClick={seeMore}>
            {t('See more')}
          </Button>
          <CloseToast toast={key} />
        </>
      ),
    });
    toasts.add(toast);
    for (const earlier of [...toasts].slice(0, -MAX_NOTICES)) closeSnackbar(earlier);
  }, [payload, setPayload, client, event_token, t, toasts]);

  useEffect(() => () => toasts.forEach((toast) => closeSnackbar(toast)), [toasts, event_token]);

  if (!shown) return null;
  return (
    <PlainDialog title={t('Participant import result')} width={450} onClose={() => setShown(null)}>
      {LISTS.map((list) => (
        <Fragment key={list}>
          <Typography>
            <b>{t(LABELS[list])}:</b> {shown[list].length}
          </Typography>
          {LEFT_OUT.some((other) => other === list) && <LeftOut rows={shown[list]} />}
        </Fragment>
      ))}
    </PlainDialog>
  );
}
