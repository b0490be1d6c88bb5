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

type RemoveListener = () => void;

/**
 * Everything that the page can request from the desktop. A failed request rejects with the main process's error
 * message. A sender that is not allowed to make a request gets null, false or an error.
 */
export interface DesktopBridge {
  /** Whether the local backend also gets the ID token, in a separate header. */
  readonly qaIdentityUploadEnabled: boolean;

  getAppVersion(): Promise<string | null>;
  /** Opens an http or https address in the system's browser. */
  openExternalUrl(url: string, kind?: 'mcp-link'): Promise<boolean>;

  getOAuthCapabilities(): Promise<OAuthCapabilities | null>;
  /** Returns the sign-in callback URL that the page has not fetched yet, and clears it. */
  consumeOAuthCallbackUrl(): Promise<string | null>;
  onOAuthCallback(callback: (url: string) => void): RemoveListener;

  prepareAccountProfile(idToken: string): Promise<AccountProfilePreparation>;
  /** Returns true, then restarts the application with the other profile. */
  commitAccountProfile(transitionId: string): Promise<boolean>;

  /** Encrypts a text with the system's key store. Returns null where there is none. */
  encryptText(text: string): Promise<string | null>;
  decryptText(sealed: string): Promise<string | null>;

  getAppUpdateState(): Promise<AppUpdateState>;
  checkAppUpdates(): Promise<AppUpdateState>;
  /** Opens the installer's URL in the browser. Returns false when there is no newer release. */
  downloadAppUpdate(): Promise<boolean>;
  openAppReleaseNotes(): Promise<boolean>;
  configureUpdateSimulator(settings: UpdateSimulatorSettings): Promise<AppUpdateState>;
  onAppUpdateState(callback: (state: AppUpdateState) => void): RemoveListener;

  /** Writes the file to the temporary folder, opens it and returns its path. */
  saveAndOpenPdf(data: Uint8Array | ArrayBuffer, fileName: string): Promise<string | null>;
  openPdfAndPrint(data: Uint8Array | ArrayBuffer, fileName: string): Promise<string | null>;
  /** Returns the path that the operator chose for an event archive, or null. */
  selectExportPath(defaultPath?: string): Promise<string | null>;
  selectImportPath(): Promise<string | null>;

  /** The callback is called when the system has no browser for a link that the operator clicked. */
  onLinkNotOpened(callback: (url: string) => void): RemoveListener;

  getScreensServerInfo(): Promise<ScreensServerInfo | null>;

  createDeviceSpyLog(device: { deviceName?: string; deviceToken?: string }): Promise<string | null>;
  appendDeviceSpyLog(entry: { filePath: string; content: string }): Promise<string | null>;
  revealDeviceSpyLog(file: { filePath: string }): Promise<boolean>;

  /** Returns the incident's id, or null when too many were reported. */
  reportDiagnosticEvent(event: DiagnosticEvent): Promise<string | null>;
  updateDiagnosticContext(context: Record<string, unknown>): void;
  saveDiagnosticReport(incidentId?: string | null): Promise<string | null>;
  revealDiagnostics(): Promise<boolean>;
  getDiagnosticsInfo(): Promise<DiagnosticsInfo | null>;
  runDiagnosticTest(test?: unknown): Promise<boolean>;
  reloadInterface(): Promise<boolean>;

  /** From now on, an attempt to close the window asks the page first. Reloading the page resets this. */
  markAppCloseGuardReady(): Promise<boolean>;
  onAppCloseRequested(callback: () => void): RemoveListener;
  /** The page is asking the operator, so the main process need not show its own dialog. */
  acknowledgeAppCloseRequested(): void;
  confirmAppClose(confirm?: boolean): Promise<boolean>;

  mcpBootstrap(request: ConnectorRequest): Promise<ConnectorResult>;
  mcpStatus(request: ConnectorRequest): Promise<ConnectorResult>;
  mcpOptions(request: ConnectorRequest): Promise<ConnectorResult>;
  mcpRevoke(request: ConnectorRequest): Promise<ConnectorResult>;
}
