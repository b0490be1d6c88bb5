import type {
  AccountProfilePreparation,
  AppUpdateState,
  ConnectorRequest,
  ConnectorResult,
  DiagnosticEvent,
  DiagnosticsInfo,
  OAuthCapabilities,
  ScreensServerInfo,
  UpdateSimulatorSettings,
} from './records';

/** Requests from a sender that is not allowed return null, false or an error. */
export interface BridgeRequests {
  'mcp-bootstrap': (request: ConnectorRequest) => ConnectorResult;
  'mcp-status': (request: ConnectorRequest) => ConnectorResult;
  'mcp-options': (request: ConnectorRequest) => ConnectorResult;
  'mcp-revoke': (request: ConnectorRequest) => ConnectorResult;
  'get-app-version': () => string | null;
  'get-oauth-capabilities': () => OAuthCapabilities | null;
  'open-external-url': (url: string, kind?: string) => boolean;
  'consume-oauth-callback-url': () => string | null;
  'prepare-account-profile': (idToken: string) => AccountProfilePreparation;
  'commit-account-profile': (transitionId: string) => boolean;
  'encrypt-text': (text: string) => string | null;
  'decrypt-text': (sealed: string) => string | null;
  'get-app-update-state': () => AppUpdateState;
  'check-app-updates': () => AppUpdateState;
  'download-app-update': () => boolean;
  'open-app-release-notes': () => boolean;
  'configure-update-simulator': (settings: UpdateSimulatorSettings) => AppUpdateState;
  'save-and-open-pdf': (pdf: PdfFile) => string | null;
  'open-and-print-pdf': (pdf: PdfFile) => string | null;
  'select-export-path': (proposal: { defaultPath?: string }) => string | null;
  'select-import-path': () => string | null;
  'get-screens-server-info': () => ScreensServerInfo | null;
  'create-device-spy-log': (device: { deviceName?: string; deviceToken?: string }) => string | null;
  'append-device-spy-log': (entry: { filePath: string; content: string }) => string | null;
  'reveal-device-spy-log': (file: { filePath: string }) => boolean;
  'report-diagnostic-event': (event: DiagnosticEvent) => string | null;
  'save-diagnostic-report': (incidentId?: string | null) => string | null;
  'reveal-diagnostics': () => boolean;
  'reload-interface': () => boolean;
  'get-diagnostics-info': () => DiagnosticsInfo | null;
  'run-diagnostic-test': (test?: unknown) => boolean;
  'confirm-app-close': (confirm: boolean) => boolean;
  'mark-app-close-guard-ready': () => boolean;
}

export interface BridgeNotices {
  'update-diagnostic-context': (context: Record<string, unknown>) => void;
  'app-close-request-received': () => void;
  'renderer-diagnostic-pong': (sequence: number) => void;
}

export interface BridgeEvents {
  'oauth-callback-url': (url: string) => void;
  'app-update-state': (state: AppUpdateState) => void;
  'app-close-requested': () => void;
  'link-not-opened': (url: string) => void;
  'renderer-diagnostic-ping': (sequence: number) => void;
  'diagnostic-test-hang': (milliseconds?: number) => void;
}

export interface PdfFile {
  data: Uint8Array;
  fileName: string;
}
