import type { RaceClockFields } from '../../domain/results/screenViews';
import { parseClockTimestamp } from '../../domain/rules/raceClock';
import { useClockNow } from '../../race-operations/race-clock/useClockNow';

interface RaceClockProps {
  race: RaceClockFields | undefined;
  textAt: (now: number) => string;
}

/** Renders every second, so that the screen around it does not have to. */
export function RaceClock({ race, textAt }: RaceClockProps) {
  const now = useClockNow(parseClockTimestamp(race?.start_timestamp)?.getTime());
  return (
    <span className="race-clock" role="timer">
      {textAt(now)}
    </span>
  );
}
