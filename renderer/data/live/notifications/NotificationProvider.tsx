/*
 * Holds the connection to the cloud's notifications for the open event and provides its status and
 * reports to the screens through a context. Messages from the socket go to `handleCloudMessage`,
 * which calls back with passings or reports. Passings are batched before they reach the stores,
 * while reports become state tied to the event they were set for. A change of the event, the token
 * or the cloud's reachability replaces or closes the connection.
 */
import { useApolloClient } from '@apollo/client/react';
import {
  createContext,
  useCallback,
  useContext,
  useEffect,
  useEffectEvent,
  useMemo,
  useState,
  type ReactNode,
} from 'react';
import type { Passing } from '../../../domain/generated/records';
import { withLaunch } from '../../../../settings/launch';
import { settings } from '../../../settings';
import { useCloudOnline } from '../../cloudOnline';
import { isDesktopApp } from '../../runMode';
import { PASSINGS_BATCH, useBatchQueue } from '../batchQueue';
import { distributePassings } from '../livePassings';
import { handleCloudMessage } from './cloudMessages';
import { keepSocketOpen, type CloudMessage, type SocketStatus } from './notificationSocket';
import type { ParticipantImportSummary } from './participantImportResult';

interface Notifications {
  /** From the cloud, or from the screen that requested the assignment. */
  ageGroupNotificationPayload: CloudMessage | null;
  setAgeGroupNotificationPayload: (report: CloudMessage | null) => void;
  /** Increases each time the age group report should open. */
  ageGroupReportOpenRequest: number;
  openAgeGroupReport: () => void;
  importParticipantsNotificationPayload: ParticipantImportSummary | null;
  setImportParticipantsNotificationPayload: (summary: ParticipantImportSummary | null) => void;
  wsConnectionStatus: SocketStatus;
}

const NotificationContext = createContext<Notifications | null>(null);

export function useNotification(): Notifications {
  const notifications = useContext(NotificationContext);
  if (!notifications) throw new Error('useNotification must be used within a NotificationProvider');
  return notifications;
}

interface NotificationProviderProps {
  company_api_token: string;
  event_token: string;
  /** Called before the stores are updated. Web build only. */
  onPassings?: (passings: readonly Passing[]) => void;
  children: ReactNode;
}

export function NotificationProvider(props: NotificationProviderProps) {
  const { company_api_token, event_token, onPassings, children } = props;
  const client = useApolloClient();
  const online = useCloudOnline();
  // Both fields stay null until the socket first reports its status.
  const [status, setStatus] = useState<SocketStatus>({ error: null, connected: null });
  const [ageGroupReport, setAgeGroupReport] = useReportOfEvent<CloudMessage>(event_token);
  const [reportRequests, setReportRequests] = useState(0);
  const [importSummary, setImportSummary] = useReportOfEvent<ParticipantImportSummary>(event_token);

  // Receives passings in the web build only. On the desktop they are forwarded to the local
  // backend instead.
  const { enqueue } = useBatchQueue<Passing>({
    ...PASSINGS_BATCH,
    onFlush: (passings) => {
      onPassings?.(passings);
      distributePassings(event_token, passings, 'cloud');
    },
  });

  // An effect event sees the current event and callbacks without being a dependency of the effect
  // below, so the socket is not reopened when they change. A message that fails is logged and does
  // not stop the next one.
  const onMessage = useEffectEvent((message: CloudMessage) => {
    handleCloudMessage(message, {
      client,
      event_token,
      onPassing: enqueue,
      onAgeGroupsApplied: setAgeGroupReport,
      onParticipantsImported: setImportSummary,
    }).catch((error: unknown) => console.error('A message of the cloud was not taken:', String(error)));
  });

  useEffect(() => {
    // Without a token, an event or the cloud there is nothing to connect to. An earlier connection
    // has been closed by then, because React runs the returned cleanup before the effect runs
    // again.
    if (!company_api_token || !event_token || !online) return;
    // `URLSearchParams` escapes the values, so special characters in a token cannot break the
    // address.
    const query = new URLSearchParams({ event_token, user_api_token: company_api_token });
    const address = `${settings.notificationsUrl}${isDesktopApp ? '/dev' : '/dev/'}?${query}`;
    return keepSocketOpen(withLaunch(address, settings.usesStandIn ? settings.launch : ''), {
      onStatus: setStatus,
      onMessage: (message) => onMessage(message),
    });
  }, [company_api_token, event_token, online]);

  // Keeps the same object while no field changes, so that other renders of the provider do not
  // render each consumer again.
  const notifications = useMemo(
    () => ({
      ageGroupNotificationPayload: ageGroupReport,
      setAgeGroupNotificationPayload: setAgeGroupReport,
      ageGroupReportOpenRequest: reportRequests,
      // A count instead of a flag, so that a second request is also seen as a change. Going from 1
      // to 2 opens the report again without anyone resetting it.
      openAgeGroupReport: () => setReportRequests((count) => count + 1),
      importParticipantsNotificationPayload: importSummary,
      setImportParticipantsNotificationPayload: setImportSummary,
      wsConnectionStatus: status,
    }),
    [ageGroupReport, setAgeGroupReport, reportRequests, importSummary, setImportSummary, status],
  );
  return <NotificationContext value={notifications}>{children}</NotificationContext>;
}

/** Ignores reports that arrive after the event was closed. */
function useReportOfEvent<Report>(event_token: string) {
  const [stored, setStored] = useState<{ event_token: string; report: Report | null }>({
    event_token,
    report: null,
  });
  // Setting the state during the render makes React repeat it before the children render, so they
  // do not see the report of the previous event. The tokens are equal in the repeated render,
  // which ends the loop.
  if (stored.event_token !== event_token) setStored({ event_token, report: null });
  // The setter is bound to the event it was created for. If a screen of event E calls it while F
  // is open, the report is stored under E and the check above discards it.
  const setReport = useCallback((report: Report | null) => setStored({ event_token, report }), [event_token]);
  return [stored.report, setReport] as const;
}
