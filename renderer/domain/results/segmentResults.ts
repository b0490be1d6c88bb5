/*
 * Computes how long each participant took over one segment, and sorts and ranks the results.
 * `SegmentResultsBuilder` finds the segment and the race start, and keeps a `SegmentTimes` for as
 * long as these and the groups stay the same. `SegmentTimes` then recalculates only the rows of
 * changed contenders, sorts all rows again and assigns the ranks. Contenders are numbers that
 * index the records, passings, places and rows alike, so these lists must stay in step.
 */
import { wallClockMillis } from '../formats/wallClock';
import type { Passing, Segment } from '../generated/records';
import { CHECKPOINT_TOKEN } from '../rules/domainConstants';
import { getGroupOffsetMillisForInterval } from '../rules/raceTimeCalculation';
import {
  getRaceStartDate,
  groupIdsOf,
  groupTimeDifferenceSeconds,
  participantStartMillis,
  sortByInstant,
  type EventForRace,
  type ParticipantFields,
  type ResultParticipant,
} from './builderPrimitives';
import { groupRankingExclusions, isRankedInScope, type RankingExclusions } from './competitionRanking';
import { Contenders } from './contenders';
import { ParticipantPassings } from './participantPassings';
import { formatSegmentPace } from './pace';
import { byBib, compareNumbers, placesInOrder } from './resultRows';

export interface RaceSegmentPassing extends ParticipantFields {
  __typename: 'RaceSegmentPassing';
  /** Does not include penalty or reward. Negative if the participant crossed the end before the start. */
  segment_time_millis: number | null;
  /**
   * Null for participants who have not finished, even if they have a time.
   */
  pace: string | null;
  /** Rank among the finishers. Equal times share a rank. */
  rank: number | null;
}

export interface SegmentResults {
  description: 'SUCCESS' | 'SegmentNotFound' | 'RaceNotFound' | 'PassingsNotFound';
  segment_passings?: RaceSegmentPassing[];
}

export interface SegmentResultInputs {
  event: EventForRace | null | undefined;
  segment_token: string | null | undefined;
  passings: readonly Passing[] | null | undefined;
  participants: readonly ResultParticipant[] | null | undefined;
}

/**
 * Returns a row for every participant who has a valid passing at either end of the segment. For repeated builds, use a
 * `SegmentResultsBuilder`.
 */
export function buildSegmentResults(inputs: SegmentResultInputs): SegmentResults {
  return new SegmentResultsBuilder().build(inputs);
}

/**
 * Each build updates only participants whose passings or record changed. A changed record must therefore be a new
 * object.
 */
export class SegmentResultsBuilder {
  /**
   * Identifies the settings from which `times` was built.
   */
  private key = '';
  private times: SegmentTimes | null = null;

  build({ event, segment_token, passings, participants }: SegmentResultInputs): SegmentResults {
    const segment = event?.segments?.find((candidate) => candidate.segment_token === segment_token);
    if (!event || !segment) return { description: 'SegmentNotFound' };
    const raceStart = getRaceStartDate(event, segment.race_token);
    if (raceStart === null) return { description: 'RaceNotFound' };

    // The groups are part of the key because they supply both the time differences and the ranking
    // exclusions. Participants and passings are left out, because `update` detects their changes
    // itself.
    const key = JSON.stringify([segment, raceStart, event.groups]);
    if (!this.times || key !== this.key) this.times = new SegmentTimes(segment, raceStart, event);
    this.key = key;
    const rows = this.times.update(participants ?? [], passings ?? []);
    return rows.length > 0
      ? { description: 'SUCCESS', segment_passings: rows }
      : { description: 'PassingsNotFound' };
  }
}

class SegmentTimes {
  private readonly contenders = new Contenders();
  private readonly passings: ParticipantPassings;
  private readonly exclusions: RankingExclusions;
  /**
   * Indexed by contender. An undefined entry means that the contender has no row.
   */
  private readonly rows: (RaceSegmentPassing | undefined)[] = [];
  /**
   * The contenders that have a row, in the order of the last build.
   */
  private ordered: number[] = [];

  constructor(
    private readonly segment: Segment,
    private readonly raceStart: number,
    private readonly event: EventForRace,
  ) {
    // Only passings at either end of this segment, in its own race, are kept.
    this.passings = new ParticipantPassings(
      this.contenders,
      (passing) =>
        passing.race_token === segment.race_token && (this.isOpening(passing) || this.isClosing(passing)),
    );
    this.exclusions = groupRankingExclusions(event);
  }

