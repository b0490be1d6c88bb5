/*
 * Offers the calls of a real checker but answers them from made-up release lists, chosen by a
 * scenario. It wraps an UpdateChecker and supplies its fetch and open callbacks; every change of
 * settings replaces that checker. States from the inner checker pass through publish, which adds
 * the simulator's settings and last action before reporting them. check and configure share one
 * queue, whereas getState waits only for the initialization.
 */
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import {
  INSTALLER_TARGETS,
  installerOf,
  nextPatchVersion,
  type InstallerTarget,
  type UpdateChannel,
} from '../../renderer/domain/contracts/releases';
import { SIMULATOR_SCENARIOS, type AppUpdateState, type UpdateSimulatorSettings } from '../bridge/records';
import { createJsonFileStore } from './jsonFileStore';
import { UpdateChecker, type UpdateCheckerOptions } from './UpdateChecker';

const NOTES =
  'Simulated release — local testing only.\n\nTry the download action, close this dialog, and restart TVK. No application update will be installed.';

interface UpdateSimulatorOptions extends Pick<
  UpdateCheckerOptions,
  'currentVersion' | 'channel' | 'onChange' | 'warn'
> {
  /** For example "darwin-arm64". */
  target: string;
  directory: string;
  delayMs?: number;
}

/**
 * Serves both for settings from a caller and for those read from disk. The result holds only the
 * two matched values, so extra properties are dropped, and null fails like any other invalid
 * input.
 */
function validateSimulatorSettings(value: unknown): UpdateSimulatorSettings {
  const given = value as Partial<UpdateSimulatorSettings> | null;
  const scenario = SIMULATOR_SCENARIOS.find((each) => each === given?.scenario);
  const target = INSTALLER_TARGETS.find((each) => each === given?.target);
  if (!scenario || !target) throw new Error('Invalid update simulator settings');
  return { scenario, target };
}

/**
 * The field names are those of GitHub's releases API, because the checker passes this list to the
 * same selectors as a real one.
 */
function buildSimulatedRelease(version: string, targets: readonly InstallerTarget[], channel: UpdateChannel) {
  const tag_name = `v${version}`;
  const assets = targets.map((target) => {
    const installer = installerOf(tag_name, target, channel);
    return {
      name: installer?.assetName,
      state: 'uploaded',
      size: 1024,
      browser_download_url: installer?.downloadUrl,
    };
  });
  return { tag_name, draft: false, prerelease: false, body: NOTES, assets };
}

/** For development: runs a real update checker on simulated releases. URLs are recorded instead of opened. */
export class UpdateSimulator {
  private settings: UpdateSimulatorSettings;
  private readonly settingsFile: ReturnType<typeof createJsonFileStore>;
  private lastAction: NonNullable<AppUpdateState['simulator']>['lastAction'] = null;
  private checker?: UpdateChecker;
  private state?: AppUpdateState;
  private initialization?: Promise<void>;
  private queue: Promise<unknown> = Promise.resolve();
  private stopped = false;

  constructor(private readonly options: UpdateSimulatorOptions) {
    // An unlisted target falls back to win32-x64, so the settings always name a known installer
    // target.
    const target = INSTALLER_TARGETS.find((each) => each === options.target) ?? 'win32-x64';
    this.settings = { scenario: 'available', target };
    this.settingsFile = createJsonFileStore(join(options.directory, 'settings.json'));
  }

  async getState(): Promise<AppUpdateState> {
    // The promise is kept even if it rejects, so a failed initialization gives later callers the
    // same error. After success the state is set, because createChecker publishes one.
    await (this.initialization ??= this.initialize());
    return this.state!;
  }

  async start(): Promise<void> {
    await this.check();
  }

  check(): Promise<AppUpdateState> {
    // The inner checker's result is ignored here. run returns the published state, which includes
    // the simulator's part.
    return this.run(async () => this.checker?.check());
  }

