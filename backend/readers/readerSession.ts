import { setTimeout as pause } from 'node:timers/promises';
import { DAY, MINUTE } from '../../renderer/domain/formats/calendar';
import type { ChipReading, ReaderStatus } from '../../renderer/domain/formats/readingLine';
import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import type { LocalDeviceUpdate } from '../../renderer/domain/generated/records';
import {
  addressesOfSameNamedReaders,
  nameWithAddress,
  nameWithPlaces,
} from '../../renderer/domain/rules/deviceRecord';
import { PASSING_TYPE } from '../../renderer/domain/rules/domainConstants';
import type { Log } from '../log';
import type { Publisher } from '../messages/publisher';
import { Refusal } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import {
  isRecentContact,
  readerMemoryOf,
  readingMark,
  saveReaderMemory,
  restoreDeletedReadings,
  type ReaderContact,
} from '../storage/readerMemories';
import { isSameValue } from '../storage/recordChanges';
import type { StoredDevice } from '../storage/records';
import { wasOpenSince } from '../storage/switches';
import { wallClockNow } from '../storage/wallClockNow';
import type { Timing } from '../timing/timing';
import { yieldToReadings } from '../yieldToReadings';
import { ReaderMoveDetector } from './readerMoveDetector';
import { lastContact, withConnectedCaller, withRejectedCaller } from './readerContacts';
import { KEEP_ALL_MS, LingeringChips, type KeptReading } from './lingeringChips';
import { CLOCK_TOLERANCE_MS, ReaderClock } from './readerClock';
import { ReaderLine } from './readerLine';
import type { ReaderProtocol, TrafficUnit } from './readerProtocol';
import { ReaderStart } from './readerStart';
import type { TakenReaders } from './takenReaders';

const SWEEP_MS = 1000;
/**
 * How often the time of the last contact is stored. After a crash, readings made after the stored time are fetched
 * again.
 */
const SAVE_INTERVAL_MS = 10_000;
/** Readers may delay a reading for this long before they send it. Older readings come from a rewind. */
const MAX_DELAY_MS = 10_000;
/**
 * Missed readings are requested from this long before the gap, because the last readings of a stay on the mat are only
 * stored once the chip has left.
 */
const REQUEST_MARGIN_MS = MAX_DELAY_MS + KEEP_ALL_MS;
/** A rewind is complete when no old reading has arrived for this long. */
const REWIND_MS = 30_000;
/** How long a reader may need before it starts to send the missed readings. */
const PATIENCE_MS = 10 * MINUTE;
/** START is repeated after this time, because a reader that was just switched on may not accept commands yet. */
const START_AGAIN_MS = 5000;
/** How long a reader may need to connect again after a restart of TVK. */
const CALL_PATIENCE_MS = 6000;

const NOT_CALLING = 'The reader does not connect to this computer.';
const NOT_READING = 'The reader is back, but it is not reading. TVK is starting it.';

export interface ReaderServices {
  publisher: Publisher;
  timing: Timing;
  log: Log;
  spied: ReadonlySet<string>;
  isConnected(store: EventStore, deviceToken: string): boolean;
  taken: TakenReaders;
}

/**
 * How far this computer's clock is ahead of the monotonic clock. A new difference shows that this computer's clock was
 * set.
 */
const monotonicClockOffset = () => Math.round(Date.now() - performance.now());
const millisOf = (wallClock: string) => wallClockMillis(wallClock)!;
const clockAhead = (wallClock: string, here: number) => millisOf(wallClock) - wallClockMillis(here)!;
const secondOf = (millis: number) => formatWallClock(millis).slice(0, 19);

const hasOlderReadings = (units: readonly TrafficUnit[], millis: number): boolean =>
  units.some(({ reading }) => reading && millisOf(reading.timestamp) < millis);

