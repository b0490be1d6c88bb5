/*
 * Connects the video controller, the playback access and the state that the player shows. Seeks
 * and retries go through `runRequest`, which drops an answer if a newer request has started, and
 * then open a source on the controller. The controller reports status, errors and time back, and
 * `change` merges them into one state for `show`. Alongside this, a timeline poll repeats itself
 * and calls `resume` when something is left to recover.
 */
import {
  formatFootageTimestamp,
  type VistrelSeekAnswer,
  type VistrelTimeline,
} from '../../../domain/formats/footage';
import type { PlaybackAccess } from '../playback/playbackAccess';
import type { PlaybackSnapshot, PlaybackSource } from '../playback/playbackSource';
import type { VideoController, VideoListener } from '../playback/VideoController';
import { describeVistrelPlaybackError } from '../service/vistrelErrors';
import { INITIAL_PLAYER_STATE, type PlayerState } from './playerModel';

const TIMELINE_POLL_MS = 5000;
const WHOLE_RECORDING = 'index.m3u8';

type Controller = Pick<VideoController, 'open' | 'snapshot' | 'play' | 'pause' | 'renew' | 'stop' | 'close'>;

/** Loads the timeline of one recording, seeks by time, and recovers from failures. */
export class RecordingPlayback {
  #state = INITIAL_PLAYER_STATE;
  /** Increases with each request, so that responses to older requests are ignored. */
  #requestCount = 0;
  /** Null once the footage of the requested time is shown. */
  #requestedTime: { utcMs: number; paused: boolean } | null = null;
  /**
   * Set by `fail`, also for errors that the controller reports. The next poll that loads the
   * timeline then calls `resume`.
   */
  #hasFailed = false;
  #isClosed = false;
  #timer?: ReturnType<typeof setTimeout>;
  readonly #controller: Controller;

