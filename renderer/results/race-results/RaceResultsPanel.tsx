/*
 * Shows the results tab of a race: a title card with counters and a publish button, and below it
 * the podiums, statistics and results grid. Results and podium settings are loaded once in
 * `RaceResults` and handed down, so the counters, the podiums and publishing work with the same
 * state. Whether the race can be ranked at all decides both the body and the visibility of the
 * publish button. If it cannot, the body explains why or offers to load the segments again.
 */
import RunnerIcon from '@mui/icons-material/DirectionsRunRounded';
import TrophyIcon from '@mui/icons-material/EmojiEventsRounded';
import ResultsIcon from '@mui/icons-material/LeaderboardRounded';
import FinishIcon from '@mui/icons-material/SportsScoreRounded';
import { Box } from '@mui/material';
import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { usePublishResults } from '../../data/publication/usePublishResults';
import { pageLocale } from '../../domain/formats/pageLocale';
import { raceOrderSegment } from '../../domain/results/builderPrimitives';
import type { RaceScope } from '../../domain/contracts/readModels';
import { hasMissingEnd } from '../../domain/rules/segmentRecord';
import { isTimeTrialRace } from '../../domain/stores/raceResultsStore';
import { NO_VALUE } from '../../grids/columns/cellParts';
import { PanelTitleCard, type PanelStat } from '../../grids/panels/PanelTitleCard';
import { PublishActionButton } from '../../grids/panels/PublishActionButton';
import { ParticipantsDemographicsCard } from '../../grids/statistics/ParticipantsDemographicsCard';
import { settings } from '../../settings';
import { CompetitivenessChart } from '../competitiveness/CompetitivenessChart';
import { PodiumsWidget } from '../podiums/PodiumsWidget';
import { useRaceSegments } from '../shared/useRaceSegments';
import { LoadingRow, NoMatchCard, NoSegmentsCard, ReadFailure } from '../shared/ViewStates';
import { WithRace, type RaceTabProps, type RaceViewProps } from '../shared/WithRace';
import { RaceResultsGrid } from './RaceResultsGrid';
import { competitivenessOf, type ResultsPanelState } from './raceResultsModel';
import { usePodiumSettings } from './usePodiumSettings';
import { useRaceResults } from './useRaceResults';

type PodiumSettingsState = ReturnType<typeof usePodiumSettings>;

/**
 * `WithRace` calls the function with the view, so `RaceResults` can rely on a race being there and
 * call its hooks without conditions.
 */
export function RaceResultsPanel(props: RaceTabProps) {
  return <WithRace {...props}>{(view) => <RaceResults {...view} />}</WithRace>;
}

function RaceResults(view: RaceViewProps) {
  const { scope, race, tabId } = view;
  const { t } = useTranslation();
  const results = useRaceResults(scope, race, tabId);
  // Kept at this level because the podium widget edits these settings and the publish button sends
  // them. Two separate calls could disagree about the settings or about saving.
  const podium = usePodiumSettings(scope, race);
  const isTimeTrial = isTimeTrialRace(race);
  // Time trials are ranked without a race order segment, so the second argument is false for them.
  const { segments, hasFailed, retry } = useRaceSegments(scope, !isTimeTrial);
  // Stays empty until the segments are loaded, so `isRanked` is false during loading, except for
  // time trials.
  const orderSegment = segments && raceOrderSegment(segments);
  // A segment counts only if its end is not missing for this race. Without a usable end there is
  // no time to rank by.
  const isRanked = isTimeTrial || Boolean(orderSegment && !hasMissingEnd(orderSegment, race));

  // The order of the checks matters. Existing results are shown while the segments are still
  // missing, so the grid does not have to wait. Failure is tested before loading, because segments
  // are absent in both cases and an error would otherwise look like endless loading. The last card
  // is reached only when segments are loaded and none of them can rank the race.
  function body() {
    if (isRanked || (!segments && results.hasResults))
      return <RankedResults {...view} results={results} podium={podium} />;
    if (hasFailed) return <ReadFailure text={t('Unable to load segments')} onRetry={retry} />;
    if (!segments) return <LoadingRow text={t('Loading results…')} />;
    return (
      <NoSegmentsCard
        title={t('No race order segment defined for this race')}
        subtitle={t(
          'A segment is defined as the time difference between two checkpoints, which is used to determine rankings, track progress, and create meaningful statistics for the event. Segments are vital in race classification and play a significant role in ensuring accurate results. Create a race order segment for this race to calculate results.',
        )}
      />
    );
  }

  return (
    <>
      <PanelTitleCard
        fillsRow
        icon={<ResultsIcon />}
        eyebrow={t('Results')}
        title={race.name || t('Results')}
        titleActions={<PublishResults scope={scope} isRanked={isRanked} podium={podium} />}
        subtitle={t('Calculated rankings, podiums, and classified results')}
        helpContent={t(
          'The Race-Result View provides comprehensive access to the calculated race results for each race. This view is designed to give users an in-depth look at participant rankings, timing, and performance metrics for a specific race',
        )}
        helpLink={`${settings.helpUrl}/race-results`}
        helpLinkText={t('Learn more')}
        stats={counters(results.state, t)}
      />
      {body()}
    </>
  );
}

