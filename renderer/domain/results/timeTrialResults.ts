/*
 * Builds the live standings of a time trial, with one row for each participant who could be timed.
 * The builder keeps its standings between calls and starts afresh when the race settings change.
 * An update retimes the participants whose record or passings changed, sorts everyone, and then
 * writes lap ranks, finisher rankings, gaps and positions. A contender number ties records,
 * passings and standings together. Rows that a caller already holds are copied before they are
 * written, so an unchanged row can be recognized by its identity.
 */
import { wallClockMillis } from '../formats/wallClock';
import type { Passing, Race, RaceRankings } from '../generated/records';
import { RACE_TIMING_FORMAT } from '../rules/domainConstants';
import { createTimeTrialClock, type TimeTrialClock } from '../rules/raceTimeCalculation';
import {
  createGenderNormalizer,
  getRaceStartDate,
  groupIdsOf,
  groupTimeDifferenceSeconds,
  type EventForRace,
  type OriginFields,
  type ParticipantFields,
  type ResultParticipant,
} from './builderPrimitives';
import type { RaceResultInputs } from './classicalResults';
import {
  emptyRankings,
  groupRankingExclusions,
  isRankedInScope,
  isSameRankings,
  rankRowsByScopes,
  type RankingExclusions,
} from './competitionRanking';
import { Contenders } from './contenders';
import { ParticipantPassings } from './participantPassings';
import { LapStanding } from './lapStanding';
import {
  byBib,
  compareNumbers,
  hasCheckeredFlag,
  isOutOfRaceStatus,
  isPositive,
  placesInOrder,
} from './resultRows';
import { readTimeTrialCourse, type TimeTrialCourse } from './timeTrialCourse';
import {
  lapCountsOf,
  lapsBehind,
  openLapSectorOf,
  timeTrialMillisBetween,
  type LapCounts,
} from './timeTrialGaps';
import { buildTimeTrialLaps, closesLap, pausedMillisAt, type TimeTrialLap } from './timeTrialLaps';

export interface TimeTrialResultRow extends ParticipantFields, OriginFields {
  gender: string;
  target_laps: number | null;
  completed_laps_count: number;
  /** The highest lap with a reading, even if the lap is still open. */
  current_lap: number | null;
  virtual_lap: number | null;
  /**
   * The greater of the completed laps and the highest lap with a reading. Null if both are 0.
   */
  progress_lap: number | null;
  last_lap_time_millis: number | null;
  /** Race time at the last reading that counts. This reading can be in the middle of a lap. */
  total_elapsed_time_millis: number | null;
  fastest_lap_no: number | null;
  fastest_lap_millis: number | null;
  laps: TimeTrialLap[];
  rankings: RaceRankings;
  /**
   * Position in the live standings. Equal results share a position. Unlike `rankings`, this includes participants who
   * are still racing.
   */
  position: number | null;
  /**
   * Laps behind the leading lap count, and 0 for anyone level with it or beyond it.
   */
  tt_gap_laps: number | null;
  /**
   * Set only for rows on the leading lap, because a time gap across different laps would mislead.
   */
  tt_gap_millis: number | null;
  /**
   * Null instead of 0 if the row ahead is on the same lap. In that case `tt_interval_millis` holds
   * the difference.
   */
  tt_interval_laps: number | null;
  tt_interval_millis: number | null;
}

export interface TimeTrialResults {
  description: 'SUCCESS' | 'RaceNotFound' | 'RaceIsNotTimeTrial' | 'PassingsNotFound';
  time_visualization?: TimeTrialResultRow[];
}

/** Returns a row for every participant who has valid passings. For repeated builds, use a `TimeTrialResultsBuilder`. */
export function buildTTRaceResults(inputs: RaceResultInputs): TimeTrialResults {
  return new TimeTrialResultsBuilder().build(inputs);
}

/**
 * Each build updates only participants whose passings or record changed, and unchanged rows stay the same objects. A
 * changed record must therefore be a new object.
 */
export class TimeTrialResultsBuilder {
  /**
   * Holds the standings for one set of race settings. A builder that alternates between two races
   * would rebuild everything on each call.
   */
  private standings: TimeTrialStandings | null = null;

