import CloseIcon from '@mui/icons-material/Close';
import Button from '@mui/material/Button';
import IconButton from '@mui/material/IconButton';
import i18next from 'i18next';
import { closeSnackbar, enqueueSnackbar, type SnackbarKey } from 'notistack';
import { Suspense, useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useNotification } from '../../data/live/notifications/NotificationProvider';
import type { AgeGroupReport, AgeGroupReportEntry } from '../../domain/rules/ageGroupReport';
import { lazyPart } from '../../ui/lazyPart';
import { reportCounts } from './ageGroupReportModel';

const AgeGroupReportDialog = lazyPart(() => import('./AgeGroupReportDialog'), 'AgeGroupReportDialog');

/** Tells that age groups were assigned, and shows who is left without one. Stands once in the workspace. */
export function AgeGroupAssignmentReport({
  onOpenParticipant,
}: {
  onOpenParticipant: (entry: AgeGroupReportEntry) => void;
}) {
  const {
    ageGroupNotificationPayload,
    ageGroupReportOpenRequest: request,
    openAgeGroupReport,
  } = useNotification();
  const report: AgeGroupReport | null = ageGroupNotificationPayload;
  const [closedRequest, setClosedRequest] = useState(request);
  const open = useEffectEvent(openAgeGroupReport);

  useEffect(() => {
    if (!report) return;
    const count = reportCounts(report).needAttention;
    const attention = count > 0 ? ` · ${i18next.t('{{count}} need attention', { count })}` : '';
    const notice = enqueueSnackbar(i18next.t('Age group assignation finished') + attention, {
      variant: count > 0 ? 'warning' : 'success',
      persist: true,
      // The notice before it may still be fading out with the same words.
      preventDuplicate: false,
      action: (key) => <ReportSnackbarActions notice={key} onOpen={() => open()} />,
    });
    return () => closeSnackbar(notice);
  }, [report]);

  if (!report || request === closedRequest) return null;
  return (
    <Suspense>
      <AgeGroupReportDialog
        key={request}
        report={report}
        onOpenParticipant={onOpenParticipant}
        onClose={() => setClosedRequest(request)}
      />
    </Suspense>
  );
}

function ReportSnackbarActions({ notice, onOpen }: { notice: SnackbarKey; onOpen: () => void }) {
  const { t } = useTranslation();
  const seeReport = () => {
    onOpen();
    closeSnackbar(notice);
  };
  return (
    <>
      <Button size="small" variant="text" color="inherit" onClick={seeReport}>
        {t('See report')}
      </Button>
      <IconButton size="small" color="inherit" aria-label={t('close')} onClick={() => closeSnackbar(notice)}>
        <CloseIcon fontSize="small" />
      </IconButton>
    </>
  );
}