/** The session of one reader, which begins when the operator selects "Connect". */
export class ReaderSession {
  readonly #line: ReaderLine;
  readonly #lingering = new LingeringChips();
  readonly #sweeps = setInterval(() => this.#sweep(), SWEEP_MS);
  #unstored: KeptReading[] = [];
  #lastPublished: LocalDeviceUpdate | null = null;
  /** One contact for each address that has connected as this reader, the most recent last. */
  #callers: readonly ReaderContact[];
  readonly #start: ReaderStart;
  readonly #moveDetector: ReaderMoveDetector;
  readonly #openedAt = performance.now();
  #startedAt = 0;
  /** The monotonic time of the last sign of a rewind: either TVK requested one, or an old reading arrived. */
  #rewoundAt = -Infinity;
  /** By the monotonic clock. Reset when the first missed reading arrives. */
  #gapRequestedAt = -Infinity;
  /**
   * When the reader last reported that it is reading. While missed readings are being fetched, this is later than the
   * last contact in `#callers`.
   */
  #readAt: number | undefined;
  /** When another event started to use this reader. Null once the reader is reading for this event again. */
  #takenAt: number | null;
  #clockOffset = monotonicClockOffset();
  readonly #clock = new ReaderClock();
  #hasLostReadings = false;
  #isClosed = false;

