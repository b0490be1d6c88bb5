/*
 * Turns the settings, participants and passings of a race into ordered result rows with times,
 * paces and ranks overall, by group and by segment. The builder keeps its working state between
 * builds and starts afresh only if the settings key or the use of several groups changes. An
 * update first finds out whose data changed, times those contenders again and places them in the
 * standings. The standings then report whose rank moved, and ranks are written into the rows last.
 * Requests for single segments read the same state, so they reflect the last build.
 */
import type { Passing, Race, RaceRankings, Segment } from '../generated/records';
import { OUT_OF_RACE_STATUSES } from '../rules/statuses';
import {
  addPenaltyOrReward,
  createGenderNormalizer,
  groupIdsOf,
  type EventForRace,
  type OriginFields,
  type ParticipantFields,
  type ResultParticipant,
} from './builderPrimitives';
import {
  groupRankingExclusions,
  isRankedInScope,
  rankingsOf,
  ScopePartitions,
  type RankingExclusions,
} from './competitionRanking';
import { Contenders } from './contenders';
import { GroupStanding } from './groupStanding';
import { formatSegmentPace } from './pace';
import { readRaceSettings, type RaceSettings } from './raceSettings';
import { byBib, hasMultiGroupRankingData, isFinishStatus, normalizeStatusKey } from './resultRows';
import { SegmentClock, type SegmentInterval } from './segmentTimes';
import { Standing } from './standing';

export interface SegmentTime {
  segment_token: string | null;
  name: string | null;
  order: number | null;
  /**
   * True for the segment that ranks this participant's group, which may differ from the segment
   * flagged as race-order in the event.
   */
  race_order_segment: boolean;
  /**
   * Does not include penalty or reward, unlike the race time in the row. Null if there is no time
   * above zero.
   */
  segment_time_millis: number | null;
  segment_pace: string | null;
  /**
   * Null for anyone who is not ranked on segments, and also if the times were requested without
   * ranks.
   */
  segment_rank: number | null;
  start_timestamp: string | null;
  end_timestamp: string | null;
}

export interface ClassicalResultRow extends ParticipantFields, OriginFields {
  gender: string;
  /** Time over the race-order segment, including penalty or reward. */
  race_time_millis: number | null;
  /**
   * Calculated from the race time after penalty or reward.
   */
  pace: string | null;
  /** Time over the segment that ranks the participant's group. */
  group_race_time_millis: number | null;
  /**
   * Falls back to the pace of the race if there is none for the group's segment.
   */
  group_pace: string | null;
  group_race_order_segment_token: string | null;
  group_race_order_segment_name: string | null;
  /**
   * True if the group is ranked by a segment of its own instead of the race's.
   */
  race_order_override_applied: boolean;
  rankings: RaceRankings;
  segments: SegmentTime[];
}

/**
 * Each input may be missing. Without an event or readable race settings there are no rows; missing
 * lists count as empty.
 */
export interface RaceResultInputs {
  event: EventForRace | null | undefined;
  race_token: string | null | undefined;
  participants: readonly ResultParticipant[] | null | undefined;
  passings: readonly Passing[] | null | undefined;
}

/** Returns a row for every participant who has started. For repeated builds, use a `RaceResultsBuilder`. */
export function buildRaceResults(inputs: RaceResultInputs): ClassicalResultRow[] {
  return new RaceResultsBuilder().build(inputs);
}

/**
 * Each build updates only what changed since the last build, and unchanged rows stay the same objects. A changed record
 * must therefore be a new object.
 */
export class RaceResultsBuilder {
  private results: ClassicalResults | null = null;

  /**
   * `listed` selects the segments that each row contains. The selection must include all segments that are used for
   * ranking.
   */
  constructor(
    private readonly listed: (segments: Segment[], race: Race) => Segment[] = (segments) => segments,
  ) {}

  build({ event, race_token, participants, passings }: RaceResultInputs): ClassicalResultRow[] {
    const settings = readRaceSettings(event, race_token);
    if (!event || !settings) return [];
    const ranksAllGroups = hasMultiGroupRankingData(participants, event);
    // Compares keys and not objects, so a new but equal event keeps the state. The state reads
    // groups, gender mapping and exclusions from the event just once, so a change to any of them
    // has to change the key. On the first build the left side is true, so the right side is not
    // evaluated on null.
    if (settings.key !== this.results?.settings.key || ranksAllGroups !== this.results.ranksAllGroups) {
      this.results = new ClassicalResults(
        settings,
        this.listed(settings.segments, settings.race),
        event,
        ranksAllGroups,
      );
    }
    return this.results.update(participants ?? [], passings ?? []);
  }

