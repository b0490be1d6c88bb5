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
 * Everything that the page can request from the desktop. Requests from a sender that is not allowed return null, false
 * or an error.
 */
export interface DesktopBridge {
  /** Whether the local backend also gets the ID token, in a separate header. */
  readonly qaIdentityUploadEnabled: boolean;

  getAppVersion(): Promise<string | null>;
  /** Only http and https. */
  openExternalUrl(url: string, kind?: 'mcp-link'): Promise<boolean>;

  getOAuthCapabilities(): Promise<OAuthCapabilities | null>;
  /** Returns the sign-in callback URL once, and then clears it. */
  consumeOAuthCallbackUrl(): Promise<string | null>;
  onOAuthCallback(callback: (url: string) => void): RemoveListener;

  prepareAccountProfile(idToken: string): Promise<AccountProfilePreparation>;
  /** Returns true, then restarts the application with the other profile. */
  commitAccountProfile(transitionId: string): Promise<boolean>;

  /** Returns null if the system has no key store. */
  encryptText(text: string): Promise<string | null>;
  decryptText(sealed: string): Promise<string | null>;

  getAppUpdateState(): Promise<AppUpdateState>;
  checkAppUpdates(): Promise<AppUpdateState>;
  /** Opens the installer's URL in the browser. Returns false if there is no newer release. */
  downloadAppUpdate(): Promise<boolean>;
  openAppReleaseNotes(): Promise<boolean>;
  configureUpdateSimulator(settings: UpdateSimulatorSettings): Promise<AppUpdateState>;
  onAppUpdateState(callback: (state: AppUpdateState) => void): RemoveListener;

  /** Returns the path of the opened file in the temporary folder. */
  saveAndOpenPdf(data: Uint8Array | ArrayBuffer, fileName: string): Promise<string | null>;
  openPdfAndPrint(data: Uint8Array | ArrayBuffer, fileName: string): Promise<string | null>;
  selectExportPath(defaultPath?: string): Promise<string | null>;
  selectImportPath(): Promise<string | null>;

  /** Called when the system has no browser for a clicked link. */
  onLinkNotOpened(callback: (url: string) => void): RemoveListener;

  getScreensServerInfo(): Promise<ScreensServerInfo | null>;

  createDeviceSpyLog(device: { deviceName?: string; deviceToken?: string }): Promise<string | null>;
  appendDeviceSpyLog(entry: { filePath: string; content: string }): Promise<string | null>;
  revealDeviceSpyLog(file: { filePath: string }): Promise<boolean>;

  /** Returns the incident's id, or null if too many were reported. */
  reportDiagnosticEvent(event: DiagnosticEvent): Promise<string | null>;
  updateDiagnosticContext(context: Record<string, unknown>): void;
  saveDiagnosticReport(incidentId?: string | null): Promise<string | null>;
  revealDiagnostics(): Promise<boolean>;
  getDiagnosticsInfo(): Promise<DiagnosticsInfo | null>;
  runDiagnosticTest(test?: unknown): Promise<boolean>;
  reloadInterface(): Promise<boolean>;

  /** From now on, closing the window asks the page first. Reloading the page resets this. */
  markAppCloseGuardReady(): Promise<boolean>;
  onAppCloseRequested(callback: () => void): RemoveListener;
  /** The page asks the operator itself, so the main process shows no dialog. */
  acknowledgeAppCloseRequested(): void;
  confirmAppClose(confirm?: boolean): Promise<boolean>;

  mcpBootstrap(request: ConnectorRequest): Promise<ConnectorResult>;
  mcpStatus(request: ConnectorRequest): Promise<ConnectorResult>;
  mcpOptions(request: ConnectorRequest): Promise<ConnectorResult>;
  mcpRevoke(request: ConnectorRequest): Promise<ConnectorResult>;
}
