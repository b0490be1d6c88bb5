import { setTimeout as pause } from 'node:timers/promises';
import { DAY, MINUTE } from '../../renderer/domain/formats/calendar';
import type { ChipReading, ReaderStatus } from '../../renderer/domain/formats/readingLine';
import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import type { LocalDeviceUpdate } from '../../renderer/domain/generated/records';
import {
  addressesOfNamesakes,
  nameWithAddress,
  nameWithPlaces,
} from '../../renderer/domain/rules/deviceRecord';
import { PASSING_TYPE } from '../../renderer/domain/rules/domainConstants';
import type { Log } from '../log';
import type { Publisher } from '../messages/publisher';
import { Refusal } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import {
  isHeardLately,
  memoryOf,
  readingMark,
  remember,
  welcomeDeleted,
  type HeardReader,
} from '../storage/readerMemories';
import { isSameValue } from '../storage/recordChanges';
import type { StoredDevice } from '../storage/records';
import { wasOpenSince } from '../storage/switches';
import { wallClockNow } from '../storage/wallClockNow';
import type { Timing } from '../timing/timing';
import { letReadingsIn } from '../turns';
import { FormerPlace } from './formerPlace';
import { lastHeard, withOnLine, withTurnedAway } from './heardReaders';
import { LingeringChips, type KeptReading } from './lingeringChips';
import { CLOCK_TOLERANCE_MS, ReaderClock } from './readerClock';
import { ReaderLine } from './readerLine';
import type { ReaderProtocol, TrafficUnit } from './readerProtocol';
import { ReaderStart } from './readerStart';
import type { TakenReaders } from './takenReaders';

const SWEEP_MS = 1000;
/** After a crash, so much more is fetched than was missed. */
const REMEMBER_MS = 10_000;
/** Readers may hold a reading back for a moment before they send it. */
const MARGIN_MS = 10_000;
/** A line that has brought nothing old for so long after a rewind has brought all of it. */
const REWIND_MS = 30_000;
/** But so long a reader may need until it begins with what was missed. */
const PATIENCE_MS = 10 * MINUTE;
/** A reader that has just got its power back may not obey yet. */
const START_AGAIN_MS = 5000;
/** A reader that was there before TVK was restarted may call again at any moment. */
const CALL_PATIENCE_MS = 6000;

const NOT_CALLING = 'The reader does not call this computer.';
const NOT_READING = 'The reader is back, but does not read. TVK is starting it.';

export interface ReaderServices {
  publisher: Publisher;
  timing: Timing;
  log: Log;
  /** The tokens of the readers whose traffic is shown. */
  spied: ReadonlySet<string>;
  /** Whether the reader of a device is there. */
  isConnected(store: EventStore, deviceToken: string): boolean;
  taken: TakenReaders;
}

/** How far this computer's clock is ahead of one that nobody sets. */
const clockAheadOfSteady = () => Math.round(Date.now() - performance.now());
const millisOf = (wallClock: string) => wallClockMillis(wallClock)!;
const clockAhead = (wallClock: string, here: number) => millisOf(wallClock) - wallClockMillis(here)!;
const secondOf = (millis: number) => formatWallClock(millis).slice(0, 19);

function bringsOlder(units: readonly TrafficUnit[], millis: number): boolean {
  const limit = formatWallClock(millis);
  return units.some(({ reading }) => reading && reading.timestamp < limit);
}

