import type { ErrorData } from 'hls.js';
import Hls from 'hls.js/light';
import { isRefusal, playbackDenied, playbackUnavailable, type PlaybackAccess } from './playbackAccess';
import type { PlaybackSource, VideoState } from './playbackSource';

const LIVE_DELAY_SECONDS = 4;
const STALL_CHECK_MS = 500;
const STALLED_AFTER_MS = 4000;
const HAVE_FUTURE_DATA = 3;

export interface VideoListener {
  onState(state: VideoState): void;
  onError(error: unknown): void;
  onTime(seconds: number): void;
}

/** A source that was opened on the video element. `ending` is aborted when another source is opened. */
interface Opening {
  source: PlaybackSource;
  ending: AbortController;
  hls?: Hls;
  /** Set if the browser plays HLS natively. The token is then part of the video element's URL. */
  nativeToken?: string;
  hasMetadata?: boolean;
  wasRefused?: boolean;
  seek?: { since: number; position: number; isAborted: boolean };
  /**
   * How far the video element's time is ahead of the playlist's time, in seconds. Videos with reordered frames start
   * late.
   */
  lag: number;
}

/** Plays the recording's playlists. Every request contains the token of the playback grant. */
export class VideoController {
  #opening: Opening | null = null;
  #stoppedAt: PlaybackSource | null = null;
  #hasRetriedStall = false;
  readonly #stallTimer = setInterval(() => this.recoverFromStall(), STALL_CHECK_MS);

  constructor(
    private readonly video: HTMLVideoElement,
    private readonly access: PlaybackAccess,
    private readonly listener: VideoListener,
  ) {}

  open(source: PlaybackSource, keepRetry = false): void {
    this.stop();
    const opening: Opening = { source, ending: new AbortController(), lag: 0 };
    this.#opening = opening;
    this.#hasRetriedStall &&= keepRetry;
    this.listener.onState('Loading video…');
    this.load(opening).catch((error: unknown) => this.fail(opening, error));
  }

