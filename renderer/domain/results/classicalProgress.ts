/*
 * Computes the live standings of a classical race: a row for each participant with split times,
 * checkpoint ranks, official time, position and gap. `RaceProgressBuilder` keeps a `RaceProgress`
 * for as long as the settings and splits stay the same. Each update first finds the contenders
 * whose record or readings changed, then recomputes their times, then the ranks per split, and
 * last the overall order. Later steps read what earlier ones stored, so this sequence matters.
 * Rows already handed out are replaced rather than modified, so callers can detect changes by
 * comparing objects.
 */
import type { Passing, Race, Segment } from '../generated/records';
import { CHECKPOINT_TOKEN, PASSING_STATUS } from '../rules/domainConstants';
import { getGroupOffsetMillisForInterval } from '../rules/raceTimeCalculation';
import { toFiniteNumberOrNull } from '../rules/recordValues';
import { isRacingOrFinished } from '../rules/statuses';
import {
  addPenaltyOrReward,
  groupIdsOf,
  participantStartMillis,
  raceOrderOverrideGroupIds,
  type EventForRace,
  type OriginFields,
  type ParticipantFields,
  type ResultParticipant,
} from './builderPrimitives';
import type { RaceResultInputs } from './classicalResults';
import { groupRankingExclusions, isRankedInScope, type RankingExclusions } from './competitionRanking';
import { Contenders } from './contenders';
import { CourseReadings, type ReadingPoint } from './courseReadings';
import { formatSegmentPace } from './pace';
import { readRaceSettings, type GroupTiming, type RaceSettings } from './raceSettings';
import {
  byBib,
  compareNumbers,
  isFinishStatus,
  isOutOfRaceStatus,
  normalizeStatusKey,
  placesInOrder,
} from './resultRows';
import { Standing } from './standing';

export interface CheckpointSplit {
  checkpoint_token: string | null;
  checkpoint_name: string;
  /**
   * Falls back to the checkpoint's index in the race's list if the race gives no lap.
   */
  lap_id: number;
  /**
   * Excludes penalty or reward, unlike `current_race_time_millis`.
   */
  checkpoint_time_millis: number | null;
  /**
   * Null if there is no time here, if the start was created automatically, or if the participant
   * is out of the race or excluded from the overall ranking.
   */
  checkpoint_rank: number | null;
  timestamp: string | null;
}

export interface ProgressRow extends ParticipantFields, OriginFields {
  penalty_or_reward_time_seconds?: number | null;
  penalty_or_reward_reason?: string | null;
  /** Time from the start to the furthest checkpoint reached, including penalty or reward. */
  current_race_time_millis: number | null;
  /** Tied participants share a position. Null if the participant's group is excluded from the overall ranking. */
  position: number | null;
  /**
   * Time behind the leader. Null for the leader, and for anyone whose furthest checkpoint is on a
   * different lap from the leader's.
   */
  gap_millis: number | null;
  checkpoints: CheckpointSplit[];
  /** Time over the race-order segment. */
  official_time_millis: number | null;
  official_pace: string | null;
  race_order_segment_name: string | null;
  /** The fields from here to `race_order_override_applied` are set only if the group has its own ranking segment. */
  group_race_time_millis: number | null;
  group_pace: string | null;
  group_race_order_segment_token: string | null;
  group_race_order_segment_name: string | null;
  race_order_override_applied: boolean;
  /** Places gained between the last two checkpoints reached. */
  position_change: number | null;
}

/** For repeated builds, use a `RaceProgressBuilder`. */
export function buildClassicalRaceProgress(inputs: RaceResultInputs): ProgressRow[] {
  return new RaceProgressBuilder().build(inputs);
}

/**
 * Each build updates only what changed since the last build, and unchanged rows stay the same objects. A changed record
 * must therefore be a new object.
 */
export class RaceProgressBuilder {
  private key = '';
  private progress: RaceProgress | null = null;

  build({ event, race_token, participants, passings }: RaceResultInputs): ProgressRow[] {
    const race = event?.races?.find((candidate) => candidate.race_token === race_token);
    const settings = readRaceSettings(event, race_token);
    if (!event || !race || !settings) return [];

    const splits = splitsOf(race, event);
    // Split names are part of the key, because rows carry them: a renamed checkpoint must lead to
    // new rows. Participants and passings are left out, since `update` handles their changes.
    const key = JSON.stringify([settings.key, splits]);
    if (!this.progress || key !== this.key) this.progress = new RaceProgress(settings, splits, event);
    this.key = key;
    return this.progress.update(participants ?? [], passings ?? []);
  }
}