  build({ event, race_token, participants, passings }: RaceResultInputs): TimeTrialResults {
    const race = event?.races?.find((candidate) => candidate.race_token === race_token);
    if (!event || !race || getRaceStartDate(event, race_token) === null)
      return { description: 'RaceNotFound' };
    if (race.timing_format !== RACE_TIMING_FORMAT.TIME_TRIAL) return { description: 'RaceIsNotTimeTrial' };

    // The key compares content, so a new event object with the same settings keeps the standings
    // and their rows.
    const key = settingsKey(event, race);
    if (key !== this.standings?.key) this.standings = new TimeTrialStandings(key, event, race);
    const rows = this.standings.update(participants ?? [], passings ?? []);
    return rows.length > 0
      ? { description: 'SUCCESS', time_visualization: rows }
      : { description: 'PassingsNotFound' };
  }
}

/** Returns a key that changes with everything that affects the results, except participants and passings. */
function settingsKey(event: EventForRace, { course: _, ...race }: Race): string {
  return JSON.stringify([race, event.checkpoints, event.groups, event.gender_mapping]);
}

interface Standing extends LapCounts {
  /**
   * Index of the participant in the contenders' records, in the passing lists and in `current`.
   */
  contender: number;
  row: TimeTrialResultRow;
  /** Whether a caller already has this row. If so, the row must be replaced instead of modified. */
  isHandedOut: boolean;
  /**
   * Participants who are out stay in the results but sort last and get no lap rank or position.
   */
  isOut: boolean;
  /**
   * False if the participant's group is excluded from the overall ranking. These participants do not take up a
   * position.
   */
  isRanked: boolean;
  openSector: number;
  /**
   * How many milliseconds into a pause the last reading was. Decides the order of participants whose times are equal
   * because the clock was paused.
   */
  pausedMillis: number;
}

/** Create a new object when the race's settings change. */
class TimeTrialStandings {
  private readonly contenders = new Contenders();
  /**
   * Shares `contenders` so that both use the same numbers. `contenders` must be declared first,
   * because fields are initialized in order.
   */
  private readonly passings = new ParticipantPassings(this.contenders);
  private readonly normalizeGender: (gender: unknown) => string;
  private readonly course: TimeTrialCourse;
  private readonly exclusions: RankingExclusions;
  private readonly clock: TimeTrialClock;
  /**
   * Indexed by contender number. Undefined for a contender who has no row.
   */
  private readonly current: (Standing | undefined)[] = [];
  private ordered: Standing[] = [];
  /**
   * Standings per lap number. An entry remains when its last participant leaves the lap.
   */
  private readonly laps = new Map<number, LapStanding>();

  constructor(
    readonly key: string,
    private readonly event: EventForRace,
    private readonly race: Race,
  ) {
    this.normalizeGender = createGenderNormalizer(event);
    this.course = readTimeTrialCourse(event, race);
    this.exclusions = groupRankingExclusions(event);
    // Belongs to the race and not to a participant. `placeOnLaps` uses it to find how far into a
    // pause a lap was closed.
    this.clock = createTimeTrialClock({ race });
  }

  /**
   * The order of steps matters. Contenders are updated before passings, which refer to their
   * numbers, and everyone is placed on laps before any lap is ranked. Finisher rankings, gaps and
   * positions read `ordered`, so they follow the sort.
   */
  update(participants: readonly ResultParticipant[], passings: readonly Passing[]): TimeTrialResultRow[] {
    const replaced = this.contenders.update(participants);
    const changed = new Set([...replaced, ...this.passings.update(passings)]);
    for (const contender of changed) {
      const before = this.current[contender];
      const now = this.time(contender);
      this.current[contender] = now;
      // Needs the laps from before the change as well, so that the contender can be taken off laps
      // that no longer exist.
      this.placeOnLaps(contender, before?.row.laps ?? [], now);
    }

    // Sorting is fast here, because most entries are already in order.
    const staying = this.ordered.filter((standing) => this.current[standing.contender] === standing);
    const fresh = [...changed].flatMap((contender) => this.current[contender] ?? []);
    this.ordered = [...staying, ...fresh].sort(
      (a, b) => compareStandings(a, b) || this.compareTies(a.contender, b.contender),
    );
    this.rankLaps(changed);
    this.rankFinishers();
    this.writeGaps();
    this.writePositions();
    // Set after the last write, so that rows created during this update could be modified
    // directly. From now on, they are copied first.
    for (const standing of this.ordered) standing.isHandedOut = true;
    return this.ordered.map((standing) => standing.row);
  }

  private compareTies(a: number, b: number): number {
    const { records } = this.contenders;
    // Bib numbers decide first, then the places kept with the passings. This settles the order of
    // rows but does not break a tie in rank.
    return byBib(records[a]!, records[b]!) || this.passings.places[a]! - this.passings.places[b]!;
  }