  /** Returns the times as of the last build. Ranks are calculated only on request, because this is slower. */
  segmentsOf(participant_token: string | null | undefined, { hasRanks = false } = {}): SegmentTime[] {
    // Gives an empty list before the first build.
    return this.results?.segmentsOf(participant_token, hasRanks) ?? [];
  }
}

/** Create a new object when the race's settings change. */
class ClassicalResults {
  /**
   * Gives each participant a number, which is the index into rows, the standings and the flags in
   * update.
   */
  private readonly contenders = new Contenders();
  private readonly clock: SegmentClock;
  private readonly normalizeGender: (gender: unknown) => string;
  private readonly partitions: ScopePartitions;
  private readonly exclusions: RankingExclusions;
  /**
   * Holds the race time of each finisher once and ranks it in several scopes, such as overall,
   * gender and club.
   */
  private readonly standing = new Standing(ScopePartitions.count);
  /**
   * One per listed segment, in the same order as the segments of a row, so one index serves both.
   */
  private readonly segmentStandings: Standing[];
  private readonly groupStanding: GroupStanding;
  /** By contender number. Undefined for participants who have not started. */
  private readonly rows: (ClassicalResultRow | undefined)[] = [];

  constructor(
    readonly settings: RaceSettings,
    private readonly listed: readonly Segment[],
    event: EventForRace,
    readonly ranksAllGroups: boolean,
  ) {
    // The clock gets all segments of the race and not only the listed ones, because segmentsOf can
    // be asked for the others. It shares the contenders, whose numbers it uses.
    this.clock = new SegmentClock(settings.start, settings.segments, this.contenders);
    this.normalizeGender = createGenderNormalizer(event);
    this.partitions = new ScopePartitions(event);
    this.exclusions = groupRankingExclusions(event);
    this.segmentStandings = listed.map(() => new Standing());
    this.groupStanding = new GroupStanding(event.groups ?? [], ranksAllGroups);
  }

  update(participants: readonly ResultParticipant[], passings: readonly Passing[]): ClassicalResultRow[] {
    // Starts with the contenders whose record changed. The clock then adds those whose readings
    // changed, so the set is complete only after both calls.
    const fresh = new Set(this.contenders.update(participants));
    this.clock.update(passings, fresh);
    // Must come before any contender is placed, because new participants may have raised the
    // count.
    for (const standing of [this.standing, ...this.segmentStandings])
      standing.makeRoom(this.contenders.count);
    fresh.forEach((contender) => this.updateContender(contender));

    // Several standings can report the same contender. Collecting flags first means that each row
    // is replaced at most once per update.
    const isReranked = new Uint8Array(this.contenders.count);
    const onChange = (contender: number) => void (isReranked[contender] = 1);
    this.standing.update(onChange);
    for (const standing of this.segmentStandings) standing.update(onChange);
    // Needs the updated overall standing, and the group standing in turn needs this order.
    const inOrder = this.contendersInOrder();
    this.groupStanding.update(inOrder, onChange);

    // A new row has no ranks yet, and no standing reports it if its rank happens to be the same as
    // before. So all new rows are filled in, whether or not a rank moved.
    fresh.forEach((contender) => this.writeRanks(contender));
    // Expects that the standings report only contenders that have a row, because the row is
    // copied.
    isReranked.forEach((isStale, contender) => isStale && this.replaceRanks(contender));
    // Rows are looked up only now, since the step above may have put new objects in their place.
    return inOrder.map((contender) => this.rows[contender]!);
  }

  segmentsOf(participant_token: string | null | undefined, hasRanks: boolean): SegmentTime[] {
    const { listed, records } = this.contenders;
    const contender = this.contenders.numberOf(participant_token);
    const participant = records[contender];
    // Participants without a record or a row, such as those who have not started, have no times.
    if (!participant || !this.rows[contender]) return [];
    const { segments } = this.settings;
    const times = this.timesOver(segments, contender, participant);
    if (!hasRanks || !this.isRankedOnSegments(contender)) return times;

    // Counts the faster contenders for each segment. With times of 30, 20, 20 and 40 minutes, the
    // counts are 2, 0, 0 and 3, so the ranks are 3, 1, 1 and 4. This goes through all contenders
    // for a single answer, which is why it happens only on request.
    const faster = new Int32Array(segments.length);
    for (const other of listed) {
      if (!this.isRankedOnSegments(other)) continue;
      this.intervalsOver(segments, other, records[other]!).forEach(({ millis }, index) => {
        // Times of zero or less do not count as faster. If this participant has no time, null
        // compares as 0, so nothing is counted either.
        if (millis !== null && millis > 0 && millis < times[index]!.segment_time_millis!) faster[index]! += 1;
      });
    }
    return times.map((time, index) => ({
      ...time,
      segment_rank: time.segment_time_millis === null ? null : faster[index]! + 1,
    }));
  }

