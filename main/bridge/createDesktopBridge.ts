import type { BridgeEvents, BridgeNotices, BridgeRequests } from './channels';
import type { DesktopBridge } from './DesktopBridge';

export interface BridgeHost {
  request<Channel extends keyof BridgeRequests>(
    channel: Channel,
    ...payload: Parameters<BridgeRequests[Channel]>
  ): Promise<ReturnType<BridgeRequests[Channel]>>;
  notify<Channel extends keyof BridgeNotices>(
    channel: Channel,
    ...payload: Parameters<BridgeNotices[Channel]>
  ): void;
  /** The returned function removes exactly this listener. */
  listen<Channel extends keyof BridgeEvents>(channel: Channel, listener: BridgeEvents[Channel]): () => void;
  /** Filled in shortly after the page starts. */
  environment: Record<string, string | undefined>;
}

const MIN_HANG_MS = 1_000;
const MAX_HANG_MS = 15_000;
const DEFAULT_HANG_MS = 12_000;

function keepBusy(milliseconds: number | undefined): void {
  const wanted = Number(milliseconds) || DEFAULT_HANG_MS;
  const end = performance.now() + Math.min(MAX_HANG_MS, Math.max(MIN_HANG_MS, wanted));
  while (performance.now() < end);
}

/** Runs in the page's process, before the page's own code. */
export function createDesktopBridge({ request, notify, listen, environment }: BridgeHost): DesktopBridge {
  // This does not involve the page's own code, so a pong only shows that the page's process is not blocked.
  listen('renderer-diagnostic-ping', (sequence) => notify('renderer-diagnostic-pong', sequence));
  listen('diagnostic-test-hang', keepBusy);

  return Object.freeze<DesktopBridge>({
    get qaIdentityUploadEnabled() {
      return environment.TVK_QA_IDENTITY_UPLOAD === 'true';
    },

    getAppVersion: () => request('get-app-version'),
    openExternalUrl: (url, kind) => request('open-external-url', url, kind),

    getOAuthCapabilities: () => request('get-oauth-capabilities'),
    consumeOAuthCallbackUrl: () => request('consume-oauth-callback-url'),
    onOAuthCallback: (callback) => listen('oauth-callback-url', (url) => callback(url)),

    prepareAccountProfile: (idToken) => request('prepare-account-profile', idToken),
    commitAccountProfile: (transitionId) => request('commit-account-profile', transitionId),

    encryptText: (text) => request('encrypt-text', text),
    decryptText: (sealed) => request('decrypt-text', sealed),

    getAppUpdateState: () => request('get-app-update-state'),
    checkAppUpdates: () => request('check-app-updates'),
    downloadAppUpdate: () => request('download-app-update'),
    openAppReleaseNotes: () => request('open-app-release-notes'),
    configureUpdateSimulator: (settings) => request('configure-update-simulator', settings),
    onAppUpdateState: (callback) => listen('app-update-state', (state) => callback(state)),

    saveAndOpenPdf: (data, fileName) =>
      request('save-and-open-pdf', { data: new Uint8Array(data), fileName }),
    openPdfAndPrint: (data, fileName) =>
      request('open-and-print-pdf', { data: new Uint8Array(data), fileName }),
    selectExportPath: (defaultPath) => request('select-export-path', { defaultPath }),
    selectImportPath: () => request('select-import-path'),

    onLinkNotOpened: (callback) => listen('link-not-opened', (url) => callback(url)),

    getScreensServerInfo: () => request('get-screens-server-info'),

    createDeviceSpyLog: (device) => request('create-device-spy-log', device),
    appendDeviceSpyLog: (entry) => request('append-device-spy-log', entry),
    revealDeviceSpyLog: (file) => request('reveal-device-spy-log', file),

    reportDiagnosticEvent: (event) => request('report-diagnostic-event', event),
    updateDiagnosticContext: (context) => notify('update-diagnostic-context', context),
    saveDiagnosticReport: (incidentId) => request('save-diagnostic-report', incidentId),
    revealDiagnostics: () => request('reveal-diagnostics'),
    getDiagnosticsInfo: () => request('get-diagnostics-info'),
    runDiagnosticTest: (test) => request('run-diagnostic-test', test),
    reloadInterface: () => request('reload-interface'),

    markAppCloseGuardReady: () => request('mark-app-close-guard-ready'),
    onAppCloseRequested: (callback) => listen('app-close-requested', () => callback()),
    acknowledgeAppCloseRequested: () => notify('app-close-request-received'),
    confirmAppClose: (confirm = true) => request('confirm-app-close', confirm),

    mcpBootstrap: (payload) => request('mcp-bootstrap', payload),
    mcpStatus: (payload) => request('mcp-status', payload),
    mcpOptions: (payload) => request('mcp-options', payload),
    mcpRevoke: (payload) => request('mcp-revoke', payload),
  });
}