  private placeOnLaps(contender: number, before: readonly TimeTrialLap[], now: Standing | undefined): void {
    const laps = now?.row.laps ?? [];
    const hasPlaces = now?.isRanked && !now.isOut;
    const lapNumbers = new Set(laps.map((lap) => lap.lap_no));
    // If a removed passing takes a rider from laps 1 to 3 down to laps 1 and 2, the place on lap 3
    // is cleared.
    for (const { lap_no } of before)
      if (!lapNumbers.has(lap_no)) this.laps.get(lap_no)!.place(contender, null);
    for (const { lap_no, accumulated_time_millis: time, close_timestamp } of laps) {
      // The entry is created even for a lap without a usable time, because `writeLapRanks` expects
      // to find one for every lap of a row.
      const lap = this.laps.get(lap_no) ?? new LapStanding();
      const pausedMillis = pausedMillisAt(this.clock, wallClockMillis(close_timestamp));
      // A null time means no place. This applies to open laps, to riders who are out and to groups
      // excluded from the overall ranking.
      lap.place(contender, hasPlaces && time !== null && time > 0 ? time : null, pausedMillis);
      this.laps.set(lap_no, lap);
    }
  }

  private rankLaps(changed: ReadonlySet<number>): void {
    // Changed contenders are always included, because their new rows have no ranks yet. The laps
    // then report others whose rank or gaps moved because of them.
    const reranked = new Set(changed);
    for (const lap of this.laps.values()) {
      lap.update(
        (a, b) => this.compareTies(a, b),
        (contender) => reranked.add(contender),
      );
    }
    for (const contender of reranked) this.writeLapRanks(this.current[contender]);
  }

  private writeLapRanks(standing: Standing | undefined): void {
    let previousRank: number | null = null;
    standing?.row.laps.forEach((lap, index) => {
      const { lap_rank, interval_millis, gap_millis } = this.laps
        .get(lap.lap_no)!
        .ranksOf(standing.contender);
      // Ranks 3 and then 1 give "+2". The first ranked lap has nothing to compare with and gives
      // "=".
      const position_change =
        lap_rank === null ? null : formatPositionChange((previousRank ?? lap_rank) - lap_rank);
      // Keeps the last known rank across a lap without one, so the next ranked lap is compared
      // with that.
      previousRank = lap_rank ?? previousRank;
      const isSame =
        lap.lap_rank === lap_rank &&
        lap.interval_millis === interval_millis &&
        lap.gap_millis === gap_millis &&
        lap.position_change === position_change;
      if (isSame) return;
      // The lap is replaced and not modified, because `writableRow` copies the array but not the
      // laps in it, which an earlier result may still share.
      this.writableRow(standing).laps[index] = {
        ...lap,
        lap_rank,
        interval_millis,
        gap_millis,
        position_change,
      };
    });
  }

  private rankFinishers(): void {
    const finishers = this.ordered.filter(
      ({ row }) => row.participant_status === 'FINISH' && row.total_elapsed_time_millis !== null,
    );
    let place = 0;
    const competitors = finishers.map((standing, index) => {
      const before = finishers[index - 1];
      // Places increase by one for each distinct result, so two riders tied ahead of a third have
      // places 1, 1, 2. `rankRowsByScopes` turns these into ranks 1, 1, 3.
      if (!before || compareProgress(before, standing) !== 0) place += 1;
      const { participant_token, gender, age_group, club, city, country, team, group_id, group_ids } =
        standing.row;
      const fields = { participant_token, gender, age_group, club, city, country, team, group_id, group_ids };
      // Rankings go into a separate object first, so that a row is written only if its rankings
      // differ.
      return { ...fields, place, rankings: emptyRankings() };
    });
    rankRowsByScopes(competitors, 'place', this.event, { includeGroupRank: true });
    finishers.forEach((standing, index) => {
      const { rankings } = competitors[index]!;
      if (!isSameRankings(standing.row.rankings, rankings)) this.writableRow(standing).rankings = rankings;
    });
  }