interface Split {
  checkpoint_token: string | null;
  name: string;
  lap_id: number;
}

function splitsOf(race: Race, event: EventForRace): Split[] {
  const splits = (race.checkpoints ?? []).map(({ checkpoint_token = null, lap_id }, index) => {
    const checkpoint = event.checkpoints?.find(
      (candidate) => candidate.checkpoint_token === checkpoint_token,
    );
    // Named before sorting, so the number in `Checkpoint 3` refers to the race's own list and not
    // to the order by lap.
    const name = checkpoint?.name || checkpoint_token || `Checkpoint ${index + 1}`;
    return { checkpoint_token, name, lap_id: toFiniteNumberOrNull(lap_id) ?? index };
  });
  // `furthestSplit` and `positionChangeOf` read the splits from the end and need them in course
  // order. Splits on the same lap keep their listed order.
  return splits.sort((a, b) => a.lap_id - b.lap_id);
}

/**
 * The values that decide a contender's place, kept between updates so that unchanged contenders
 * need no new calculation.
 */
interface SortKey {
  isInRace: boolean;
  isRanked: boolean;
  lapId: number;
  lacksResult: boolean;
  time: number;
  bib: unknown;
}

/** Create a new object when the race's settings change. */
class RaceProgress {
  private readonly contenders = new Contenders();
  private readonly readings: CourseReadings;
  private readonly exclusions: RankingExclusions;
  /**
   * One per split, at the same index as in `splits`.
   */
  private readonly splitStandings: Standing[];
  /** The segments that rank the race or one of its groups. `from` and `to` are indexes of reading points. */
  private readonly rankingSegments = new Map<Segment, { from: number; to: number }>();
  /**
   * Indexed by contender, like `sortKeys`. Undefined if the participant is no longer in the race.
   */
  private readonly rows: (ProgressRow | undefined)[] = [];
  private readonly sortKeys: SortKey[] = [];
  /**
   * The contenders in the order of the last update, from which the next sort starts.
   */
  private ordered: number[] = [];

  constructor(
    private readonly settings: RaceSettings,
    private readonly splits: readonly Split[],
    event: EventForRace,
  ) {
    this.exclusions = groupRankingExclusions(event);
    // Splits come first in `points`, so a split's index is also the index of its reading point,
    // which `timeSplit` and `hasCreatedStart` rely on. A reading without a lap counts for its
    // checkpoint on any lap.
    const points = splits.map(({ checkpoint_token, lap_id }): ReadingPoint => ({
      isReadBy: (checkpoint, lap) =>
        checkpoint === checkpoint_token && (toFiniteNumberOrNull(lap) ?? lap_id) === lap_id,
    }));
    for (const segment of settings.segments) {
      // Other segments play no part in the standings, so no readings are tracked for them.
      if (segment !== settings.raceOrderSegment && raceOrderOverrideGroupIds(segment).length === 0) continue;
      // `push` returns the new length, so the index is one less. After four splits, the first
      // segment gets points 4 and 5.
      const from = points.push(segmentEnd(segment.checkpoint_from, segment.lap_from)) - 1;
      const to = points.push(segmentEnd(segment.checkpoint_to, segment.lap_to)) - 1;
      this.rankingSegments.set(segment, { from, to });
    }
    this.readings = new CourseReadings(points, this.contenders);
    this.splitStandings = splits.map(() => new Standing());
  }

