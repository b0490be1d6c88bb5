/*
 * Invents the readings that a race would produce and returns them without storing or sending them.
 * simulateReadings picks the race's participants who can run and draws a pace for each. It then
 * turns the checkpoints into passes, counted in milliseconds from the participant's own start.
 * Time trials repeat the checkpoints lap by lap, while other races follow the average times of the
 * course. Only then are some passes left out as missed and the rest converted to wall-clock
 * readings. All chance comes from the `random` parameter, so a caller can pass a predictable
 * sequence.
 */
import { formatWallClock } from '../../renderer/domain/formats/wallClock';
import {
  PARTICIPANT_STATUS,
  PASSING_TYPE,
  RACE_TIMING_FORMAT,
} from '../../renderer/domain/rules/domainConstants';
import { Refusal } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import { MAX_LAPS } from '../storage/ranges';
import type { StoredParticipant, StoredRace } from '../storage/records';
import type { NewReading } from '../timing/newReadings';
import { ownStart } from '../timing/ownStart';
import { averageTimes } from './averageTimes';

const SECOND = 1000;
const MINUTE = 60 * SECOND;

const LAP = 5 * MINUTE;
const LAP_SPEED_METERS_PER_SECOND = 4;
/** Shorter laps would be treated as double readings. */
const MIN_LAP = 2 * MINUTE;
/**
 * Used only if a time trial has neither a number of laps nor a time limit.
 */
const LAPS_WITHOUT_OBJECTIVE = 5;
/** Limited per race, because all readings are generated before the first one is sent. */
const MAX_READINGS = 500_000;

export const SIMULATOR = 'SIMULATOR';

export interface SimulatedReading {
  /** The simulated time, in wall-clock milliseconds. */
  at: number;
  reading: NewReading;
}

export interface SimulationSettings {
  participantLimit: number;
  /** The percentage of readings that are left out, as if the readers had missed them. */
  missingReadings: number;
}

interface Pass {
  checkpoint_token: string;
  /** Milliseconds after the participant's start. */
  after: number;
}

/** Returns the readings in order of time. */
export function simulateReadings(
  store: EventStore,
  race: StoredRace,
  { participantLimit, missingReadings }: SimulationSettings,
  random: () => number = Math.random,
): SimulatedReading[] {
  // The limit is applied after the filter, so participants who cannot run do not use up places.
  const participants = [...store.participants.values()]
    .filter((participant) => participant.race_token === race.race_token && canRun(participant))
    .slice(0, participantLimit);
  // Checkpoints without a token are dropped before the average times are computed, because
  // coursePasses matches places and times by index.
  const places = (race.checkpoints ?? []).flatMap(({ checkpoint_token, ...place }) =>
    checkpoint_token ? [{ ...place, checkpoint_token }] : [],
  );
  const segments = [...store.segments.values()].filter((segment) => segment.race_token === race.race_token);
  const times = averageTimes(places, segments);
  const isLapsRace = race.timing_format === RACE_TIMING_FORMAT.TIME_TRIAL;
  let count = 0;
  const readings = participants.flatMap((participant) => {
    const start = simulatedStart(store, race, participant);
    // Most participants are near the average, and few are very fast or very slow.
    const pace = 0.65 + (random() + random() + random()) * 0.25;
    // The pace multiplies times, so a lower value is faster. It lies between 0.65 and 1.4, with a
    // mean of 1.025.
    const passes = isLapsRace ? lapPasses(race, places, pace) : coursePasses(places, times, pace, random);
    // Counts the passes before any are left out, so a high percentage of missing readings does not
    // make room for more.
    count += passes.length;
    if (count > MAX_READINGS) throw new Refusal('A simulation cannot have this many readings.');
    return passes
      .filter(() => random() * 100 >= missingReadings)
      .map(({ checkpoint_token, after }) =>
        readingAt(start + Math.round(after), checkpoint_token, participant),
      );
  });
  return readings.sort((a, b) => a.at - b.at);
}

/**
 * Returns when a participant starts. A start wave starts after the gun, and the time difference of its group subtracts
 * this delay from the results.
 */
function simulatedStart(store: EventStore, race: StoredRace, participant: StoredParticipant): number {
  const start = ownStart(race, participant) ?? 0;
  // An individual start time is already the participant's own, so no group delay is added to it.
  if (participant.individual_start_time) return start;
  const difference = store.groups.get(participant.group_id ?? '')?.time_difference ?? 0;
  // The difference is in seconds, and only a negative one delays the start: -90 adds 90,000 ms,
  // while 90 adds nothing.
  return start + Math.max(0, -difference * SECOND);
}

function canRun({ status, bib, chip }: StoredParticipant): boolean {
  const isInRace = status === PARTICIPANT_STATUS.NOT_STARTED || status === PARTICIPANT_STATUS.IN_RACE;
  // Without a bib or chip, readingAt would have nothing to identify the participant by.
  return isInRace && Boolean(bib || chip);
}

function readingAt(at: number, checkpoint_token: string, { bib, chip }: StoredParticipant): SimulatedReading {
  return {
    at,
    reading: {
      type: PASSING_TYPE.AUTOMATIC,
      timestamp: formatWallClock(at),
      checkpoint_token,
      device_token: SIMULATOR,
      device_name: 'Simulator',
      ...(chip ? { chip } : { bib }),
    },
  };
}

function coursePasses(
  places: { checkpoint_token: string }[],
  times: readonly number[],
  pace: number,
  random: () => number,
): Pass[] {
  let after = random() * 30 * SECOND;
  return places.map(({ checkpoint_token }, index) => {
    // The times count from the start, so a leg is the difference between neighbours. For times of
    // 600,000 and 1,500,000 ms, the second leg is 900,000 ms, which a pace of 1.1 and the
    // variation of 3% turn into 960,300 to 1,019,700 ms.
    const leg = times[index]! - (times[index - 1] ?? 0);
    // A negative leg counts as zero, so a participant never passes a checkpoint before the
    // previous one.
    after += Math.max(0, leg) * pace * (0.97 + random() * 0.06);
    return { checkpoint_token, after };
  });
}

function lapPasses(race: StoredRace, entries: { checkpoint_token: string }[], pace: number): Pass[] {
  const usual = race.lap_length_meters
    ? (race.lap_length_meters / LAP_SPEED_METERS_PER_SECOND) * SECOND
    : LAP;
  // A 400 m lap would take 100 seconds at pace 1, so it is raised to the minimum of 120 seconds.
  const lap = Math.max(MIN_LAP, usual * pace);
  // Rounds up, so a lap that has begun before the time limit is completed: 60 minutes with laps of
  // 7 minutes give 9 laps.
  const timedLaps = race.duration_limit_ms ? Math.ceil(race.duration_limit_ms / lap) : LAPS_WITHOUT_OBJECTIVE;
  const first = race.initial_finish_crossing ? MINUTE * pace : 0;
  // The last checkpoint of the lap also serves as the one for the initial crossing.
  const gate = entries.at(-1);
  const passes: Pass[] = first && gate ? [{ ...gate, after: first }] : [];
  const laps = Math.min(race.target_laps ?? timedLaps, MAX_LAPS);
  for (let number = 0; number < laps; number += 1) {
    entries.forEach(({ checkpoint_token }, index) => {
      // Spreads the checkpoints evenly, with the last one at the end of the lap. Two checkpoints
      // and a lap of 6 minutes give passes 3, 6, 9 and 12 minutes after the first crossing.
      passes.push({ checkpoint_token, after: first + lap * (number + (index + 1) / entries.length) });
    });
  }
  return passes;
}