/**
 * Works with a missing state too, so the title card can be drawn with its counters before any
 * result has arrived.
 */
function counters(state: ResultsPanelState | null, t: TFunction): PanelStat[] {
  // Separates unknown from zero. Without a state the placeholder is shown; with a state, a missing
  // number becomes 0 through the default value. Numbers follow the page's locale, so 1200 may get
  // a thousands separator.
  const count = (value = 0) => (state ? value.toLocaleString(pageLocale()) : NO_VALUE);
  // Kept in a variable because the value appears in both the counter and its tooltip. Three
  // podiums of which two are filled read `3/2`.
  const available = count(state?.podiums?.summary?.podiumsCount);
  const filled = count(state?.podiums?.summary?.filledPodiumsCount);
  return [
    {
      label: t('Finishers'),
      value: count(state?.finishers_count),
      tone: 'success',
      icon: <FinishIcon fontSize="small" />,
    },
    {
      label: t('Still in race'),
      value: count(state?.in_race_count),
      tone: 'warning',
      icon: <RunnerIcon fontSize="small" />,
    },
    {
      label: t('Podiums'),
      value: `${available}/${filled}`,
      tone: 'info',
      icon: <TrophyIcon fontSize="small" />,
      tooltip: t('{{available}} podiums available, {{filled}} filled', { available, filled }),
    },
  ];
}

/**
 * The types follow from the hooks, so a change in what a hook returns is noticed here by the type
 * checker.
 */
interface RankedResultsProps extends RaceViewProps {
  results: ReturnType<typeof useRaceResults>;
  podium: PodiumSettingsState;
}

/**
 * Podiums and grid load separately, so each part has its own condition and one can be visible
 * while the other is loading or has failed.
 */
function RankedResults({ results, podium, ...view }: RankedResultsProps) {
  const { t } = useTranslation();
  const { state, demographics, page, hasStateFailed } = results;
  const filter = demographics.value;
  // Null without a state. It depends on the demographics filter, so the chart follows the same
  // selection as the grid.
  const competitiveness = state && competitivenessOf(state, filter);
  // The podium error is left out if an older state is still shown and the page has failed as well.
  // With a state it is a warning, without one an error. The widget needs a state, or a request
  // that has neither failed nor is loading; so the loading row and the widget only appear together
  // during a reload. The empty card replaces the grid only when a filter is set, as an empty race
  // without a filter is a matter for the grid.
  return (
    <>
      {hasStateFailed && !(state && page.hasFailed) && (
        <ReadFailure
          severity={state ? 'warning' : 'error'}
          text={t('Unable to load podiums')}
          onRetry={page.refetch}
        />
      )}
      {results.isStateLoading && <LoadingRow text={t('Loading results…')} height={200} />}
      {(state || !(hasStateFailed || results.isStateLoading)) && (
        <PodiumsWidget
          {...podium}
          event_token={view.scope.event_token}
          race={view.race}
          compactPodiums={state?.podiums}
          hasFailed={hasStateFailed}
        />
      )}
      {(competitiveness || results.hasGridRows) && (
        <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 2 }}>
          {competitiveness && <CompetitivenessChart model={competitiveness} />}
          {results.hasGridRows && <ParticipantsDemographicsCard {...demographics} maxWidth={420} />}
        </Box>
      )}
      {filter && results.matchesNobody ? (
        <NoMatchCard filter={filter} />
      ) : (
        <RaceResultsGrid {...view} page={page} filter={filter} />
      )}
    </>
  );
}

/**
 * Publishing is offered only for a published event and a race that can be ranked. The button is
 * blocked while podium settings are being saved, since `publish` sends the settings held here, and
 * the saving text then takes precedence over other reasons for the block.
 */
function PublishResults({
  scope,
  isRanked,
  podium,
}: {
  scope: RaceScope;
  isRanked: boolean;
  podium: PodiumSettingsState;
}) {
  const { t } = useTranslation();
  const { eventConfig } = useAppConfiguration();
  // Uses the tokens of the scope, so publishing is tied to this one race of the event.
  const publication = usePublishResults(scope.event_token, scope.race_token);
  return (
    <PublishActionButton
      visible={eventConfig?.status === 'PUBLISHED' && isRanked}
      label={t('Publish')}
      tooltip={t('Publish race results to Cloud')}
      loading={publication.loading}
      disabled={publication.disabled || podium.isSaving}
      compact={publication.compact}
      countdownLabel={publication.cooldownLabel}
      disabledReason={podium.isSaving ? t('Saving...') : publication.disabledReason}
      onClick={() => void publication.publish(podium.settings)}
    />
  );
}