/** One reader from "Connect" on: stores what it reads, and tells the pages its state and its traffic. */
export class ReaderSession {
  readonly #line: ReaderLine;
  readonly #lingering = new LingeringChips();
  readonly #sweeps = setInterval(() => this.#sweep(), SWEEP_MS);
  #unstored: KeptReading[] = [];
  #told: LocalDeviceUpdate | null = null;
  /** Each address that has called, the one that has the line last. */
  #callers: readonly HeardReader[];
  readonly #start: ReaderStart;
  readonly #formerPlace: FormerPlace;
  readonly #openedAt = performance.now();
  #startedAt = 0;
  /** When a rewind was asked for or last brought a reading, on a clock that nobody sets. */
  #rewoundAt = -Infinity;
  /** When a gap was asked for of which nothing has come yet. */
  #askedAt = -Infinity;
  /** When it was last heard reading. While a gap is being fetched, that is later than the callers tell. */
  #readAt: number | undefined;
  /** When another event took it that had it until now; null once it reads for this one. */
  #takenAt: number | null;
  #clockAhead = clockAheadOfSteady();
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
    const { heard, start_command, read_here_at } = memoryOf(store, device.device_token);
    this.#callers = heard;
    const from = read_here_at ?? heard.at(-1)?.heard_here_at ?? Infinity;
    // What another event got meanwhile is not fetched.
    const ownTimes = services.taken.ownTimes(store, device, { from, to: Date.now() + 1 });
    this.#readAt = ownTimes.at(-1)?.from;
    this.#takenAt = ownTimes.length > 1 ? ownTimes[0]!.to : null;
    this.#start = new ReaderStart(start_command);
    this.#formerPlace = new FormerPlace(store, device.device_token, (deviceToken) =>
      services.isConnected(store, deviceToken),
    );
    this.#line = new ReaderLine({
      host: device.ip_address!,
      port: device.port!,
      protocol,
      owner,
      onReader: (status, address) => this.#meet(status, address),
      onTurnedAway: (address) => (this.#callers = withTurnedAway(this.#callers, address)),
      onTraffic: (units) => this.#take(units),
      onChange: () => this.#tell(),
    });
    this.#tell();
  }

  get isConnected(): boolean {
    return this.#line.state.status !== null;
  }

  /** It is there, and what it read before is stored. */
  get isUpToDate(): boolean {
    return this.isConnected && !this.#isFetching;
  }

  /** An address that calls in place of the reader. */
  get rival(): string | null {
    return this.#line.rival;
  }

  /** All present values: the page takes one that is missing for one that is gone. */
  get telemetry() {
    const closed = { device_status: 'DISCONNECTED', status: null };
    const { device_status, status } = this.#isClosed ? closed : this.#line.state;
    const standsStill = status !== null && this.#start.standsStill;
    const isMissing = !this.#isClosed && (status === null || standsStill);
    return {
      device_status: standsStill ? 'STAND_BY' : device_status,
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
    if (status && this.#start.standsStill) return NOT_READING;
    if (!status && !error && performance.now() - this.#openedAt > CALL_PATIENCE_MS)
      return this.#missingSince && NOT_CALLING;
    if (!status || error) return error;
    if (this.#hasLostReadings)
      return 'Some readings cannot be read: the chip or the time is not as it should be.';
    return this.#clock.error && `The reader's clock is ${this.#clock.error} this computer's.`;
  }

  /** False: the reader takes its time from a time server, and the operator has been told. */
  send(command: string): boolean {
    const { status } = this.#line.state;
    if (!status) throw new Refusal('The reader is not connected.');
    if (command === 'SYNC_CLOCK' && status.ntp) {
      this.services.publisher.publish('systemNotification', { type: 'INFO', message: 'NTPACTIVE' });
      return false;
    }
    const [name, from, to] = command.split(';');
    if (name === 'REWIND') {
      welcomeDeleted(this.store, this.device.device_token, from!, to!);
      this.#hasLostReadings = false;
    }
    if (command === 'SYNC_CLOCK') this.#tellClockError();
    this.#start.send(command);
    this.#transmit(command);
    return true;
  }

  /** Whoever corrects the times of earlier readings needs to know it. */
  #tellClockError() {
    if (!this.#clock.error) return;
    const { device_token } = this.device;
    const { device_name, checkpoint_names } = this.#description;
    const address = addressesOfNamesakes([...this.store.devices.values()])[device_token];
    const name = nameWithPlaces(nameWithAddress(device_name || device_token, address), checkpoint_names);
    this.services.publisher.publish('systemNotification', {
      type: this.#raceSince(Date.now()) ? 'WARNING' : 'INFO',
      message: `The clock of "${name}" was ${this.#clock.error} this computer's until it was set.`,
    });
  }

  /** Upon "Connect" a line that works stays: readings could fall into the gap. */
  connectAgain(): void {
    this.#line.release();
    this.#hasLostReadings = false;
    this.#tell();
  }

  close(): void {
    clearInterval(this.#sweeps);
    this.#line.close();
    this.#isClosed = true;
    this.#store(this.#lingering.takeDeparted(Infinity));
    this.#remember();
  }

  #transmit(command: string) {
    const device = this.store.devices.get(this.device.device_token) ?? this.device;
    const bytes = this.protocol.encode(command, device);
    if (command.startsWith('REWIND')) this.#rewoundAt = performance.now();
    this.#line.send(bytes);
    this.#showInSpy('TX', [{ text: bytes.toString() }]);
  }

  #meet(status: ReaderStatus, address: string) {
    this.#followClock();
    const time = status.time ?? wallClockNow();
    const heard = lastHeard(this.#callers, address, time);
    // Who has used it elsewhere meanwhile may have stopped it.
    if (!heard) this.#start.command = null;
    this.#start.meet(status);
    this.#formerPlace.meet(time);
    this.#callers = this.#callers.filter((caller) => isHeardLately(caller, time));
    if (!heard) {
      this.#hear(status, address);
      return this.#remember();
    }
    this.#callers = withOnLine(this.#callers, heard);
    if (this.#start.standsStill) this.#startAgain(status);
    this.#fetchMissed(status, heard);
  }

  #startAgain({ time }: ReaderStatus) {
    this.#startedAt = performance.now();
    const { heard_at, heard_here_at } = this.#callers.at(-1)!;
    // Many a clock loses the time with the power. One that was off before goes on so: its times belong together.
    const change = time ? clockAhead(time, Date.now()) - clockAhead(heard_at, heard_here_at) : 0;
    // Until a time server answers, it has no time either.
    if (Math.abs(change) > CLOCK_TOLERANCE_MS) this.#transmit('SYNC_CLOCK');
    this.#transmit(this.#start.command!);
  }

  /** What was read since the reader was last heard is sent again; of that, what is stored counts once. */
  #fetchMissed(status: ReaderStatus, { heard_at, heard_here_at }: HeardReader) {
    if (this.#raceSince(heard_here_at) === null) return;
    const now = millisOf(status.time ?? wallClockNow());
    const here = Date.now();
    const gapThere = now - millisOf(heard_at);
    // Either clock may have been set since: the longer gap leaves nobody out, but one may have been days off.
    const gap = Math.max(0, ...[here - heard_here_at, gapThere].filter((each) => each <= DAY));
    // What was read before the reader's clock was set has times of the old one.
    const isSameClock = Math.abs(gap - gapThere) < CLOCK_TOLERANCE_MS;
    const missed = { from: here - gap - MARGIN_MS, to: here + MARGIN_MS };
    for (const end of isSameClock ? [now] : [millisOf(heard_at) + gap, now])
      for (const { from, to } of this.services.taken.ownTimes(this.store, this.device, missed))
        this.#transmit(`REWIND;${secondOf(end + from - here)};${secondOf(end + to - here)}`);
    this.#askedAt = performance.now();
  }

  #hear({ time }: ReaderStatus, address = this.#callers.at(-1)!.address) {
    this.#followClock();
    const heard = { address, heard_at: time ?? wallClockNow(), heard_here_at: Date.now() };
    this.#callers = withOnLine(this.#callers, heard);
  }

  /** Null when nobody can have been missed, or when the reader has long been used elsewhere. */
  get #missingSince(): string | null {
    const last = this.#callers.at(-1);
    return last && isHeardLately(last) ? this.#raceSince(this.#readAt ?? last.heard_here_at) : null;
  }

  /** The moment as text; null without a race in which somebody can have been missed since. */
  #raceSince(moment: number): string | null {
    const since = formatWallClock(wallClockMillis(moment)!);
    // Late readings are let in by the gates of their own time.
    return [...this.store.races.values()].some((race) => wasOpenSince(race, since)) ? since : null;
  }

  get #isRewinding(): boolean {
    return performance.now() - this.#rewoundAt < REWIND_MS;
  }

  /** The reader may still be looking for what was missed. Until it comes, a line that breaks again leaves it missing. */
  get #isFetching(): boolean {
    return this.#isRewinding || performance.now() - this.#askedAt < PATIENCE_MS;
  }

  async #take(units: TrafficUnit[]) {
    const now = performance.now();
    this.#check(units);
    this.#store(this.#withoutDeleted(units).flatMap((reading) => this.#lingering.take(reading, now)));
    this.#showInSpy('RX', units);
    // Nothing more is read from the line until the disk has room again, so the reader keeps the rest.
    while (this.#unstored.length > 0 && !this.#isClosed) await pause(SWEEP_MS / 4);
    const status = units.findLast((unit) => unit.status)?.status;
    if (status && !this.#start.standsStill) {
      this.#readAt = Date.now();
      this.#takenAt = null;
      if (!this.#isFetching) this.#hear(status);
    }
    // A rewind comes as fast as it is read: other readers and the pages get their turn in between.
    await letReadingsIn();
    if (units.length > 100) await this.services.publisher.letClientsRead();
  }

  #withoutDeleted(units: readonly TrafficUnit[]): ChipReading[] {
    const readings = units.flatMap(({ reading }) => reading ?? []);
    const deleted = new Set(memoryOf(this.store, this.device.device_token).deleted);
    return deleted.size > 0 ? readings.filter((reading) => !deleted.has(readingMark(reading))) : readings;
  }

  /** Looks for what makes results wrong without anybody noticing. */
  #check(units: readonly TrafficUnit[]) {
    this.#hasLostReadings ||= units.some((unit) => unit.isLostReading);
    const status = units.findLast((unit) => unit.status)?.status;
    if (status) this.#follow(status);
    const reading = units.findLast((unit) => unit.reading)?.reading;
    const tellsClock = this.#line.state.status?.time;
    if (tellsClock && this.#isFetching && bringsOlder(units, millisOf(tellsClock) - MARGIN_MS)) {
      this.#rewoundAt = performance.now();
      this.#askedAt = -Infinity;
    }
    // Behind thousands of readings that are sent again a status waits, and tells an old time.
    if (performance.now() - this.#rewoundAt < CLOCK_TOLERANCE_MS) return;
    // A reader that does not tell its clock shows it by what it reads, but for what it sends again.
    const shown = tellsClock || this.#isRewinding ? status?.time : reading?.timestamp;
    if (shown) this.#clock.compare(shown);
  }

  /** A reader that was not ready to obey its first START has not sent either what was missed. */
  #follow(status: ReaderStatus) {
    const hasStoodStill = this.#start.standsStill;
    this.#start.hear(status);
    const isBack = hasStoodStill && !this.#start.standsStill;
    if (isBack && performance.now() - this.#rewoundAt >= START_AGAIN_MS)
      this.#fetchMissed(status, this.#callers.at(-1)!);
  }

  /** When this computer's clock is set back, the moments told by it go along, or a gap would look shorter than it is. */
  #followClock() {
    const setBack = this.#clockAhead - clockAheadOfSteady();
    this.#clockAhead -= setBack;
    if (setBack < CLOCK_TOLERANCE_MS) return;
    if (this.#readAt !== undefined) this.#readAt -= setBack;
    this.#callers = this.#callers.map((caller) => ({
      ...caller,
      heard_here_at: caller.heard_here_at - setBack,
    }));
  }

  #sweep() {
    this.#followClock();
    this.#store(this.#lingering.takeDeparted(performance.now()));
    const isStartDue = performance.now() - this.#startedAt >= START_AGAIN_MS;
    const { status } = this.#line.state;
    if (isStartDue && status && this.#start.standsStill) this.#startAgain(status);

    const { read_here_at, start_command } = memoryOf(this.store, this.device.device_token);
    const isOld = Math.abs((this.#readAt ?? 0) - (read_here_at ?? 0)) >= REMEMBER_MS;
    if (isOld || start_command !== this.#start.command) this.#remember();
  }

  /** When the disk refuses, the older moment stays: then more is fetched than was missed. */
  #remember() {
    if (this.store.isDeleted || this.#unstored.length > 0) return;
    try {
      const read_here_at = this.#readAt ?? null;
      const memory = { heard: this.#callers, read_here_at, start_command: this.#start.command };
      remember(this.store, this.device.device_token, memory);
    } catch (error) {
      this.services.log.error('the state of a reader was not stored', error);
    }
  }

  #store(readings: KeptReading[]) {
    const waiting = [...this.#unstored, ...readings];
    try {
      this.#formerPlace.learn(waiting);
      const asLocal = waiting.map((reading) => ({
        ...reading,
        device_token: this.#formerPlace.deviceOf(reading),
        type: PASSING_TYPE.LOCAL,
      }));
      if (asLocal.length > 0) this.services.timing.addLiveReadings(this.store, asLocal);
      this.#unstored = [];
    } catch (error) {
      if (this.#unstored.length === 0) this.services.log.error('readings were not stored', error);
      this.#unstored = waiting;
    }
    this.#tell();
  }

  get #description() {
    const { device_name, checkpoints } = this.store.devices.get(this.device.device_token) ?? {};
    const checkpoint_names = checkpoints?.flatMap((token) => this.store.checkpoints.get(token)?.name ?? []);
    return { device_name, checkpoint_names };
  }

  #tell() {
    const event_token = this.store.token;
    const { device_token } = this.device;
    const update = { event_token, device_token, ...this.#description, ...this.telemetry };
    if (isSameValue(update, this.#told)) return;
    this.#told = update;
    this.services.publisher.publish('localDeviceUpdated', update, { event_token, device_token });
  }

  #showInSpy(direction: 'RX' | 'TX', units: TrafficUnit[]) {
    const { publisher, spied } = this.services;
    const { device_token, device_model, device_interface } = this.device;
    if (!spied.has(device_token) || !publisher.isHeard('deviceSpyEvent', { device_token })) return;
    const origin = { device_token, device_model, device_interface, timestamp: wallClockNow(), direction };
    for (const { text, reading, status } of units) {
      const protocol = direction === 'TX' || reading || status ? this.protocol.name : 'unknown';
      publisher.publish('deviceSpyEvent', { ...origin, protocol, payload: text }, { device_token });
    }
  }
}