  update(participants: readonly ResultParticipant[], passings: readonly Passing[]): ProgressRow[] {
    // Passings refer to participants by token, so a participant without one could not be matched.
    const withToken = participants.filter((participant) => participant?.participant_token);
    const fresh = new Set(this.contenders.update(withToken));
    // Receives `fresh` so that contenders whose readings changed are recomputed as well, even if
    // their record is the same. This has to happen before the loop below, which reads the new
    // times.
    this.readings.update(passings, fresh);
    for (const contender of fresh) this.updateContender(contender);

    // Marks contenders whose rank moved at some split, including those who did nothing themselves
    // but were overtaken there.
    const isReranked = new Uint8Array(this.contenders.count);
    for (const standing of this.splitStandings) standing.update((contender) => (isReranked[contender] = 1));

    // Sorting is fast here, because most entries are already in order.
    const staying = this.ordered.filter((contender) => !fresh.has(contender));
    // A participant who was removed has no row any more and drops out of the order here.
    const coming = [...fresh].filter((contender) => this.rows[contender]);
    this.ordered = [...staying, ...coming].sort((a, b) =>
      compareSortKeys(this.sortKeys[a]!, this.sortKeys[b]!),
    );
    // The top row may belong to an excluded group, so the leader is the first ranked contender. If
    // nobody is ranked, gaps refer to the top row.
    const leader = this.ordered.find((contender) => this.sortKeys[contender]!.isRanked) ?? this.ordered[0];
    const sortKeys = this.ordered.map((contender) => this.sortKeys[contender]!);
    // Compares without the bib, which settles the order of rows but must not separate tied
    // positions.
    const positions = placesInOrder(sortKeys, ({ isRanked }) => isRanked, compareProgress);
    return this.ordered.map((contender, index) => {
      const gap_millis =
        contender === leader ? null : gapBetween(this.sortKeys[contender]!, this.sortKeys[leader!]!);
      const place = { position: positions[index]!, gap_millis };
      // Fresh contenders have new rows that can be filled in. For the others, a moved rank calls
      // for new splits, while a moved position or gap needs just a new row.
      if (fresh.has(contender)) return this.writePlace(contender, place);
      return isReranked[contender]
        ? this.replaceRanks(contender, place)
        : this.replacePlace(contender, place);
    });
  }

  /**
   * Modifies a new row in place, because no caller has it yet. Rows that callers already have must be replaced instead.
   */
  private writePlace(contender: number, place: Pick<ProgressRow, 'position' | 'gap_millis'>): ProgressRow {
    // Ranks can be read here because the standings were brought up to date before the order was
    // built. The splits belong to the new row and may be modified too.
    const row = this.rows[contender]!;
    row.checkpoints.forEach((split, index) => {
      split.checkpoint_rank = this.splitStandings[index]!.rankOf(contender);
    });
    return Object.assign(row, place, { position_change: positionChangeOf(row.checkpoints) });
  }

  private replaceRanks(contender: number, place: Pick<ProgressRow, 'position' | 'gap_millis'>): ProgressRow {
    const row = this.rows[contender]!;
    const checkpoints = row.checkpoints.map((split, index) => {
      const checkpoint_rank = this.splitStandings[index]!.rankOf(contender);
      // Splits whose rank stayed the same are reused, so only the affected ones become new
      // objects.
      return split.checkpoint_rank === checkpoint_rank ? split : { ...split, checkpoint_rank };
    });
    const replaced = { ...row, ...place, checkpoints, position_change: positionChangeOf(checkpoints) };
    this.rows[contender] = replaced;
    return replaced;
  }

  private replacePlace(contender: number, place: Pick<ProgressRow, 'position' | 'gap_millis'>): ProgressRow {
    const row = this.rows[contender]!;
    // This check keeps a row the same object when neither its place nor its gap moved.
    if (row.position === place.position && row.gap_millis === place.gap_millis) return row;
    const replaced = { ...row, ...place };
    this.rows[contender] = replaced;
    return replaced;
  }

  private updateContender(contender: number): void {
    // The record is missing once the participant has left the race. The row then becomes
    // undefined, and the loop below withdraws the contender from each standing by placing null.
    const participant = this.contenders.records[contender];
    const row = participant && this.time(contender, participant);
    this.rows[contender] = row;
    const isInScope = row !== undefined && isRankedInScope(row, 'OVERALL', this.exclusions);
    // Somebody disqualified, for example, keeps the split times in the row but takes no rank from
    // others.
    const hasPlaces = isInScope && !isOutOfRaceStatus(row.participant_status);
    this.splitStandings.forEach((standing, index) => {
      const hasPlace = hasPlaces && !this.hasCreatedStart(index, contender);
      standing.place(contender, hasPlace ? row.checkpoints[index]!.checkpoint_time_millis : null);
    });
    // The old sort key can remain, because `update` leaves contenders without a row out of the
    // order.
    if (!row) return;

    // Lap -1 puts a participant without any time behind one who has just passed a start on lap 0.
    // An infinite time sorts last among equals.
    this.sortKeys[contender] = {
      isInRace: isRacingOrFinished(normalizeStatusKey(row.participant_status)),
      isRanked: isInScope && !lacksResult(row),
      lapId: furthestSplit(row.checkpoints)?.lap_id ?? -1,
      lacksResult: lacksResult(row),
      time: row.official_time_millis ?? row.current_race_time_millis ?? Infinity,
      bib: row.bib,
    };
  }

  /**
   * Automatically created starts are not ranked, because they all have the same time. Everybody would share first
   * place, and seem to lose places at the next checkpoint.
   */
  private hasCreatedStart(point: number, contender: number): boolean {
    return this.readings.passingAt(point, contender)?.status === PASSING_STATUS.SYNTHETIC_START_CREATED;
  }