  /** Until the video has loaded, returns the requested position. */
  snapshot(): PlaybackSource | null {
    if (!this.#opening) return this.#stoppedAt;
    const { source, hasMetadata, lag } = this.#opening;
    if (!hasMetadata) return source;
    return { ...source, position: this.video.currentTime - lag, paused: this.video.paused };
  }

  play(): void {
    const opening = this.#opening;
    this.video.play().catch((error: unknown) => {
      const wasInterrupted = error instanceof DOMException && error.name === 'AbortError';
      if (opening === this.#opening && !wasInterrupted) this.listener.onState('Press play to watch');
    });
  }

  pause(): void {
    this.video.pause();
  }

  /** For native playback, the video element needs a new URL with the new token. */
  async renew(): Promise<void> {
    const opening = this.#opening;
    const { token } = await this.access.get();
    if (opening === this.#opening && opening?.nativeToken && opening.nativeToken !== token) this.reopen();
  }

  /** `snapshot` still returns the last position. */
  stop(): void {
    if (!this.#opening) return;
    this.#stoppedAt = this.snapshot();
    this.#opening.ending.abort();
    this.#opening.hls?.destroy();
    this.#opening = null;
    this.video.pause();
    this.video.removeAttribute('src');
    this.video.load();
  }

  close(): void {
    clearInterval(this.#stallTimer);
    this.stop();
  }

  private async load(opening: Opening): Promise<void> {
    const { token } = await this.access.get();
    if (opening !== this.#opening) return;
    const url = new URL(this.access.resource(opening.source.path));
    if (Hls.isSupported()) {
      opening.hls = this.startHls(opening, url.href);
    } else if (this.video.canPlayType('application/vnd.apple.mpegurl')) {
      opening.nativeToken = token;
      url.searchParams.set('token', token);
      this.video.src = url.href;
    } else {
      throw new Error('VISTREL_PLAYBACK_UNSUPPORTED');
    }
    this.listenToElement(opening);
    if (opening.source.paused) this.listener.onState('Paused');
    else this.play();
  }

  private startHls(opening: Opening, url: string): Hls {
    const { latest, position = -1 } = opening.source;
    const hls = new Hls({
      backBufferLength: 60,
      liveSyncDurationCount: 3,
      startPosition: latest ? -1 : position,
      xhrSetup: async (request, address) => {
        const { token } = await this.access.get();
        request.open('GET', this.access.resource(address));
        request.setRequestHeader('Authorization', `Bearer ${token}`);
      },
    });
    hls.on(Hls.Events.ERROR, (_event, report) => {
      this.handleHlsError(opening, report).catch((error: unknown) => this.fail(opening, error));
    });
    let firstStart = 0;
    hls.once(Hls.Events.FRAG_LOADING, (_event, { frag }) => (firstStart = frag.start));
    hls.once(Hls.Events.FRAG_BUFFERED, () => this.correctLag(opening, firstStart));
    hls.loadSource(url);
    hls.attachMedia(this.video);
    return hls;
  }

  /** `firstStart` is the position of the first loaded footage in the playlist. */
  private correctLag(opening: Opening, firstStart: number): void {
    const { buffered } = this.video;
    if (opening !== this.#opening || buffered.length === 0) return;
    opening.lag = Math.max(0, buffered.start(0) - firstStart);
    if (opening.lag > 0) this.video.currentTime += opening.lag;
  }

  private async handleHlsError(opening: Opening, { details, fatal, response }: ErrorData): Promise<void> {
    if (details === Hls.ErrorDetails.INTERNAL_ABORTED && opening.seek) opening.seek.isAborted = true;
    if (!isRefusal(response?.code)) {
      if (fatal) throw playbackUnavailable();
      return;
    }
    if (opening.wasRefused) throw playbackDenied();
    opening.wasRefused = true;
    await this.access.get(true);
    const { hls, source, hasMetadata } = opening;
    if (opening !== this.#opening || !hls) return;
    // If the playlist itself was refused, it has to be loaded again.
    if (hasMetadata) hls.startLoad(this.video.currentTime);
    else hls.loadSource(this.access.resource(source.path));
  }

  private listenToElement(opening: Opening): void {
    const { video, listener } = this;
    const on = (event: keyof HTMLMediaElementEventMap, handle: () => void) =>
      video.addEventListener(event, handle, { signal: opening.ending.signal });
    const finishSeek = (state: VideoState) => {
      opening.seek = undefined;
      listener.onState(state);
    };
    on('loadedmetadata', () => {
      if (opening.hasMetadata) return;
      opening.hasMetadata = true;
      const { latest, position: requested } = opening.source;
      // The lag may already be known, because footage can be buffered before this event.
      const position = latest ? this.newestPosition(opening) : requested && requested + opening.lag;
      if (position !== undefined) video.currentTime = position;
    });
    on('playing', () => finishSeek('Playing'));
    on('ended', () => finishSeek('End of recorded interval'));
    on('pause', () => video.ended || listener.onState('Paused'));
    on('waiting', () => listener.onState('Buffering…'));
    on('timeupdate', () => listener.onTime(video.currentTime - opening.lag));
    on(
      'seeking',
      () => (opening.seek = { since: Date.now(), position: video.currentTime, isAborted: false }),
    );
    on('error', () => this.fail(opening, playbackUnavailable()));
  }

  private newestPosition({ hls }: Opening): number | undefined {
    const { seekable, duration } = this.video;
    const end = seekable.length > 0 ? seekable.end(seekable.length - 1) : duration;
    if (!Number.isFinite(end)) return undefined;
    return hls?.liveSyncPosition ?? Math.max(0, end - LIVE_DELAY_SECONDS);
  }

  /**
   * After a seek has aborted a request, the player may wait forever. The source is then opened again, but only one
   * time.
   */
  private recoverFromStall(): void {
    const seek = this.#opening?.seek;
    if (!seek?.isAborted || this.#hasRetriedStall || Date.now() - seek.since < STALLED_AFTER_MS) return;
    const { readyState, currentTime } = this.video;
    if (readyState >= HAVE_FUTURE_DATA || Math.abs(currentTime - seek.position) > 0.05) return;
    this.#hasRetriedStall = true;
    this.reopen();
  }

  private reopen(): void {
    this.open({ ...this.snapshot()!, latest: false }, true);
  }

  private fail(opening: Opening, error: unknown): void {
    if (opening !== this.#opening) return;
    this.stop();
    this.listener.onError(error);
  }
}
