/*
 * Looks for newer releases at intervals and keeps the outcome in one state object, which is
 * replaced on each change and passed to onChange. Timer and outside callers both go through check,
 * which waits for the cached state and then decides whether a request is due. Fetched and cached
 * lists take the same path through take, which selects the release to offer and the installed one.
 * After stop, the state no longer changes.
 */
import {
  selectInstalledRelease,
  selectNewestRelease,
  type UpdateChannel,
} from '../../renderer/domain/contracts/releases';
import type { AppUpdateState } from '../bridge/records';

const FIRST_CHECK_MS = 15_000;
const CHECK_INTERVAL_MS = 6 * 3600 * 1000;
const CHANNEL_NAME = 'production';

export interface UpdateCheckerOptions extends Pick<
  AppUpdateState,
  'enabled' | 'currentVersion' | 'platform' | 'architecture'
> {
  channel: UpdateChannel;
  fetchReleases: () => Promise<unknown>;
  readCache: () => Promise<unknown>;
  writeCache: (cache: ReleaseCache) => Promise<void>;
  openExternal: (url: string) => Promise<unknown> | void;
  onChange: (state: AppUpdateState) => void;
  warn: (error: unknown) => void;
  minCheckIntervalMs?: number;
}

interface ReleaseCache {
  format: 1;
  channel?: string;
  checkedAt: number;
  /**
   * Kept as received. The selection runs again on loading, so a list cached before an app update
   * is compared with the version now running.
   */
  releases: unknown;
}

/** Never downloads or installs anything. */
export class UpdateChecker {
  private state: AppUpdateState;
  private initialization?: Promise<void>;
  private running?: Promise<AppUpdateState>;
  private timer?: NodeJS.Timeout;
  /**
   * Makes the elapsed time infinite, so the first check is never too soon.
   */
  private lastAttempt = -Infinity;
  private stopped = false;

  constructor(private readonly options: UpdateCheckerOptions) {
    const { enabled, currentVersion, platform, architecture } = options;
    this.state = {
      enabled,
      currentVersion,
      platform,
      architecture,
      checking: false,
      release: null,
      installedRelease: null,
      lastCheckedAt: null,
      checkFailed: false,
      revision: 0,
    };
  }

  /** At first, the state comes from the previous run's cache. */
  async getState(): Promise<AppUpdateState> {
    // The first caller starts the restore and later ones wait for the same promise. A cache that
    // cannot be read only causes a warning.
    await (this.initialization ??= this.restoreCache().catch(this.options.warn));
    return this.state;
  }

  async start(): Promise<void> {
    const { enabled } = await this.getState();
    if (enabled && !this.timer) this.schedule(FIRST_CHECK_MS);
  }

  /** Sends at most one request a minute. Simultaneous calls share its response. */
  async check(): Promise<AppUpdateState> {
    const { enabled } = await this.getState();
    // Tested before the time limit. Otherwise, a simultaneous caller would count as too soon and
    // get the unfinished state.
    if (this.running) return this.running;
    const isTooSoon = Date.now() - this.lastAttempt < (this.options.minCheckIntervalMs ?? 60_000);
    if (!enabled || this.stopped || isTooSoon) return this.state;
    // Taken at the start of the request, so failed attempts count towards the limit as well. With
    // the default, a call 59,999 ms later is refused and one at 60,000 ms goes through.
    this.lastAttempt = Date.now();
    this.running = this.refresh().finally(() => (this.running = undefined));
    return this.running;
  }

  /** Opens the installer's URL or the release page. Returns false if there is no newer release. */
  async openRelease(download: boolean): Promise<boolean> {
    const { release } = this.state;
    if (!release || this.stopped) return false;
    await this.options.openExternal(download ? release.downloadUrl : release.releaseUrl);
    return true;
  }

  stop(): void {
    this.stopped = true;
    clearTimeout(this.timer);
  }

  private schedule(delay: number): void {
    if (this.stopped) return;
    // The next timer is set only when the check has settled, so the six hours run from its end.
    this.timer = setTimeout(
      () => void this.check().finally(() => this.schedule(CHECK_INTERVAL_MS)),
      delay,
    ).unref();
  }

  private async restoreCache(): Promise<void> {
    if (!this.state.enabled) return;
    const cache = (await this.options.readCache()) as ReleaseCache | null;
    if (
      cache?.format !== 1 ||
      !Number.isFinite(cache.checkedAt) ||
      (cache.channel ?? CHANNEL_NAME) !== CHANNEL_NAME
    )
      return;
    // Guards against a clock that has been set back: a stored time of 200 read at 150 becomes 150.
    this.take(cache.releases, Math.min(cache.checkedAt, Date.now()));
  }

  /** A failed check keeps the previous result. */
  private async refresh(): Promise<AppUpdateState> {
    const { fetchReleases, writeCache, warn } = this.options;
    this.update({ checking: true, checkFailed: false });
    try {
      const releases = await fetchReleases();
      // A stop during the request also keeps the response out of the cache.
      if (this.stopped) return this.state;
      const checkedAt = Date.now();
      this.take(releases, checkedAt);
      // A failed write is only warned about. The check itself still counts as successful.
      await writeCache({ format: 1, channel: CHANNEL_NAME, checkedAt, releases }).catch(warn);
    } catch (error) {
      warn(error);
      this.update({ checkFailed: true });
    }
    this.update({ checking: false });
    return this.state;
  }

  private take(releases: unknown, lastCheckedAt: number): void {
    const { currentVersion, platform, architecture, channel } = this.options;
    this.update({
      release: selectNewestRelease(releases, currentVersion, `${platform}-${architecture}`, channel),
      installedRelease: selectInstalledRelease(releases, currentVersion, channel),
      lastCheckedAt,
    });
  }

  private update(changes: Partial<AppUpdateState>): void {
    if (this.stopped) return;
    // A new object each time, so states handed out earlier stay as they were. The revision rises
    // by one with each change, which lets a receiver tell the newer of two states.
    this.state = { ...this.state, ...changes, revision: this.state.revision + 1 };
    this.options.onChange(this.state);
  }
}