  /**
   * Leaves out the formatting of paces, which a comparison with every other contender does not
   * need.
   */
  private intervalsOver(segments: readonly Segment[], contender: number, participant: ResultParticipant) {
    const { differenceSeconds } = this.settings.timingOfGroup(participant.group_id);
    const start = this.clock.startOf(participant);
    return segments.map((segment) => this.clock.intervalOver(segment, contender, start, differenceSeconds));
  }

  private timesOver(segments: readonly Segment[], contender: number, participant: ResultParticipant) {
    // The wave offset and the ranking segment both come from the main group, not from the other
    // groups of the participant.
    const { rankingSegment, differenceSeconds } = this.settings.timingOfGroup(participant.group_id);
    const start = this.clock.startOf(participant);
    return segments.map((segment) =>
      segmentTime(
        segment,
        this.clock.intervalOver(segment, contender, start, differenceSeconds),
        rankingSegment,
      ),
    );
  }

  private updateContender(contender: number): void {
    const participant = this.contenders.records[contender];
    // Undefined if the participant has been removed or has not started. The calls below then take
    // the contender out of the standings.
    const row = participant && isInResults(participant) ? this.time(contender, participant) : undefined;
    const finisher = row && isFinishStatus(row.participant_status) ? row : undefined;
    // Has to be stored before isRankedOnSegments is called, because that reads the row from here.
    this.rows[contender] = row;
    // Anyone but a finisher is placed with null, which means no rank. Someone still racing can
    // therefore have a race time in the row without being ranked.
    this.standing.place(
      contender,
      finisher?.race_time_millis ?? null,
      finisher && this.partitions.of(finisher),
    );
    // These are the plain segment times, so a penalty moves the overall rank but not a segment
    // rank.
    const onSegments = this.isRankedOnSegments(contender) ? finisher?.segments : undefined;
    this.segmentStandings.forEach((standing, index) => {
      standing.place(contender, onSegments?.[index]!.segment_time_millis ?? null);
    });
    if (!row || !(finisher || hasCompletedGroupSegment(row))) return this.groupStanding.remove(contender);
    // The main group is ranked by its own segment and any other group by the race time. With 50
    // minutes to half way and 120 in total, a member of Half and Club counts with 50 in Half and
    // 120 in Club. Someone still racing has no time for the other groups.
    this.groupStanding.place(contender, row, (isPrimary) =>
      isPrimary ? row.group_race_time_millis : finisher?.race_time_millis,
    );
  }

  /** Finishers whose group is excluded from the overall ranking are also excluded from segment rankings. */
  private isRankedOnSegments(contender: number): boolean {
    const row = this.rows[contender];
    if (!row || !isFinishStatus(row.participant_status)) return false;
    return isRankedInScope(row, 'OVERALL', this.exclusions);
  }

  /** Returns finishers by time, then participants without a ranked time, then participants who are out of the race. */
  private contendersInOrder(): number[] {
    const { places, listed } = this.contenders;
    // Equal times are ordered by bib and then by position in the participant list, so the order
    // does not depend on earlier builds.
    const ranked = this.standing.inOrder(
      (a, b) => byBib(this.rows[a]!, this.rows[b]!) || places[a]! - places[b]!,
    );
    // Keeps the order of the participant list, even if some of them have a race time.
    const others = listed.filter((contender) => this.rows[contender] && !this.standing.has(contender));
    const isOut = (contender: number) => OUT_OF_RACE.has(this.rows[contender]!.participant_status);
    return [...ranked, ...others.filter((contender) => !isOut(contender)), ...others.filter(isOut)];
  }

  /** Modifies a new row in place, because no caller has it yet. */
  private writeRanks(contender: number): void {
    const row = this.rows[contender];
    if (!row) return;
    row.rankings = rankingsOf(contender, this.standing, this.groupStanding);
    row.segments.forEach((segment, index) => {
      segment.segment_rank = this.segmentStandings[index]!.rankOf(contender);
    });
  }

