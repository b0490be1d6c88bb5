/*
 * Connects the page's channels to the services that do the work, and decides per channel which
 * senders are served. One wrapper gives foreign senders a fixed refusal value; the other throws,
 * and also shuts out frames inside the page. Notices from foreign senders are dropped. The
 * connector channels hand the sender on to the connector gate instead. The handlers are thin:
 * apart from the spy logs created here, they work on the services passed in at registration.
 */
import {
  CONNECTIONS_PATHS,
  type ConnectorOperation,
} from '../../renderer/domain/contracts/connectorProtocol';
import {
  handleCommitAccountProfile,
  handlePrepareAccountProfile,
  type AccountProfileServices,
} from '../accounts/accountProfileSwitch';
import type { BridgeNotices, BridgeRequests } from '../bridge/channels';
import type { ConnectorGate } from '../connector/ConnectorGate';
import type { DiagnosticReports } from '../diagnostics/DiagnosticReports';
import type { Diagnostics } from '../diagnostics/Diagnostics';
import type { PageIntake } from '../diagnostics/pageIntake';
import { DeviceSpyLogs } from '../files/deviceSpyLogs';
import { selectExportPath, selectImportPath } from '../files/eventArchive';
import { openAndPrintPdf, saveAndOpenPdf } from '../files/pdfFiles';
import type { MainProcessState } from '../MainProcessState';
import { screensServerInfo } from '../screens/screensServer';
import type { DesktopShell, MessageSender } from '../shell/DesktopShell';
import type { Updates } from '../updates/createUpdates';
import type { PageWatchdog } from '../watchdog/PageWatchdog';
import type { CloseGuard } from '../window/closeGuard';
import { consumeCallbackUrl, openExternalUrl } from './externalUrls';
import { isMainFrameSender, isMainWindowSender } from './senders';

export interface BridgeServices {
  shell: DesktopShell;
  state: MainProcessState;
  diagnostics: Diagnostics;
  reports: DiagnosticReports;
  intake: PageIntake;
  watchdog: PageWatchdog;
  closeGuard: CloseGuard;
  accounts: AccountProfileServices;
  updates: Updates;
  connector: ConnectorGate;
  /**
   * Reported to the page only while no screens server runs; a running server reports the port it
   * really got.
   */
  screensPort: number;
}

const NO_UPDATES = 'App updates are only available from the main window';

/**
 * Ties refusals and handlers to the result type that the channel declares, so a wrong refusal
 * value does not compile.
 */
type Answer<Channel extends keyof BridgeRequests> = ReturnType<BridgeRequests[Channel]>;

