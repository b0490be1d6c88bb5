import { formatRaceTime } from '../../../renderer/domain/formats/formatRaceTime';
import { lapsText } from '../../../renderer/domain/formats/lapsText';
import { parseTolerantDate } from '../../../renderer/domain/formats/parseTolerantDate';
import type { Participant } from '../../../renderer/domain/generated/records';
import { participantDisplayName } from '../../../renderer/domain/results/checkpointProgress';
import type { RaceClockFields, ViewRace } from '../../../renderer/domain/results/screenViews';
import type { RaceModel } from '../raceModel';

export const epochOf = (wallClock: string | null | undefined) => parseTolerantDate(wallClock)?.getTime();

export const raceLabelOf = ({ race, token }: RaceModel) => race.name || token;

export function clockFieldsOf({ race, isTimeTrial }: RaceModel): RaceClockFields {
  return {
    start_timestamp: epochOf(race.start_timestamp),
    process_passings: race.process_passings === true,
    pauses: race.pauses?.map(({ start_ts, end_ts }) => ({
      start_ts: epochOf(start_ts),
      end_ts: epochOf(end_ts),
    })),
    timing_format: isTimeTrial ? 'TIME_TRIAL' : 'CLASSICAL',
    duration_limit_ms: race.duration_limit_ms,
  };
}

export function viewRaceOf(race: RaceModel): ViewRace {
  return { race_token: race.token, label: raceLabelOf(race), ...clockFieldsOf(race) };
}

type Person = Pick<
  Participant,
  'bib' | 'name' | 'lastname' | 'gender' | 'team' | 'club' | 'age_group' | 'group_id' | 'country'
>;

export function personOf(person: Person) {
  return {
    bib: person.bib,
    name: participantDisplayName(person),
    gender: person.gender,
    team: person.team || person.club || person.group_id || '',
    category: person.age_group || person.group_id || '',
    country: person.country,
  };
}

export function timeText({ event }: RaceModel, millis: number | null | undefined): string {
  return millis && millis > 0 ? formatRaceTime(event.timekeeping, millis) : '--:--';
}

export const completedLapsText = (laps: number | null | undefined) => (laps ? lapsText(laps) : undefined);

/** Returns the gap in whole laps, or in time if it is less than a lap. The leader gets a dash. */
export function gapText(race: RaceModel, millis: number | null, laps?: number | null): string {
  if (laps && laps > 0) return `+${laps} L`;
  return millis && millis > 0 ? `+${timeText(race, millis)}` : '—';
}