  async configure(value: unknown): Promise<AppUpdateState> {
    const settings = validateSimulatorSettings(value);
    return this.run(async () => {
      // Written before the fields change, so a rejected write leaves the current settings and
      // checker in place.
      await this.settingsFile.writeCache(settings);
      this.settings = settings;
      this.lastAction = null;
      await (await this.createChecker()).check();
    });
  }

  async openRelease(download: boolean): Promise<boolean> {
    await this.getState();
    return this.checker!.openRelease(download);
  }

  stop(): void {
    this.stopped = true;
    this.checker?.stop();
  }

  /** Runs one operation at a time, so that the settings never change during a check. */
  private run(operation: () => Promise<unknown>): Promise<AppUpdateState> {
    const done = this.queue.then(async () => {
      await this.getState();
      if (!this.stopped) await operation();
      return this.state!;
    });
    // The queue continues from a promise whose error is swallowed, so one failed operation does
    // not block the next. The caller still sees the error through done.
    this.queue = done.catch(() => {});
    return done;
  }

  private async initialize(): Promise<void> {
    try {
      const stored = await this.settingsFile.readCache();
      if (stored !== null) this.settings = validateSimulatorSettings(stored);
    } catch (error) {
      this.options.warn(error);
    }
    // Runs outside the try block: damaged settings fall back to the defaults, but an unusable app
    // version makes the initialization fail.
    await this.createChecker();
  }

  private async createChecker(): Promise<UpdateChecker> {
    const { currentVersion, channel, directory, warn } = this.options;
    const next = nextPatchVersion(currentVersion);
    if (!next) throw new Error('The update simulator needs a semantic app version');
    // For example, "win32-x64" gives "win32" and "x64".
    const [platform = '', architecture = ''] = this.settings.target.split('-');

    // A stopped checker no longer reports changes, so a request still under way in the old one
    // cannot publish over the new one.
    this.checker?.stop();
    // In the "installed" scenario the checker runs as the next version, which is also the version
    // that the simulated list contains. An interval of 0 lets checks follow each other without a
    // pause.
    this.checker = new UpdateChecker({
      ...createJsonFileStore(join(directory, 'app-releases.json')),
      enabled: true,
      currentVersion: this.settings.scenario === 'installed' ? next : currentVersion,
      platform,
      architecture,
      channel,
      warn,
      minCheckIntervalMs: 0,
      fetchReleases: () => this.fetchReleases(next),
      onChange: (state) => this.publish(state),
      openExternal: (url) => {
        this.lastAction = { kind: url.includes('/releases/download/') ? 'download' : 'release-notes', url };
        // Publishes the same state again, because only the last action has changed and the checker
        // does not report that.
        this.publish(this.state!);
      },
    });
    this.publish(await this.checker.getState());
    return this.checker;
  }

  private async fetchReleases(nextVersion: string): Promise<unknown> {
    const { currentVersion, channel, delayMs = 600 } = this.options;
    const { scenario, target } = this.settings;
    await wait(delayMs);
    // Thrown errors reach the checker's refresh, which sets checkFailed. The "error" scenario
    // below returns a malformed response instead, so that it goes through the release selectors.
    if (scenario === 'offline') throw new Error('Simulated offline connection');
    if (scenario === 'error') return { message: 'Simulated invalid release response' };
    // Only "missing-installer" shortens the list, by leaving out the chosen target.
    const targets = INSTALLER_TARGETS.filter((each) => scenario !== 'missing-installer' || each !== target);
    return [buildSimulatedRelease(scenario === 'current' ? currentVersion : nextVersion, targets, channel)];
  }

  private publish(state: AppUpdateState): void {
    // Counted here because every new checker starts again at 0. If the last published revision was
    // 9, a new checker's first state goes out as 10.
    const revision = (this.state?.revision ?? 0) + 1;
    this.state = { ...state, revision, simulator: { ...this.settings, lastAction: this.lastAction } };
    if (!this.stopped) this.options.onChange(this.state);
  }
}