/** Each channel defines who may use it, and what other senders get. */
export function registerBridge(services: BridgeServices): void {
  const { shell, state, diagnostics, reports, intake, watchdog, closeGuard, accounts, updates, connector } =
    services;
  // Created once per registration, so create, append and reveal all work on the same object.
  const spyLogs = new DeviceSpyLogs(shell);

  /** Any sender other than the main window's page gets `refusal`. */
  function answer<Channel extends keyof BridgeRequests>(
    channel: Channel,
    refusal: Answer<Channel>,
    handle: (...payload: Parameters<BridgeRequests[Channel]>) => Answer<Channel> | Promise<Answer<Channel>>,
  ): void {
    // The payload type is asserted, not checked at run time. That is why some handlers below
    // convert their arguments with String() before they pass them on.
    shell.messages.onRequest(channel, (sender: MessageSender, ...payload: never[]) =>
      isMainWindowSender(state, sender)
        ? handle(...(payload as Parameters<BridgeRequests[Channel]>))
        : refusal,
    );
  }

  /** Requests from a frame inside the page fail. */
  function answerTopFrame<Channel extends keyof BridgeRequests>(
    channel: Channel,
    failure: string,
    handle: (...payload: Parameters<BridgeRequests[Channel]>) => Answer<Channel> | Promise<Answer<Channel>>,
  ): void {
    shell.messages.onRequest(channel, (sender: MessageSender, ...payload: never[]) => {
      // A thrown error cannot be mistaken for a real answer, as a null or false from the other
      // wrapper could be.
      if (!isMainFrameSender(state, sender)) throw new Error(failure);
      return handle(...(payload as Parameters<BridgeRequests[Channel]>));
    });
  }

  function listen<Channel extends keyof BridgeNotices>(
    channel: Channel,
    handle: BridgeNotices[Channel],
  ): void {
    shell.messages.onNotice(channel, (sender: MessageSender, ...payload: never[]) => {
      // A notice has no reply, so a foreign sender gets no sign that it was ignored.
      if (isMainWindowSender(state, sender)) (handle as (...payload: never[]) => void)(...payload);
    });
  }

  answer('get-app-version', null, () => state.appVersion);
  answer('consume-oauth-callback-url', null, () => consumeCallbackUrl(state));
  answer('get-screens-server-info', null, () => screensServerInfo(state.screensServer, services.screensPort));
  answer('save-and-open-pdf', null, (pdf) => saveAndOpenPdf(shell, pdf));
  answer('open-and-print-pdf', null, (pdf) => openAndPrintPdf(shell, pdf));
  answer('select-export-path', null, ({ defaultPath }) =>
    selectExportPath(shell, state.mainWindow, defaultPath),
  );
  answer('select-import-path', null, () => selectImportPath(shell, state.mainWindow));
  answer('create-device-spy-log', null, (device) => spyLogs.create(device));
  answer('append-device-spy-log', null, (entry) => spyLogs.append(entry));
  answer('reveal-device-spy-log', false, (file) => spyLogs.reveal(file));
  // Registered without the wrapper, because the link check needs the sender and answer() does not
  // pass it on. A foreign sender gets false.
  shell.messages.onRequest(
    'open-external-url',
    (sender, url: string, kind: string | undefined) =>
      isMainWindowSender(state, sender) &&
      openExternalUrl(shell, url, kind, (link) => connector.validateConnectorLink(sender, link)),
  );
  // Each key of CONNECTIONS_PATHS gets its own channel, so a key 'list' would become 'mcp-list'.
  // No sender check runs before handleRequest, which receives the sender for that reason.
  for (const operation of Object.keys(CONNECTIONS_PATHS) as ConnectorOperation[]) {
    shell.messages.onRequest(`mcp-${operation}`, (sender, request) =>
      connector.handleRequest(operation, sender, request),
    );
  }

  answerTopFrame('get-app-update-state', NO_UPDATES, () => updates.getState());
  answerTopFrame('check-app-updates', NO_UPDATES, () => updates.check());
  // Download and release notes share openRelease; only the boolean tells them apart.
  answerTopFrame('download-app-update', NO_UPDATES, () => updates.openRelease(true));
  answerTopFrame('open-app-release-notes', NO_UPDATES, () => updates.openRelease(false));
  answerTopFrame('configure-update-simulator', NO_UPDATES, (settings) => {
    // Not every update service has a configure method. Without it the request fails, so the page
    // does not believe that its settings took effect.
    if (!('configure' in updates)) throw new Error('Update simulator is not enabled in this build');
    return updates.configure(settings);
  });

  answerTopFrame('prepare-account-profile', 'ACCOUNT_PROFILE_UNAVAILABLE', (idToken) =>
    handlePrepareAccountProfile(accounts, idToken),
  );
  answerTopFrame('commit-account-profile', 'ACCOUNT_PROFILE_UNAVAILABLE', (transitionId) =>
    handleCommitAccountProfile(accounts, transitionId),
  );
  answerTopFrame('encrypt-text', 'This frame may not encrypt.', (text) => shell.encryptText(String(text)));
  answerTopFrame('decrypt-text', 'This frame may not decrypt.', (sealed) =>
    shell.decryptText(String(sealed)),
  );

  // Waits until nativeCallbackAvailable is settled, so the page gets a final value.
  answer('get-oauth-capabilities', null, async () => ({
    nativeCallbackAvailable: await state.nativeCallbackAvailable,
    development: !shell.facts.packaged,
    platform: shell.facts.platform,
  }));

  answer('report-diagnostic-event', null, (event) => intake.reportDiagnosticEvent(event));
  listen('update-diagnostic-context', (context) => intake.updateDiagnosticContext(context));
  listen('renderer-diagnostic-pong', (sequence) => watchdog.handleLivenessPong(sequence));
  // A missing or empty incident ID is passed on as null, and any other value as text.
  answer('save-diagnostic-report', null, (incidentId) =>
    reports.saveDiagnosticReportAs(state.mainWindow, String(incidentId ?? '') || null),
  );
  answer('reveal-diagnostics', false, async () => {
    const { directory } = diagnostics;
    // True needs both a known directory and an empty result from openPath, which means that no
    // error occurred.
    return directory !== '' && (await shell.openPath(directory)) === '';
  });
  answer('reload-interface', false, () => {
    watchdog.reloadPage();
    return true;
  });
  answer('get-diagnostics-info', null, () => diagnostics.currentDiagnosticsInfo());
  answer('run-diagnostic-test', false, () => {
    // The main window gets this error, while other senders still get false from the wrapper.
    throw new Error('TVK diagnostic test mode is not enabled.');
  });

  listen('app-close-request-received', () => closeGuard.acknowledge());
  // A call without an argument counts as a confirmation; only an explicit value can say otherwise.
  answer('confirm-app-close', false, (confirm = true) => closeGuard.confirm(confirm));
  answer('mark-app-close-guard-ready', false, () => closeGuard.markReady());
}
