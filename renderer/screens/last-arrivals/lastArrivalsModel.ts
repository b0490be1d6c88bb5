import type { EventScreen } from '../../domain/generated/records';
import type { LastArrivalsRace, LastArrivalsView, ScreenArrival } from '../../domain/results/screenViews';
import { snapSnapshotRows } from '../../domain/contracts/screenOptions';
import { newestTimestamp, newestFirst, type RotationItem } from '../parts/activityRotation';
import { viewRaceLabel } from '../parts/screenRaceClock';
import { listOf, tokensOf } from '../screenEntry';

export interface ArrivalsPage extends RotationItem {
  race?: LastArrivalsRace;
  raceLabel: string;
  segmentLabel: string;
  missingRaceOrderSegment: boolean;
  winner: ScreenArrival | null;
  rows: ScreenArrival[];
  rowLimit: number;
}

export const NO_RACE: ArrivalsPage = {
  key: '',
  lastArrivalTs: 0,
  hasRows: false,
  raceLabel: 'All races',
  segmentLabel: '',
  missingRaceOrderSegment: false,
  winner: null,
  rows: [],
  rowLimit: 1,
};

/** Returns one page per race, in the configured order. */
export function arrivalsPages(
  screen: EventScreen,
  view: LastArrivalsView | null | undefined,
  isLowRes: boolean,
): ArrivalsPage[] {
  const races = listOf(view?.races);
  const configured = tokensOf(screen.race_tokens);
  const tokens = configured.length > 0 ? configured : tokensOf(races.map((race) => race.race_token));
  const isPinned = Boolean(view?.pin_winner ?? screen.pin_winner);
  const wantedRows = view?.visible_rows ?? screen.visible_rows;
  const limit = isLowRes
    ? snapSnapshotRows(wantedRows, isPinned, 13, 12)
    : snapSnapshotRows(wantedRows, isPinned);

  return tokens
    .filter((token) => !isLowRes || token !== 'all')
    .map((key) => {
      const race = races.find(({ race_token }) => race_token === key);
      const arrivals = isLowRes ? newestFirst(listOf(race?.arrivals)) : listOf(race?.arrivals);
      const winner = (isPinned && race?.winner) || null;
      const rowLimit = winner ? limit - 1 : limit;
      const rows = arrivals
        .filter(({ participantToken }) => !participantToken || participantToken !== winner?.participantToken)
        .slice(0, rowLimit);
      const isTimeTrial = race?.timing_format?.toUpperCase() === 'TIME_TRIAL';
      return {
        key,
        lastArrivalTs: newestTimestamp(arrivals),
        hasRows: rows.length > 0,
        race,
        raceLabel: viewRaceLabel(key, race),
        segmentLabel: isTimeTrial ? 'Finish' : (race?.segment_label ?? ''),
        missingRaceOrderSegment: !isTimeTrial && race?.has_order_segment === false,
        winner,
        rows,
        rowLimit,
      };
    });
}
