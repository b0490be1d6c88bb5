import type { RaceClockFields } from '../../domain/results/screenViews';
import { parseClockTimestamp } from '../../domain/rules/raceClock';
import { useClockNow } from '../../race-operations/race-clock/useClockNow';

interface RaceClockProps {
  race: RaceClockFields | undefined;
  textAt: (now: number) => string;
}

/** A separate component, so that only the clock is rendered every second. */
export function RaceClock({ race, textAt }: RaceClockProps) {
  const now = useClockNow(parseClockTimestamp(race?.start_timestamp)?.getTime());
  return (
    <span className="race-clock" role="timer">
      {textAt(now)}
    </span>
  );
}