  constructor(
    private readonly access: Pick<PlaybackAccess, 'get' | 'json' | 'close'>,
    createController: (listener: VideoListener) => Controller,
    private readonly show: (state: PlayerState) => void,
  ) {
    this.#controller = createController({
      onState: (status) => this.change({ status }),
      onError: (error) => this.fail(error),
      onTime: (mediaTime) => this.change({ mediaTime }),
    });
  }

  /**
   * `latest` counts only if nothing was saved. A saved time is looked up again and stays paused,
   * while a saved place keeps its own `paused`.
   */
  start(saved: PlaybackSnapshot | undefined, latest: boolean): void {
    if (!saved) this.open({ path: WHOLE_RECORDING, latest });
    else if ('utcMs' in saved) void this.seek(saved.utcMs, true);
    else if ('path' in saved) this.open(saved);
    else this.change({ status: 'No footage' });
    void this.pollTimeline();
  }

  /** Returns where playback should continue next time. */
  close(): PlaybackSnapshot {
    // Without a source, the controller may still remember footage from before a failed search, so
    // its place is not used.
    const place = this.#state.source && this.#controller.snapshot();
    // From here on, `change` does nothing, so the events caused by closing do not reach `show`.
    this.#isClosed = true;
    // The answer to a running request must not open a source on the closed controller.
    this.#requestCount++;
    clearTimeout(this.#timer);
    this.#controller.close();
    this.access.close();
    // A requested time that is still waiting for footage takes precedence over the place shown
    // before.
    if (this.#requestedTime) return { utcMs: this.#requestedTime.utcMs };
    return place ? { ...place, latest: false, paused: true } : { unavailable: true };
  }

  setJumpText(jumpText: string): void {
    this.change({ jumpText });
  }

  togglePause(): void {
    if (this.#state.status === 'Playing') this.#controller.pause();
    else this.#controller.play();
  }

  /**
   * By default, the video stays paused or playing as it was, and plays if nothing has been opened
   * yet.
   */
  async seek(utcMs: number, paused = this.#controller.snapshot()?.paused ?? false): Promise<void> {
    const jumpText = formatFootageTimestamp(utcMs);
    if (!jumpText) return this.change({ error: 'Enter a valid UTC date and time.' });
    // An automatic retry must not replace the text that the operator is typing.
    if (this.#requestedTime?.utcMs !== utcMs) this.change({ jumpText });
    this.#requestedTime = { utcMs, paused };
    // A date drops fractions of a millisecond, which would ask for a moment before the requested
    // time. Rounding up turns 1000.4 into 1001 instead of 1000.
    const query = new URLSearchParams({ utc: new Date(Math.ceil(utcMs)).toISOString() });
    await this.runRequest(this.access.json<VistrelSeekAnswer>(`seek.json?${query}`), (seekAnswer) => {
      this.change({ seekAnswer });
      // With `pending` or `empty`, the time is kept, so that a later poll asks for it again.
      if (seekAnswer.kind !== 'pending' && seekAnswer.kind !== 'empty') this.#requestedTime = null;
      if (seekAnswer.kind === 'recorded') {
        const { window } = seekAnswer;
        return this.open({
          path: window.playlist,
          windowInfo: window,
          position: window.offsetSeconds,
          paused,
        });
      }
      this.#controller.stop();
      this.change({ source: null, status: 'No footage' });
    });
  }

  showLatest(): void {
    // Without this, the answer to a running seek could replace the newest footage. That request
    // then no longer resets `isBusy`, so it is done here.
    this.#requestCount++;
    this.#requestedTime = null;
    this.#hasFailed = false;
    this.change({ isBusy: false, seekAnswer: null, error: null });
    this.open({ path: WHOLE_RECORDING, latest: true });
  }

  retry(): Promise<void> {
    return this.runRequest(this.access.get(true), () => this.resume());
  }

  private resume(): void {
    // The seek starts a request of its own. If `retry` led here, its request becomes outdated, and
    // the seek resets `isBusy`.
    if (this.#requestedTime) return void this.seek(this.#requestedTime.utcMs, this.#requestedTime.paused);
    this.#hasFailed = false;
    this.change({ error: null });
    // If there is no source, the requested time has no footage. Other footage must not be shown instead.
    const place = this.#state.source && this.#controller.snapshot();
    if (place) this.open(place);
  }

  private async runRequest<Answer>(answer: Promise<Answer>, apply: (answer: Answer) => void): Promise<void> {
    const request = ++this.#requestCount;
    this.#hasFailed = false;
    this.change({ isBusy: true, error: null });
    try {
      const value = await answer;
      if (request === this.#requestCount) apply(value);
    } catch (error) {
      if (request === this.#requestCount) this.fail(error);
    }
    // An outdated request leaves `isBusy` alone, because the newer one is still running.
    if (request === this.#requestCount) this.change({ isBusy: false });
  }

  /** When the timeline is loaded again, repeats requests that failed before. */
  private async pollTimeline(): Promise<void> {
    try {
      const timeline = await this.access.json<VistrelTimeline>('timeline.json');
      if (this.#isClosed) return;
      this.change({
        timeline,
        jumpText: this.#state.jumpText || formatFootageTimestamp(timeline.startUtcMs),
      });
      // A running request is not repeated. If it were, an answer slower than the poll would be
      // outdated each time it arrived.
      if ((this.#hasFailed || this.#requestedTime) && !this.#state.isBusy) this.resume();
      await this.#controller.renew();
    } catch (error) {
      this.fail(error);
    }
    // The next poll is planned after this one has ended, so a slow response cannot make two polls
    // overlap.
    if (!this.#isClosed) this.#timer = setTimeout(() => void this.pollTimeline(), TIMELINE_POLL_MS);
  }

  private open(source: PlaybackSource): void {
    this.change({ source, mediaTime: source.position ?? 0 });
    this.#controller.open(source);
  }

  private fail(error: unknown): void {
    this.#hasFailed = true;
    // The controller remembers its last position when it stops, and `resume` continues from there.
    this.#controller.stop();
    this.change({
      error: describeVistrelPlaybackError(error),
      status: this.#state.source ? 'Paused' : 'No footage',
    });
  }

  private change(changes: Partial<PlayerState>): void {
    if (this.#isClosed) return;
    this.#state = { ...this.#state, ...changes };
    this.show(this.#state);
  }
}
