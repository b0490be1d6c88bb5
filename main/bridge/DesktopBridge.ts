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
 * Everything that the page can ask of the machine. A request that fails rejects with the main process's message;
 * one that the main process refuses because of its sender answers null or false.
 */
export interface DesktopBridge {
  /** The local backend also gets the ID token, in a header of its own. */
  readonly qaIdentityUploadEnabled: boolean;

  getAppVersion(): Promise<string | null>;
  /** Opens an http or https address in the system's browser. */
  openExternalUrl(url: string, kind?: 'mcp-link'): Promise<boolean>;

  getOAuthCapabilities(): Promise<OAuthCapabilities | null>;
  /** The sign-in callback that the page has not yet taken; asking takes it. */
  consumeOAuthCallbackUrl(): Promise<string | null>;
  onOAuthCallback(callback: (url: string) => void): RemoveListener;

  prepareAccountProfile(idToken: string): Promise<AccountProfilePreparation>;
  /** Answers true, then the application starts again on the other profile. */
  commitAccountProfile(transitionId: string): Promise<boolean>;

  /** Encrypts a text with the system's key store; null where there is none. */
  encryptText(text: string): Promise<string | null>;
  decryptText(sealed: string): Promise<string | null>;

  getAppUpdateState(): Promise<AppUpdateState>;
  checkAppUpdates(): Promise<AppUpdateState>;
  /** Opens the installer's address in the browser; false when no release is known. */
  downloadAppUpdate(): Promise<boolean>;
  openAppReleaseNotes(): Promise<boolean>;
  configureUpdateSimulator(settings: UpdateSimulatorSettings): Promise<AppUpdateState>;
  onAppUpdateState(callback: (state: AppUpdateState) => void): RemoveListener;

  /** Writes the file to the temporary folder, opens it and answers its path. */
  saveAndOpenPdf(data: Uint8Array | ArrayBuffer, fileName: string): Promise<string | null>;
  openPdfAndPrint(data: Uint8Array | ArrayBuffer, fileName: string): Promise<string | null>;
  /** The path that the operator chose for an event archive, or null. */
  selectExportPath(defaultPath?: string): Promise<string | null>;
  selectImportPath(): Promise<string | null>;

  /** The system has no browser for a link that the operator clicked. */
  onLinkNotOpened(callback: (url: string) => void): RemoveListener;

  getScreensServerInfo(): Promise<ScreensServerInfo | null>;

  createDeviceSpyLog(device: { deviceName?: string; deviceToken?: string }): Promise<string | null>;
  appendDeviceSpyLog(entry: { filePath: string; content: string }): Promise<string | null>;
  revealDeviceSpyLog(file: { filePath: string }): Promise<boolean>;

  /** Answers the incident's code, or null when too many were reported. */
  reportDiagnosticEvent(event: DiagnosticEvent): Promise<string | null>;
  updateDiagnosticContext(context: Record<string, unknown>): void;
  saveDiagnosticReport(incidentId?: string | null): Promise<string | null>;
  revealDiagnostics(): Promise<boolean>;
  getDiagnosticsInfo(): Promise<DiagnosticsInfo | null>;
  runDiagnosticTest(test?: unknown): Promise<boolean>;
  reloadInterface(): Promise<boolean>;

  /** From now on an attempt to close the window asks the page first, until the page loads again. */
  markAppCloseGuardReady(): Promise<boolean>;
  onAppCloseRequested(callback: () => void): RemoveListener;
  /** The operator sees the page's question: the main process need not step in. */
  acknowledgeAppCloseRequested(): void;
  confirmAppClose(confirm?: boolean): Promise<boolean>;

  mcpBootstrap(request: ConnectorRequest): Promise<ConnectorResult>;
  mcpStatus(request: ConnectorRequest): Promise<ConnectorResult>;
  mcpOptions(request: ConnectorRequest): Promise<ConnectorResult>;
  mcpRevoke(request: ConnectorRequest): Promise<ConnectorResult>;
}
