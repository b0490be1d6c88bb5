/*
 * Announces a finished age group assignment in a lasting snackbar and mounts the report dialog on
 * demand. Both inputs come from the notification provider: a new payload drives the snackbar, and
 * a changed open request drives the dialog. The snackbar button just calls openAgeGroupReport; the
 * dialog then appears because the request no longer equals the one last closed.
 */
import Button from '@mui/material/Button';
import i18next from 'i18next';
import { closeSnackbar, type SnackbarKey } from 'notistack';
import { Suspense, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useNotification } from '../../data/live/notifications/NotificationProvider';
import type { AgeGroupReport, AgeGroupReportEntry } from '../../domain/rules/ageGroupReport';
import { lazyComponent } from '../../ui/lazyComponent';
import { CloseToast, showLastingNotice } from '../../ui/toasts/toasts';
import { reportCounts } from './ageGroupReportModel';

const AgeGroupReportDialog = lazyComponent(() => import('./AgeGroupReportDialog'), 'AgeGroupReportDialog');

/** Shows a notice after age groups have been assigned. From there, the operator can open the report. */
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
  // Starting from the current request keeps an older request from opening the dialog on mount.
  const [closedRequest, setClosedRequest] = useState(request);
  // Kept out of the effect's dependencies, so a new function identity does not close and show the
  // notice again.
  const open = useEffectEvent(openAgeGroupReport);
  const notice = useRef<SnackbarKey>(null);

  // The notice would cover the report.
  useEffect(() => {
    // Still null on the first run, because this effect runs before the one that shows the notice.
    if (notice.current !== null) closeSnackbar(notice.current);
  }, [request]);

  useEffect(() => {
    if (!report) return;
    const count = reportCounts(report).needAttention;
    const attention = count > 0 ? ` · ${i18next.t('{{count}} need attention', { count })}` : '';
    const key = showLastingNotice(i18next.t('Age group assignation finished') + attention, {
      variant: count > 0 ? 'warning' : 'success',
      action: (own) => <ReportSnackbarActions notice={own} onOpen={() => open()} />,
    });
    notice.current = key;
    // Runs when the report is replaced or the component unmounts, so an outdated notice does not
    // stay beside a new one.
    return () => closeSnackbar(key);
  }, [report]);

  // The request is also the dialog's key, so a new request starts with fresh dialog state.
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
  return (
    <>
      <Button size="small" variant="text" color="inherit" onClick={onOpen}>
        {t('See report')}
      </Button>
      <CloseToast toast={notice} />
    </>
  );
}