  private writeGaps(): void {
    const inRace = this.ordered.filter((standing) => !standing.isOut && standing.isRanked);
    // If nobody ranked is still in the race, everyone is a candidate, so that gaps can still be
    // calculated.
    const candidates = inRace.length > 0 ? inRace : this.ordered;
    const leading: LapCounts = {
      progressLaps: greatest(candidates.map((standing) => standing.progressLaps)),
      completedLaps: greatest(candidates.map((standing) => standing.completedLaps)),
    };
    const isLeading = (standing: Standing) => lapsBehind(standing, leading) === 0;
    // The first standing on the leading lap that has a time. Since `ordered` is sorted, this is
    // the best placed one.
    const reference = candidates.find(
      (standing) => isLeading(standing) && standing.row.total_elapsed_time_millis,
    );

    this.ordered.forEach((standing, index) => {
      const { row } = standing;
      const before = this.ordered[index - 1];
      // Compared with the row directly above, whoever that is. It can be negative when a rider who
      // is out follows one with fewer laps, and then neither interval is set.
      const intervalLaps = before ? lapsBehind(standing, before) : 0;
      // An excluded guest with 3 laps against a leading count of 2 would be at -1, so the value is
      // held at 0.
      const tt_gap_laps = Math.max(0, lapsBehind(standing, leading));
      const tt_gap_millis = isLeading(standing) ? millisBehind(standing, reference) : null;
      const tt_interval_laps = intervalLaps > 0 ? intervalLaps : null;
      const tt_interval_millis = intervalLaps === 0 ? millisBehind(standing, before) : null;
      const isSame =
        row.tt_gap_laps === tt_gap_laps &&
        row.tt_gap_millis === tt_gap_millis &&
        row.tt_interval_laps === tt_interval_laps &&
        row.tt_interval_millis === tt_interval_millis;
      // Returning here keeps the row object the same if nothing changed.
      if (isSame) return;
      Object.assign(this.writableRow(standing), {
        tt_gap_laps,
        tt_gap_millis,
        tt_interval_laps,
        tt_interval_millis,
      });
    });
  }

  private writePositions(): void {
    const isRanked = (standing: Standing) => !standing.isOut && standing.isRanked;
    // Two riders tied for second share position 2, and the next one gets 4.
    placesInOrder(this.ordered, isRanked, compareProgress).forEach((position, index) => {
      const standing = this.ordered[index]!;
      if (standing.row.position !== position) this.writableRow(standing).position = position;
    });
  }

  /**
   * Call this before every write to a row. The first call after a row was handed out makes a copy,
   * and later calls in the same update reuse it. The laps array is copied too, because
   * `writeLapRanks` assigns into it.
   */
  private writableRow(standing: Standing): TimeTrialResultRow {
    if (standing.isHandedOut) standing.row = { ...standing.row, laps: [...standing.row.laps] };
    standing.isHandedOut = false;
    return standing.row;
  }

  private time(contender: number): Standing | undefined {
    const participant = this.contenders.records[contender];
    const passings = this.passings.lists[contender];
    // A contender without a record or passings, or one from another race, has no row.
    if (!participant || !passings || participant.race_token !== this.race.race_token) return undefined;
    const passingsByLap = groupByLap(passings, this.race);
    // Must happen before timing, so that the open lap affects neither the total nor the highest
    // lap. It can leave no laps at all.
    if (countsWholeLaps(this.race)) leaveOutOpenLap(passingsByLap);
    if (passingsByLap.size === 0) return undefined;

    const groupOffsetSec = groupTimeDifferenceSeconds(this.event.groups, participant.group_id);
    const timed = buildTimeTrialLaps({
      race: this.race,
      participant,
      groupOffsetSec,
      passingsByLap,
      ...this.course,
    });
    // Null means that the participant has no start time to measure from.
    if (!timed) return undefined;
    // Null if there are only readings from the initial section, because their lap number is 0.
    const highestLap = Math.max(...passingsByLap.keys()) || null;
    const row: TimeTrialResultRow = {
      participant_token: participant.participant_token,
      bib: participant.bib,
      chip: participant.chip,
      name: participant.name,
      lastname: participant.lastname,
      gender: this.normalizeGender(participant.gender),
      age_group: participant.age_group,
      group_id: participant.group_id,
      group_ids: groupIdsOf(participant),
      initial_section: timed.initialSection ?? participant.initial_section ?? undefined,
      tt_initial_section_missing: participant.tt_initial_section_missing ?? undefined,
      city: participant.city,
      team: participant.team,
      club: participant.club,
      country: participant.country,
      participant_status: participant.status,
      custom_fields: participant.custom_fields,
      individual_start_time: participant.individual_start_time ?? null,
      target_laps: isPositive(this.race.target_laps) ? Number(this.race.target_laps) : null,
      completed_laps_count: timed.completedLapsCount,
      current_lap: highestLap,
      virtual_lap: highestLap,
      progress_lap: Math.max(timed.completedLapsCount, highestLap ?? 0) || null,
      last_lap_time_millis: timed.lastLapTimeMillis,
      total_elapsed_time_millis: timed.totalElapsedMs,
      fastest_lap_no: timed.fastestLapNo,
      fastest_lap_millis: timed.fastestLapMillis,
      laps: timed.laps,
      rankings: emptyRankings(),
      position: null,
      tt_gap_laps: null,
      tt_gap_millis: null,
      tt_interval_laps: null,
      tt_interval_millis: null,
    };
    // The row is new and no caller has it yet, so ranks and gaps can be written straight into it.
    return {
      contender,
      row,
      isHandedOut: false,
      isOut: isOutOfRaceStatus(row.participant_status),
      isRanked: isRankedInScope(row, 'OVERALL', this.exclusions),
      ...lapCountsOf(row),
      openSector: openLapSectorOf(row),
      pausedMillis: timed.pausedMillis,
    };
  }
}