  /** Replaces the row, because callers may still use the old one. */
  private replaceRanks(contender: number): void {
    const row = { ...this.rows[contender]! };
    row.rankings = rankingsOf(contender, this.standing, this.groupStanding);
    row.segments = row.segments.map((segment, index) => {
      const rank = this.segmentStandings[index]!.rankOf(contender);
      // Old and new row share this segment object, so it must not be modified once a caller has
      // it.
      if (segment.segment_rank === rank) return segment;
      const replaced = { ...segment };
      replaced.segment_rank = rank;
      return replaced;
    });
    this.rows[contender] = row;
  }

  private time(contender: number, participant: ResultParticipant): ClassicalResultRow {
    const { settings } = this;
    const timing = settings.timingOfGroup(participant.group_id);
    const segments = this.timesOver(this.listed, contender, participant);
    // Looks the segment up by identity among the listed ones. A segment that is not listed gives
    // index -1, no entry and thus a null time, so nobody could be ranked by it. Penalty or reward
    // is added here, on a separate value, and the segment entry keeps the plain time.
    const timeOver = (segment: Segment | undefined) => {
      const entry = segment && segments[this.listed.indexOf(segment)];
      return entry ? addPenaltyOrReward(entry.segment_time_millis, participant) : null;
    };
    const raceTime = timeOver(settings.raceOrderSegment);
    const pace = formatSegmentPace(settings.raceOrderSegment, raceTime);
    const groupTime = timeOver(timing.rankingSegment);

    // The group time falls back to the race time if the participant has none over the group's
    // segment. The rankings are a placeholder until writeRanks runs at the end of the update.
    return {
      bib: participant.bib,
      chip: participant.chip,
      name: participant.name,
      lastname: participant.lastname,
      gender: this.normalizeGender(participant.gender),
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
      participant_status: participant.status,
      participant_token: participant.participant_token,
      race_time_millis: raceTime,
      pace,
      group_race_time_millis: groupTime ?? raceTime,
      group_pace: formatSegmentPace(timing.rankingSegment, groupTime) ?? pace,
      group_race_order_segment_token: timing.rankingSegment?.segment_token ?? null,
      group_race_order_segment_name: timing.rankingSegment?.name ?? null,
      race_order_override_applied: timing.isOverride,
      rankings: NO_RANKINGS,
      segments,
      individual_start_time: participant.individual_start_time ?? null,
    };
  }
}

/**
 * Shared by all new rows, so it must be replaced as a whole and not written to.
 */
const NO_RANKINGS: RaceRankings = {};

function segmentTime(
  segment: Segment,
  { start_timestamp, end_timestamp, millis }: SegmentInterval,
  rankingSegment: Segment | undefined,
): SegmentTime {
  // Readings in the wrong order or at the same moment give no time: a segment entered at 10 and
  // left at 5 would be -5 minutes. The timestamps are still returned.
  const time = millis !== null && millis > 0 ? millis : null;
  return {
    segment_token: segment.segment_token ?? null,
    name: segment.name ?? null,
    order: segment.order ?? null,
    race_order_segment: segment === rankingSegment,
    segment_time_millis: time,
    segment_pace: formatSegmentPace(segment, time),
    segment_rank: null,
    start_timestamp,
    end_timestamp,
  };
}

/**
 * Whether the participant has completed their group's own ranking segment, for example the bike leg of a triathlon.
 * They are then ranked in their group, even if they are still racing.
 */
function hasCompletedGroupSegment(row: ClassicalResultRow): boolean {
  // Finishers are handled by the caller, so only those still racing matter here. Someone who gave
  // up after completing the segment is not ranked.
  if (!row.race_order_override_applied || normalizeStatusKey(row.participant_status) !== 'IN_RACE')
    return false;
  // In a row this flag marks the group's ranking segment, so no lookup in the settings is needed.
  return row.segments.some((segment) => segment.race_order_segment && segment.segment_time_millis !== null);
}

/**
 * A set of unknown accepts a status of whatever type, including a missing one.
 */
const OUT_OF_RACE: ReadonlySet<unknown> = new Set([...OUT_OF_RACE_STATUSES, 'NOT_STARTED']);

/**
 * The status is normalized first, so " not_started " is left out as well. A participant without a
 * status still gets a row.
 */
function isInResults(participant: ResultParticipant): boolean {
  return normalizeStatusKey(participant.status) !== 'NOT_STARTED';
}