  /**
   * Builds the row from the participant's own data alone. Ranks, position, gap and position change
   * depend on the others and are filled in by `writePlace`.
   */
  private time(contender: number, participant: ResultParticipant): ProgressRow {
    const { settings } = this;
    const timing = settings.timingOfGroup(participant.group_id);
    const checkpoints = this.splits.map((_, index) => this.timeSplit(index, contender, participant, timing));
    // Measured over the race's segment even if the group has its own, so that official times stay
    // comparable across groups.
    const official = this.timeSegment(settings.raceOrderSegment, contender, participant, timing);
    // Undefined without an override, which leaves the group's time, pace and segment fields null.
    const ownSegment = timing.isOverride ? timing.rankingSegment : undefined;
    const group = this.timeSegment(ownSegment, contender, participant, timing);
    return {
      bib: participant.bib,
      chip: participant.chip,
      name: participant.name,
      lastname: participant.lastname,
      gender: participant.gender,
      age_group: participant.age_group,
      group_id: participant.group_id,
      group_ids: groupIdsOf(participant),
      initial_section: participant.initial_section ?? undefined,
      tt_initial_section_missing: participant.tt_initial_section_missing ?? undefined,
      club: participant.club,
      city: participant.city,
      country: participant.country,
      team: participant.team,
      custom_fields: participant.custom_fields,
      participant_token: participant.participant_token,
      participant_status: participant.status,
      penalty_or_reward_time_seconds: participant.penalty_or_reward_time_seconds,
      penalty_or_reward_reason: participant.penalty_or_reward_reason,
      current_race_time_millis: addPenaltyOrReward(
        furthestSplit(checkpoints)?.checkpoint_time_millis,
        participant,
      ),
      position: 0,
      gap_millis: null,
      checkpoints,
      individual_start_time: participant.individual_start_time ?? null,
      official_time_millis: official,
      official_pace: formatSegmentPace(settings.raceOrderSegment, official),
      race_order_segment_name: settings.raceOrderSegment?.name ?? null,
      group_race_time_millis: group,
      group_pace: formatSegmentPace(ownSegment, group),
      group_race_order_segment_token: ownSegment?.segment_token ?? null,
      group_race_order_segment_name: ownSegment?.name ?? null,
      race_order_override_applied: timing.isOverride,
      position_change: null,
    };
  }

  private timeSplit(
    index: number,
    contender: number,
    { individual_start_time: individualStartTime }: ResultParticipant,
    { differenceSeconds: groupOffsetSec }: GroupTiming,
  ): CheckpointSplit {
    const { checkpoint_token, name, lap_id } = this.splits[index]!;
    const passing = this.readings.passingAt(index, contender);
    const instant = this.readings.instantAt(index, contender);
    const start = participantStartMillis(this.settings.start, individualStartTime);
    // With a group difference of -120 seconds, a reading 40 minutes after the start gives 38
    // minutes. With an individual start 10 minutes later it gives 30, and the group difference
    // does not count.
    const offset = getGroupOffsetMillisForInterval({ groupOffsetSec, fromGun: true, individualStartTime });
    // An automatically created start has the gun time. For participants of a later wave, the time would otherwise be
    // negative.
    const earliest = this.hasCreatedStart(index, contender) ? 0 : -Infinity;
    const time = instant === null ? null : Math.max(earliest, instant - start + offset);
    // The passing's stored race time steps in if there is no instant or the calculated time is
    // negative. A calculated 0 is kept.
    return {
      checkpoint_token,
      checkpoint_name: name,
      lap_id,
      checkpoint_time_millis: timeOrNull(time) ?? timeOrNull(passing?.race_time_millis),
      checkpoint_rank: null,
      timestamp: passing?.timestamp ?? null,
    };
  }

