/*
 * Shows one podium group at a time on a low-resolution display, as a ranking table below a header
 * with the race clock. The rotation hook chooses the group; swipes turn it by hand, and the table
 * reports its scrolling back to the hook. Until there is a group, the header stays and a notice
 * replaces the table.
 */
import type { PodiumsView } from '../../domain/results/screenViews';
import { podiumSizeOf } from '../../domain/contracts/screenOptions';
import { LowResRankingTable } from '../low-res/LowResRankingTable';
import { LowResBar, LowResClock, LowResScreen } from '../low-res/LowResScreen';
import { EmptyPanel } from '../parts/Display';
import { viewRaceLabel } from '../parts/screenRaceClock';
import { useSwipe } from '../parts/useSwipe';
import { listOf, tokensOf, type ScreenEntryProps } from '../screenEntry';
import { racesOfPairs } from './podiumsModel';
import { useLowResPodium } from './usePodiumRotation';

export function ScreenPodiumsLowRes(entry: ScreenEntryProps<PodiumsView>) {
  const { screenConfig, snapshotView } = entry;
  const size = podiumSizeOf(screenConfig);
  const { group, turn, onScrollMeta } = useLowResPodium(entry, size);
  const swipes = useSwipe(turn);

  const configured = tokensOf(screenConfig.race_tokens);
  // The races of the configured pairs count only if no race tokens are set.
  const screenRaces = configured.length > 0 ? configured : racesOfPairs(screenConfig);
  // A group with its own race leaves `otherRaces` empty, so the header names that race. Otherwise
  // the first race supplies the clock, and further races change the title to "Podiums".
  const [raceToken, ...otherRaces] = group?.raceToken ? [group.raceToken] : screenRaces;
  const race = listOf(snapshotView?.races).find(({ race_token }) => race_token === raceToken);

  return (
    <LowResScreen entry={entry} name="podiums-low" {...swipes}>
      <header className="low-res-header">
        <span className="one-line">{otherRaces.length > 0 ? 'Podiums' : viewRaceLabel(raceToken, race)}</span>
        <LowResClock race={race} pauseOrder="AS_LISTED" />
      </header>
      {group ? (
        <>
          <LowResBar left={`${group.label} (${group.code})`} right={`TOP ${size}`} />
          {group.rankingSegment && (
            <p className="low-res-note is-capitals">Ranked by {group.rankingSegment}</p>
          )}
          <LowResRankingTable
            key={group.id}
            className="is-podium"
            rows={group.rankings}
            onScrollMeta={onScrollMeta}
          />
        </>
      ) : (
        <EmptyPanel>No podium data yet</EmptyPanel>
      )}
    </LowResScreen>
  );
}