  constructor(
    private readonly services: ReaderServices,
    readonly store: EventStore,
    readonly device: StoredDevice,
    private readonly protocol: ReaderProtocol,
    owner: string | null,
  ) {
    const { heard, start_command, read_here_at } = readerMemoryOf(store, device.device_token);
    this.#callers = heard;
    const from = read_here_at ?? heard.at(-1)?.heard_here_at ?? Infinity;
    // Readings from times when another event used the reader are not fetched.
    const ownTimes = services.taken.ownTimes(store, device, { from, to: Date.now() + 1 });
    this.#readAt = ownTimes.at(-1)?.from;
    this.#takenAt = ownTimes.length > 1 ? ownTimes[0]!.to : null;
    this.#start = new ReaderStart(start_command);
    this.#moveDetector = new ReaderMoveDetector(store, device.device_token, (deviceToken) =>
      services.isConnected(store, deviceToken),
    );
    this.#line = new ReaderLine({
      host: device.ip_address!,
      port: device.port!,
      protocol,
      owner,
      onReader: (status, address) => this.#handleNewConnection(status, address),
      onRejected: (address) => (this.#callers = withRejectedCaller(this.#callers, address)),
      onTraffic: (units) => this.#handleTraffic(units),
      onChange: () => this.#publishState(),
    });
    this.#publishState();
  }

  get isConnected(): boolean {
    return this.#line.state.status !== null;
  }

  /** Whether the reader is connected and all its earlier readings are stored. */
  get isUpToDate(): boolean {
    return this.isConnected && !this.#isFetching;
  }

  get rival(): string | null {
    return this.#line.rival;
  }

  /** Always contains every value, because the page treats a missing value as deleted. */
  get telemetry() {
    const closed = { device_status: 'DISCONNECTED', status: null };
    const { device_status, status } = this.#isClosed ? closed : this.#line.state;
    const needsRestart = status !== null && this.#start.needsRestart;
    const isMissing = !this.#isClosed && (status === null || needsRestart);
    return {
      device_status: needsRestart ? 'STAND_BY' : device_status,
      error: this.#isClosed ? null : this.#problem,
      missing_since: isMissing ? this.#missingSince : null,
      taken_since: isMissing && this.#takenAt !== null ? this.#raceSince(this.#takenAt) : null,
      battery_percentage: status?.battery ?? null,
      voltage: status?.voltage ?? null,
      temperature_celsius: status?.temperature ?? null,
      charging: status?.charging ?? null,
      reader_status: status?.detail ?? null,
    };
  }

  get #problem(): string | null {
    if (this.#unstored.length > 0) return 'Readings cannot be stored. The disk may be full.';
    const { status, error } = this.#line.state;
    if (status && this.#start.needsRestart) return NOT_READING;
    if (!status && !error && performance.now() - this.#openedAt > CALL_PATIENCE_MS)
      return this.#missingSince && NOT_CALLING;
    if (!status || error) return error;
    if (this.#hasLostReadings) return 'Some readings have an invalid chip or time and cannot be used.';
    return this.#clock.error && `The reader's clock is ${this.#clock.error} this computer's.`;
  }

  /** Returns false for SYNC_CLOCK if the reader gets its time from a time server. The operator is then notified. */
  send(command: string): boolean {
    const { status } = this.#line.state;
    if (!status) throw new Refusal('The reader is not connected.');
    if (command === 'SYNC_CLOCK' && status.ntp) {
      this.services.publisher.publish('systemNotification', { type: 'INFO', message: 'NTPACTIVE' });
      return false;
    }
    const [name, from, to] = command.split(';');
    if (name === 'REWIND') {
      restoreDeletedReadings(this.store, this.device.device_token, from!, to!);
      this.#hasLostReadings = false;
    }
    if (command === 'SYNC_CLOCK') this.#notifyClockError();
    this.#start.handleCommand(command);
    this.#transmit(command);
    return true;
  }

  /** Operators need the clock error to correct the times of earlier readings. */
  #notifyClockError() {
    if (!this.#clock.error) return;
    const { device_token } = this.device;
    const { device_name, checkpoint_names } = this.#description;
    const address = addressesOfSameNamedReaders([...this.store.devices.values()])[device_token];
    const name = nameWithPlaces(nameWithAddress(device_name || device_token, address), checkpoint_names);
    this.services.publisher.publish('systemNotification', {
      type: this.#raceSince(Date.now()) ? 'WARNING' : 'INFO',
      message: `The clock of "${name}" was ${this.#clock.error} this computer's until it was set.`,
    });
  }

  /** Keeps a working connection, because readings could be lost while reconnecting. */
  connectAgain(): void {
    this.#line.admitRival();
    this.#hasLostReadings = false;
    this.#publishState();
  }

  close(): void {
    clearInterval(this.#sweeps);
    this.#line.close();
    this.#isClosed = true;
    this.#storeReadings(this.#lingering.takeDeparted(Infinity));
    this.#saveMemory();
  }

  #transmit(command: string) {
    const device = this.store.devices.get(this.device.device_token) ?? this.device;
    const bytes = this.protocol.encode(command, device);
    if (command.startsWith('REWIND')) this.#rewoundAt = performance.now();
    this.#line.send(bytes);
    this.#showInSpy('TX', [{ text: bytes.toString() }]);
  }

  #handleNewConnection(status: ReaderStatus, address: string) {
    this.#followClock();
    const time = status.time ?? wallClockNow();
    const heard = lastContact(this.#callers, address, time);
    // If there was no recent contact, the reader has probably been used elsewhere, and may have been stopped there.
    if (!heard) this.#start.command = null;
    this.#start.handleFirstStatus(status);
    this.#moveDetector.startConnection(time);
    this.#callers = this.#callers.filter((caller) => isRecentContact(caller, time));
    if (!heard) {
      this.#recordContact(status, address);
      return this.#saveMemory();
    }
    this.#callers = withConnectedCaller(this.#callers, heard);
    if (this.#start.needsRestart) this.#startAgain(status);
    this.#fetchMissed(status, heard);
  }

  #startAgain({ time }: ReaderStatus) {
    this.#startedAt = performance.now();
    const { heard_at, heard_here_at } = this.#callers.at(-1)!;
    // Many readers lose the time when they lose power. The clock is corrected only if its error has changed since the
    // last contact. A clock that was already wrong stays wrong, so that all times of the reader are consistent.
    const change = time ? clockAhead(time, Date.now()) - clockAhead(heard_at, heard_here_at) : 0;
    // Readers that use a time server are also corrected, because they have no time until the server responds.
    if (Math.abs(change) > CLOCK_TOLERANCE_MS) this.#transmit('SYNC_CLOCK');
    this.#transmit(this.#start.command!);
  }

  /** Readings that are already stored are not counted twice. */
  #fetchMissed(status: ReaderStatus, { heard_at, heard_here_at }: ReaderContact) {
    if (this.#raceSince(heard_here_at) === null) return;
    const now = millisOf(status.time ?? wallClockNow());
    const here = Date.now();
    const gapThere = now - millisOf(heard_at);
    // The reader's clock or this computer's clock may have been changed since the last contact, so the longer gap is
    // the safe choice. A gap of more than a day comes from a wrong clock.
    const gap = Math.max(0, ...[here - heard_here_at, gapThere].filter((each) => each <= DAY));
    // If the reader's clock was changed, its earlier readings still have the old times. The missed period is therefore
    // requested twice: in the old clock time and in the new one.
    const isSameClock = Math.abs(gap - gapThere) < CLOCK_TOLERANCE_MS;
    const missed = { from: here - gap - REQUEST_MARGIN_MS, to: here + REQUEST_MARGIN_MS };
    for (const end of isSameClock ? [now] : [millisOf(heard_at) + gap, now])
      for (const { from, to } of this.services.taken.ownTimes(this.store, this.device, missed))
        this.#transmit(`REWIND;${secondOf(end + from - here)};${secondOf(end + to - here)}`);
    this.#gapRequestedAt = performance.now();
  }

  #recordContact({ time }: ReaderStatus, address = this.#callers.at(-1)!.address) {
    this.#followClock();
    const heard = { address, heard_at: time ?? wallClockNow(), heard_here_at: Date.now() };
    this.#callers = withConnectedCaller(this.#callers, heard);
  }

  /**
   * The earliest possible time of a missing reading. Null if there was no recent contact, or if no race has been open
   * since then.
   */
  get #missingSince(): string | null {
    const last = this.#callers.at(-1);
    return last && isRecentContact(last) ? this.#raceSince(this.#readAt ?? last.heard_here_at) : null;
  }

  /** Returns a wall-clock time, or null if no race has been open since then. */
  #raceSince(moment: number): string | null {
    const since = formatWallClock(wallClockMillis(moment)!);
    // A reading that arrives late counts if its race was open at the time of the reading.
    return [...this.store.races.values()].some((race) => wasOpenSince(race, since)) ? since : null;
  }

  get #isRewinding(): boolean {
    return performance.now() - this.#rewoundAt < REWIND_MS;
  }

  /**
   * Whether missed readings may still arrive. Until then, no contact is recorded, so that they are requested again if the
   * connection breaks.
   */
  get #isFetching(): boolean {
    return this.#isRewinding || performance.now() - this.#gapRequestedAt < PATIENCE_MS;
  }

  async #handleTraffic(units: TrafficUnit[]) {
    const now = performance.now();
    this.#check(units);
    this.#storeReadings(this.#withoutDeleted(units).flatMap((reading) => this.#lingering.take(reading, now)));
    this.#showInSpy('RX', units);
    // Until the disk has space again, the reader keeps the data.
    while (this.#unstored.length > 0 && !this.#isClosed) await pause(SWEEP_MS / 4);
    const status = units.findLast((unit) => unit.status)?.status;
    if (status && !this.#start.needsRestart) {
      this.#readAt = Date.now();
      this.#takenAt = null;
      if (!this.#isFetching) this.#recordContact(status);
    }
    // During a rewind, data arrives without a break. The pause lets other readers and pages get their turn.
    await yieldToReadings();
    if (units.length > 100) await this.services.publisher.letClientsRead();
  }

  #withoutDeleted(units: readonly TrafficUnit[]): ChipReading[] {
    const readings = units.flatMap(({ reading }) => reading ?? []);
    const deleted = new Set(readerMemoryOf(this.store, this.device.device_token).deleted);
    return deleted.size > 0 ? readings.filter((reading) => !deleted.has(readingMark(reading))) : readings;
  }

  /** Detects problems that would make results wrong without anyone noticing. */
  #check(units: readonly TrafficUnit[]) {
    this.#hasLostReadings ||= units.some((unit) => unit.isLostReading);
    const status = units.findLast((unit) => unit.status)?.status;
    if (status) this.#handleStatus(status);
    const reading = units.findLast((unit) => unit.reading)?.reading;
    const tellsClock = this.#line.state.status?.time;
    if (tellsClock && this.#isFetching && hasOlderReadings(units, millisOf(tellsClock) - MAX_DELAY_MS)) {
      this.#rewoundAt = performance.now();
      // Readings made after the request were not missed, but only arrived late.
      const sinceRequest = this.#rewoundAt - this.#gapRequestedAt;
      if (hasOlderReadings(units, millisOf(tellsClock) - sinceRequest)) this.#gapRequestedAt = -Infinity;
    }
    // During a rewind, a status arrives after thousands of readings, so the time in it is already old.
    if (performance.now() - this.#rewoundAt < CLOCK_TOLERANCE_MS) return;
    // If the reader does not report its time, the time of its latest reading is used, except during a rewind, when
    // readings are old.
    const shown = tellsClock || this.#isRewinding ? status?.time : reading?.timestamp;
    if (shown) this.#clock.compare(shown);
  }

  /**
   * A reader that was not ready for its first START was not ready for the request for missed readings either, so they
   * are requested again.
   */
  #handleStatus(status: ReaderStatus) {
    const neededRestart = this.#start.needsRestart;
    this.#start.handleStatus(status);
    const isBack = neededRestart && !this.#start.needsRestart;
    if (isBack && performance.now() - this.#rewoundAt >= START_AGAIN_MS)
      this.#fetchMissed(status, this.#callers.at(-1)!);
  }

  /** When this computer's clock is set back, the recorded times move back too. Otherwise a gap would look too short. */
  #followClock() {
    const setBack = this.#clockOffset - monotonicClockOffset();
    this.#clockOffset -= setBack;
    if (setBack < CLOCK_TOLERANCE_MS) return;
    if (this.#readAt !== undefined) this.#readAt -= setBack;
    this.#callers = this.#callers.map((caller) => ({
      ...caller,
      heard_here_at: caller.heard_here_at - setBack,
    }));
  }

  #sweep() {
    this.#followClock();
    this.#storeReadings(this.#lingering.takeDeparted(performance.now()));
    const isStartDue = performance.now() - this.#startedAt >= START_AGAIN_MS;
    const { status } = this.#line.state;
    if (isStartDue && status && this.#start.needsRestart) this.#startAgain(status);

    const { read_here_at, start_command } = readerMemoryOf(this.store, this.device.device_token);
    const isOld = Math.abs((this.#readAt ?? 0) - (read_here_at ?? 0)) >= SAVE_INTERVAL_MS;
    if (isOld || start_command !== this.#start.command) this.#saveMemory();
  }

  /** If saving fails, some readings are fetched again, which does no harm. */
  #saveMemory() {
    if (this.store.isDeleted || this.#unstored.length > 0) return;
    try {
      const read_here_at = this.#readAt ?? null;
      const memory = { heard: this.#callers, read_here_at, start_command: this.#start.command };
      saveReaderMemory(this.store, this.device.device_token, memory);
    } catch (error) {
      this.services.log.error('the state of a reader was not stored', error);
    }
  }

  #storeReadings(readings: KeptReading[]) {
    const waiting = [...this.#unstored, ...readings];
    try {
      this.#moveDetector.addReadings(waiting);
      const asLocal = waiting.map((reading) => ({
        ...reading,
        device_token: this.#moveDetector.deviceOf(reading),
        type: PASSING_TYPE.LOCAL,
      }));
      if (asLocal.length > 0) this.services.timing.addLiveReadings(this.store, asLocal);
      this.#unstored = [];
    } catch (error) {
      if (this.#unstored.length === 0) this.services.log.error('readings were not stored', error);
      this.#unstored = waiting;
    }
    this.#publishState();
  }

  get #description() {
    const { device_name, checkpoints } = this.store.devices.get(this.device.device_token) ?? {};
    const checkpoint_names = checkpoints?.flatMap((token) => this.store.checkpoints.get(token)?.name ?? []);
    return { device_name, checkpoint_names };
  }

  #publishState() {
    const event_token = this.store.token;
    const { device_token } = this.device;
    const update = { event_token, device_token, ...this.#description, ...this.telemetry };
    if (isSameValue(update, this.#lastPublished)) return;
    this.#lastPublished = update;
    this.services.publisher.publish('localDeviceUpdated', update, { event_token, device_token });
  }

  #showInSpy(direction: 'RX' | 'TX', units: TrafficUnit[]) {
    const { publisher, spied } = this.services;
    const { device_token, device_model, device_interface } = this.device;
    if (!spied.has(device_token) || !publisher.hasSubscribers('deviceSpyEvent', { device_token })) return;
    const origin = { device_token, device_model, device_interface, timestamp: wallClockNow(), direction };
    for (const { text, reading, status } of units) {
      const protocol = direction === 'TX' || reading || status ? this.protocol.name : 'unknown';
      publisher.publish('deviceSpyEvent', { ...origin, protocol, payload: text }, { device_token });
    }
  }
}
