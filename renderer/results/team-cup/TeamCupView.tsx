/*
 * Puts the team cup page together from the loaded state of one cup. useTeamCupState supplies the
 * cup and its standings, from which the description and the facts for the heading, overview and
 * grid are derived. Excluding a team and publishing go through their own hooks, and an exclusion
 * is given refetch so that it can reload the state.
 */
import { Box, CircularProgress } from '@mui/material';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { scoringOf } from '../../domain/rules/teamCup';
import { useEventRaces } from '../../domain/stores/useEventData';
import { PublishActionButton } from '../../grids/panels/PublishActionButton';
import { ReadFailure } from '../shared/ViewStates';
import { TeamCupHeading } from './TeamCupHeading';
import { describeCup, type CupFacts, type OverviewTab } from './teamCupModel';
import { TeamCupResultsGrid } from './TeamCupResultsGrid';
import { TeamsOverviewPanel } from './TeamsOverviewPanel';
import { usePublishTeamCup, useTeamExclusions } from './useTeamCupActions';
import { useTeamCupState } from './useTeamCupState';

interface TeamCupViewProps {
  event_token: string;
  teamCupId: string;
  teamCupName: string;
}

export function TeamCupView({ event_token, teamCupId, teamCupName }: TeamCupViewProps) {
  const { t } = useTranslation();
  // Handed to useTeamCupState and attached to the outermost box, so the hook can reach the
  // rendered page.
  const root = useRef<HTMLDivElement>(null);
  const { cup, listedCup, state, raceTokens, refreshing, hasFailed, refetch } = useTeamCupState(
    event_token,
    teamCupId,
    root,
  );
  // Both actions take the listed cup, not the displayed one. A cup that has been deleted from the
  // list can still be displayed, but then offers neither publishing nor exclusion.
  const exclusions = useTeamExclusions(event_token, listedCup, refetch);
  const publication = usePublishTeamCup(event_token, listedCup);
  // Stored here, because the overview is unmounted while it reloads after a team is excluded.
  const [tab, setTab] = useState<OverviewTab>('available');

  const { races, loading } = useEventRaces(event_token);
  // A race that is not found, or has an empty name, is shown by its token, so the names keep the
  // number and order of the tokens.
  const raceNames = raceTokens.map(
    (token) => races.find(({ race_token }) => race_token === token)?.name || token,
  );
  const description = describeCup(cup, raceNames, t);
  const facts: CupFacts = {
    name: cup?.name || teamCupName || t('Team Cup'),
    scoring: scoringOf(cup?.scoringRules),
    exportSubtitle: description.exportSubtitle,
  };
  // True only while no race of the event has arrived. If races are already there and load again,
  // the standings stay visible.
  const areRacesMissing = loading && raceTokens.length > 0 && races.length === 0;
  // After a failed first read there is no state, yet waiting ends and the error with its retry
  // button remains. After a failed refresh the old state is still there, so the error appears
  // above the standings.
  const isWaiting = areRacesMissing || (!state && !hasFailed);

  return (
    <Box ref={root} data-tvk-cup-diag-root="true" sx={{ display: 'flex', flexDirection: 'column', gap: 1.5 }}>
      <TeamCupHeading cup={cup} facts={facts} description={description} raceNames={raceNames}>
        <PublishActionButton
          visible={publication.visible}
          loading={publication.loading}
          label={t('Publish')}
          tooltip={t('Publish Team Cup results to Cloud')}
          onClick={() => void publication.publish()}
        />
      </TeamCupHeading>
      {hasFailed && <ReadFailure text={t('Unable to refresh team cup results')} onRetry={refetch} />}
      {isWaiting && (
        <CircularProgress aria-label={t('Refreshing results')} sx={{ alignSelf: 'center', my: 6 }} />
      )}
      {!isWaiting && state && (
        <>
          <TeamsOverviewPanel
            standings={state}
            cup={facts}
            exclusions={exclusions}
            tab={tab}
            onTabChange={setTab}
          />
          <TeamCupResultsGrid rows={state.results.rows} cup={facts} backgroundRefreshActive={refreshing} />
        </>
      )}
    </Box>
  );
}
