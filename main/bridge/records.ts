import type {
  InstalledReleaseInfo,
  InstallerTarget,
  ReleaseInfo,
} from '../../renderer/domain/contracts/releases';

export interface OAuthCapabilities {
  /** Whether the hosted sign-in page can return to the application through its URL scheme. */
  nativeCallbackAvailable: boolean;
  development: boolean;
  platform: string;
}

export type AccountProfilePreparation =
  { state: 'ready' } | { state: 'restart-required'; transitionId: string };

export interface ScreensServerInfo {
  port: number;
  host: string;
  running: boolean;
  localUrl: string | null;
  lanUrls: string[];
  rootDir: string | null;
}

export interface DiagnosticsInfo {
  directory: string;
  reportsDirectory: string;
  sessionId: string | null;
  buildId: string;
  crashDumpsDirectory: string;
}

export interface DiagnosticEvent {
  kind: string;
  details?: Record<string, unknown>;
  fatal?: boolean;
}

export const SIMULATOR_SCENARIOS = [
  'available',
  'current',
  'offline',
  'error',
  'missing-installer',
  'installed',
] as const;

export interface UpdateSimulatorSettings {
  scenario: (typeof SIMULATOR_SCENARIOS)[number];
  target: InstallerTarget;
}

export interface AppUpdateState {
  enabled: boolean;
  currentVersion: string;
  platform: string;
  architecture: string;
  checking: boolean;
  release: ReleaseInfo | null;
  installedRelease: InstalledReleaseInfo | null;
  /** In milliseconds since 1970. */
  lastCheckedAt: number | null;
  checkFailed: boolean;
  /** Increases with every change, so that the page can ignore an older state that arrives late. */
  revision: number;
  simulator?: UpdateSimulatorSettings & {
    lastAction: { kind: 'download' | 'release-notes'; url: string } | null;
  };
}

export interface ConnectorRequest {
  token: string;
  body: Record<string, unknown>;
}

export type ConnectorResult = { ok: true; value: unknown } | { ok: false; code: string; status?: number };