/** Participants who are out of the race come last. */
function compareStandings(a: Standing, b: Standing): number {
  // A rider who did not finish sorts below everyone still in the race, even with more laps.
  return Number(a.isOut) - Number(b.isOut) || compareProgress(a, b);
}

function compareProgress(a: Standing, b: Standing): number {
  // Earlier criteria outweigh later ones: a rider in sector 2 of the open lap is ahead of one in
  // sector 1 whatever their times. A missing total counts as Infinity and comes last. Plain
  // subtraction would give NaN for two missing totals.
  return (
    b.progressLaps - a.progressLaps ||
    b.completedLaps - a.completedLaps ||
    b.openSector - a.openSector ||
    compareNumbers(
      a.row.total_elapsed_time_millis ?? Infinity,
      b.row.total_elapsed_time_millis ?? Infinity,
    ) ||
    a.pausedMillis - b.pausedMillis
  );
}

function millisBehind(standing: Standing, ahead: Standing | undefined): number | null {
  // A total of 0 is treated like a missing one.
  if (!ahead?.row.total_elapsed_time_millis || !standing.row.total_elapsed_time_millis) return null;
  const millis = timeTrialMillisBetween(standing.row, ahead.row);
  // Sector progress can put a rider ahead of someone with a better time, so a negative difference
  // becomes 0.
  return millis == null ? null : Math.max(0, millis);
}

function greatest(counts: readonly number[]): number {
  // Starting from 0 gives an empty list a defined result.
  return counts.reduce((most, count) => Math.max(most, count), 0);
}

function formatPositionChange(placesGained: number): string {
  if (placesGained === 0) return '=';
  // Negative numbers already carry their sign, so only gains need one added.
  return placesGained > 0 ? `+${placesGained}` : String(placesGained);
}

function groupByLap(passings: readonly Passing[], race: Race): Map<number, Passing[]> {
  const laps = new Map<number, Passing[]>();
  for (const passing of passings) {
    const lapNumber = lapNumberOf(passing, race);
    // A passing without a race token is accepted. Only one that names a different race is skipped.
    if (lapNumber === null || (passing.race_token && passing.race_token !== race.race_token)) continue;
    const lap = laps.get(lapNumber);
    if (lap) lap.push(passing);
    else laps.set(lapNumber, [passing]);
  }
  return laps;
}

/** Some races ignore the open lap after their cutoff. */
function countsWholeLaps(race: Race): boolean {
  const isCutOff = race.cutoff_enforced === true && hasCheckeredFlag(race);
  return isCutOff && race.cutoff_policy === 'COUNT_LAST_COMPLETED_LAP';
}

function leaveOutOpenLap(passingsByLap: Map<number, Passing[]>): void {
  const last = Math.max(...passingsByLap.keys());
  // Checks the highest lap only. If laps 1 and 2 are closed and lap 3 has just a sector reading,
  // lap 3 is removed. Lap 0 stays, and for an empty map the maximum is -Infinity, so nothing is
  // deleted.
  if (last > 0 && !passingsByLap.get(last)?.some(closesLap)) passingsByLap.delete(last);
}

/** The section before the first lap is lap 0. */
function lapNumberOf(passing: Passing, race: Race): number | null {
  if (passing.tt_initial_section === true && race.initial_finish_crossing) return 0;
  const { virtual_lap, credited_virtual_lap, lap_no, credited_lap_no } = passing;
  // The first positive number wins, in the order listed, so a missing `virtual_lap` falls back to
  // the credited one. Values can be strings, hence the conversion below.
  const lapNumber = [virtual_lap, credited_virtual_lap, lap_no, credited_lap_no].find(isPositive);
  return lapNumber == null ? null : Number(lapNumber);
}