  /** Includes penalty or reward. The earliest reading at each end of the segment counts, as in the results. */
  private timeSegment(
    segment: Segment | undefined,
    contender: number,
    participant: ResultParticipant,
    { differenceSeconds: groupOffsetSec }: GroupTiming,
  ): number | null {
    // The map is keyed by the segment object itself, so an equal copy would not be found. The
    // segment has to be the one from `settings.segments`.
    const points = segment && this.rankingSegments.get(segment);
    if (!points) return null;
    const individualStartTime = participant.individual_start_time;
    // A segment from the gun needs no reading at its start. It opens at the participant's own
    // start time if there is one, otherwise at the start of the race.
    const fromGun = segment.checkpoint_from === CHECKPOINT_TOKEN.GUNSHOT;
    const opened = fromGun
      ? participantStartMillis(this.settings.start, individualStartTime)
      : this.readings.instantAt(points.from, contender);
    const closed = this.readings.instantAt(points.to, contender);
    // A missing reading at either end gives no time, nor does an end that was read at or before
    // the start.
    if (opened === null || closed === null || closed <= opened) return null;

    const fromPassing = fromGun ? null : this.readings.passingAt(points.from, contender);
    const offset = getGroupOffsetMillisForInterval({
      groupOffsetSec,
      fromGun,
      fromPassing,
      individualStartTime,
    });
    // The offset can use up a short duration, so the sign is checked again before the penalty or
    // reward is added. A start at minute 10 and a finish at 130 give 120 minutes, to which a
    // penalty of 60 seconds adds one.
    const duration = closed - opened + offset;
    return duration > 0 ? addPenaltyOrReward(duration, participant) : null;
  }
}

type ProgressTimes = Pick<
  ProgressRow,
  'participant_status' | 'official_time_millis' | 'current_race_time_millis' | 'race_order_segment_name'
>;

/** Returns the official time if it is known, otherwise the time from the gun. */
export function progressTimeOf(row: ProgressTimes): number | null {
  // A finisher who lacks a result gets null instead of a gun time, because the two kinds of time
  // cannot be compared.
  return lacksResult(row) ? null : (row.official_time_millis ?? row.current_race_time_millis);
}

/** Whether the participant finished without a reading at the start of the race-order segment. */
function lacksResult(row: ProgressTimes): boolean {
  const isFinisher = isFinishStatus(row.participant_status);
  // If the race has no race-order segment, the name is null and nobody lacks a result, so
  // finishers are ordered by the time from the gun.
  return isFinisher && row.race_order_segment_name !== null && row.official_time_millis === null;
}

/** If the segment end has no lap, the earliest reading on any lap counts. */
function segmentEnd(token: Segment['checkpoint_to'], segmentLap: Segment['lap_to']): ReadingPoint {
  const lapId = toFiniteNumberOrNull(segmentLap);
  return {
    // Stricter than the split points: if the segment names a lap, a reading without one does not
    // count.
    isReadBy: (checkpoint, lap) =>
      checkpoint === token && (lapId === null || toFiniteNumberOrNull(lap) === lapId),
  };
}

/**
 * Also rejects NaN and negative values, while 0 is a valid time for a start.
 */
function timeOrNull(time: number | null | undefined): number | null {
  return time != null && Number.isFinite(time) && time >= 0 ? time : null;
}

/**
 * Checkpoints missed on the way do not matter. With readings at the start and `km20` but none at
 * `km10`, the result is `km20`.
 */
function furthestSplit(checkpoints: readonly CheckpointSplit[]): CheckpointSplit | undefined {
  return checkpoints.findLast((split) => split.checkpoint_time_millis !== null);
}

function positionChangeOf(checkpoints: readonly CheckpointSplit[]): number | null {
  // Unranked splits drop out, so the last two ranks need not come from neighbouring checkpoints.
  // Ranks 1, 3, 1 give 3 - 1 = 2 places gained, and a loss is negative.
  const ranks = checkpoints.flatMap((split) => split.checkpoint_rank ?? []);
  return ranks.length < 2 ? null : ranks.at(-2)! - ranks.at(-1)!;
}

/**
 * Rows that tie on progress are ordered by bib, which does not affect their shared position.
 */
function compareSortKeys(a: SortKey, b: SortKey): number {
  return compareProgress(a, b) || byBib(a, b);
}

/**
 * Those still racing or finished come first, then those on the higher lap, then those who do not
 * lack a result, and only then the faster time. Plain subtraction of two infinite times would give
 * NaN, hence `compareNumbers`.
 */
function compareProgress(a: SortKey, b: SortKey): number {
  return (
    Number(b.isInRace) - Number(a.isInRace) ||
    b.lapId - a.lapId ||
    Number(a.lacksResult) - Number(b.lacksResult) ||
    compareNumbers(a.time, b.time)
  );
}

function gapBetween(own: SortKey, leader: SortKey): number | null {
  // Times at different laps cover different distances, so their difference would mean nothing.
  const isComparable = own.lapId === leader.lapId && own.time !== Infinity && leader.time !== Infinity;
  // An unranked contender can be ahead of the leader. The gap is then 0 instead of negative.
  return isComparable ? Math.max(0, own.time - leader.time) : null;
}