  update(participants: readonly ResultParticipant[], passings: readonly Passing[]): RaceSegmentPassing[] {
    const replaced = this.contenders.update(participants);
    const changed = new Set([...replaced, ...this.passings.update(passings)]);
    // A contender who lost their record or passings gets undefined here, which removes the old
    // row.
    for (const contender of changed) this.rows[contender] = this.time(contender);

    // Changed contenders are taken out and then added again if they still have a row, so nobody is
    // listed twice.
    const staying = this.ordered.filter((contender) => !changed.has(contender));
    const fresh = [...changed].filter((contender) => this.rows[contender]);
    this.ordered = [...staying, ...fresh].sort((a, b) => this.compare(a, b));
    const rows = this.ordered.map((contender) => this.rows[contender]!);
    // Excluded participants keep their place in the list but use up no rank. If an excluded
    // participant leads with 20 minutes, times of 30, 30 and 31 still get ranks 1, 1 and 3.
    const isRanked = (row: RaceSegmentPassing) =>
      sortKeyOf(row) !== null && isRankedInScope(row, 'OVERALL', this.exclusions);
    const ranks = placesInOrder(rows, isRanked, (a, b) => a.segment_time_millis! - b.segment_time_millis!);
    return this.ordered.map((contender, index) => {
      const [row, rank] = [rows[index]!, ranks[index]!];
      // Makes a copy only if the rank changed. Unchanged rows keep their identity, and rows
      // returned by earlier builds are not altered.
      if (row.rank !== rank) this.rows[contender] = { ...row, rank };
      return this.rows[contender]!;
    });
  }

  private compare(a: number, b: number): number {
    const [rowA, rowB] = [this.rows[a]!, this.rows[b]!];
    const { places } = this.passings;
    // Each step decides only if the previous one gives 0: finishers first, then shorter times,
    // then bibs, then the place from the passings. Rows without a usable time count as infinite
    // and so follow all timed finishers.
    return (
      Number(isFinisher(rowB)) - Number(isFinisher(rowA)) ||
      compareNumbers(sortKeyOf(rowA) ?? Infinity, sortKeyOf(rowB) ?? Infinity) ||
      byBib(rowA, rowB) ||
      places[a]! - places[b]!
    );
  }

  private isOpening(passing: Passing): boolean {
    const { checkpoint_from, lap_from } = this.segment;
    // A checkpoint can be crossed on several laps, so the lap must match too.
    return passing.checkpoint_token === checkpoint_from && passing.lap_id === lap_from;
  }

  private isClosing(passing: Passing): boolean {
    const { checkpoint_to, lap_to } = this.segment;
    return passing.checkpoint_token === checkpoint_to && passing.lap_id === lap_to;
  }

  private time(contender: number): RaceSegmentPassing | undefined {
    const participant = this.contenders.records[contender];
    const passings = this.passings.lists[contender];
    // A row needs both a known participant and at least one kept passing.
    if (!participant || !passings) return undefined;

    // Sorts a copy, so the stored list keeps its order.
    const time = this.timeBetween(participant, sortByInstant([...passings]));
    const row: RaceSegmentPassing = {
      __typename: 'RaceSegmentPassing',
      participant_token: participant.participant_token,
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
      custom_fields: participant.custom_fields,
      participant_status: participant.status,
      individual_start_time: participant.individual_start_time ?? null,
      segment_time_millis: time,
      pace: null,
      rank: null,
    };
    return isFinisher(row) ? { ...row, pace: formatSegmentPace(this.segment, time) } : row;
  }

  /**
   * Uses the earliest passing at each end, found independently of each other. An opening at minute
   * 20 and a closing at minute 10 therefore give minus 10 minutes.
   */
  private timeBetween(participant: ResultParticipant, passings: readonly Passing[]): number | null {
    const individualStartTime = participant.individual_start_time;
    const fromGun = this.segment.checkpoint_from === CHECKPOINT_TOKEN.GUNSHOT;
    const opening = fromGun ? undefined : passings.find((passing) => this.isOpening(passing));
    // From the gun there is no opening passing, so the individual start time or the race start is
    // used.
    const opened = fromGun
      ? participantStartMillis(this.raceStart, individualStartTime)
      : wallClockMillis(opening?.timestamp);
    const closed = wallClockMillis(passings.find((passing) => this.isClosing(passing))?.timestamp);
    // The participant still gets a row, but without a time.
    if (opened === null || closed === null) return null;

    const groupOffsetSec = groupTimeDifferenceSeconds(this.event.groups, participant.group_id);
    const offset = { groupOffsetSec, fromGun, fromPassing: opening, individualStartTime };
    // With a race start at 09:00, a closing at 09:30 and a group difference of -60 seconds, the
    // result is 29 minutes.
    return closed - opened + getGroupOffsetMillisForInterval(offset);
  }
}

function isFinisher(row: RaceSegmentPassing): boolean {
  return row.participant_status === 'FINISH';
}

function sortKeyOf(row: RaceSegmentPassing): number | null {
  const time = row.segment_time_millis;
  // Zero and negative times stay visible in the row, but they give no sort key and therefore no
  // rank.
  return isFinisher(row) && time !== null && time > 0 ? time : null;
}
