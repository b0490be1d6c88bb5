/*
 * Builds the time visualization tab: a heading with key figures, a demographics filter, a switch
 * between chart and grid, and the times below. Whether the race is a time trial decides both the
 * heading and the body, which shows laps for a time trial and segments for other races. The rows,
 * the chosen view and the filter all come from one useTimeVisualization call, and its result is
 * handed to the switch, the filter card and the body, so that they stay in step.
 */
import ChartIcon from '@mui/icons-material/BarChartRounded';
import GridIcon from '@mui/icons-material/GridOnRounded';
import { Box, ToggleButton, ToggleButtonGroup, Tooltip } from '@mui/material';
import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { pageLocale } from '../../domain/formats/pageLocale';
import type { Race, Segment } from '../../domain/generated/records';
import { raceOrderOverrideGroupIds, raceOrderSegment } from '../../domain/results/builderPrimitives';
import { isTimeTrialRace } from '../../domain/stores/raceResultsStore';
import { NO_VALUE, trimmedText } from '../../grids/columns/cellParts';
import { PanelTitleCard, type PanelStat } from '../../grids/panels/PanelTitleCard';
import { ParticipantsDemographicsCard } from '../../grids/statistics/ParticipantsDemographicsCard';
import { settings } from '../../settings';
import { useRaceSegments } from '../shared/useRaceSegments';
import { LoadingRow, NoMatchCard, NoSegmentsCard, ReadFailure } from '../shared/ViewStates';
import { WithRace, type RaceTabProps, type RaceViewProps } from '../shared/WithRace';
import { LapTimes, SegmentTimes } from './TimesBodies';
import type { ViewMode } from './timeVisualizationModel';
import { useTimeVisualization, type TimeVisualization } from './useTimeVisualization';

/** Shows all segment or lap times as a bar chart or as a grid, which make missing readings easy to see. */
export function TimeVisualizationView(props: RaceTabProps) {
  // RaceTimes is a component of its own, not inline markup, so that its hooks run with the race
  // that WithRace hands over.
  return <WithRace {...props}>{(view) => <RaceTimes {...view} />}</WithRace>;
}

function RaceTimes(view: RaceViewProps) {
  const { scope, race } = view;
  const { t } = useTranslation();
  const isTimeTrial = isTimeTrialRace(race);
  const times = useTimeVisualization(view);
  // The hook is called for time trials too, because hooks must run in the same order on every
  // render. Its second argument is then false, and neither the heading nor the body reads its
  // result.
  const { segments, hasFailed, retry } = useRaceSegments(scope, !isTimeTrial);
  // An unknown total appears as NO_VALUE, so that it cannot be mistaken for a race with 0 rows.
  const total = times.isTotalKnown ? times.page.total.toLocaleString(pageLocale()) : NO_VALUE;
  const filter = times.demographics.value;

  // Picks the first state that applies, so the order of the checks matters. The states of the
  // segment request come after the time trial case, which does not depend on segments.
  function body() {
    // Either a card or a falsy value, which lets the `||` below fall through to the times. Without
    // an active filter the card never appears, even if there are no rows.
    const noMatch = filter && times.matchesNobody && <NoMatchCard filter={filter} />;
    if (isTimeTrial) return noMatch || <LapTimes {...view} times={times} />;
    // Checked before the missing segments, because a failed request that left them null would
    // otherwise show the loading row forever and offer no retry.
    if (hasFailed) return <ReadFailure text={t('Unable to load segments')} onRetry={retry} />;
    // Null means that the segments have not arrived, while an empty array means that the race has
    // none and leads to the card at the end.
    if (!segments) return <LoadingRow text={t('Loading segments…')} height={400} />;
    if (segments.length > 0) return noMatch || <SegmentTimes {...view} times={times} segments={segments} />;
    return (
      <NoSegmentsCard
        title={t('No segments defined for this race')}
        subtitle={t(
          'A segment is defined as the time difference between two checkpoints, which can be used to determine rankings, track progress, and create meaningful statistics for the event. Segments are vital in race classification and play a significant role in ensuring accurate results',
        )}
      />
    );
  }

  return (
    <>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 2 }}>
        <PanelTitleCard
          {...(isTimeTrial ? lapsHeading(race, total, t) : segmentsHeading(race, segments, total, t))}
          icon={<ChartIcon />}
          helpLink={`${settings.helpUrl}/time-visualization`}
          helpLinkText={t('Learn more')}
          actions={<ViewSwitch times={times} />}
        />
        <ParticipantsDemographicsCard
          {...times.demographics}
          participants={times.sample}
          participantsLabel={times.sample && t('Loaded participants')}
        />
      </Box>
      {body()}
    </>
  );
}

/**
 * In an exclusive group, clicking the button that is already selected reports null. The handler
 * ignores that, so one of the two views stays selected.
 */
function ViewSwitch({ times }: { times: TimeVisualization }) {
  const { t } = useTranslation();
  return (
    <ToggleButtonGroup
      exclusive
      size="small"
      value={times.view}
      onChange={(_, view: ViewMode | null) => view && times.showView(view)}
    >
      <Tooltip title={t('Bar Chart View')}>
        <ToggleButton value="chart">
          <ChartIcon fontSize="small" />
        </ToggleButton>
      </Tooltip>
      <Tooltip title={t('Grid View')}>
        <ToggleButton value="grid">
          <GridIcon fontSize="small" />
        </ToggleButton>
      </Tooltip>
    </ToggleButtonGroup>
  );
}

function lapsHeading(race: Race, total: string, t: TFunction) {
  // Target laps of 0 are shown as NO_VALUE too, just like a missing target.
  const stats: PanelStat[] = [
    { label: t('Participants'), value: total, tone: 'primary' },
    { label: t('Target laps'), value: race.target_laps || NO_VALUE, tone: 'secondary' },
  ];
  return {
    eyebrow: t('Laps visualization'),
    title: race.name || t('Laps'),
    subtitle: t('Review lap-by-lap gaps, intervals, and split consistency'),
    helpContent: t(
      'The Laps Visualization feature lets you review lap-by-lap performance, showing cumulative gaps, intervals, and sector splits for each participant. It is ideal to confirm lap closures and spot inconsistencies in time trial races.',
    ),
    stats,
  };
}

function segmentsHeading(race: Race, segments: readonly Segment[] | null, total: string, t: TFunction) {
  // Until the segments are loaded, only the row count is shown. Otherwise the heading would
  // briefly claim 0 segments and an undefined race order.
  const stats: PanelStat[] = [
    { label: t('Rows'), value: total, tone: 'primary' },
    ...(segments ? segmentStats(segments, t) : []),
  ];
  return {
    eyebrow: t('Time visualization'),
    title: race.name || t('Segments'),
    subtitle: t('Compare segment progress and detect timing anomalies'),
    helpContent: t(
      "The Time Visualization feature allows you to see the time representation of each race segment graphically, providing a clear overview of participants' progress. This tool uses a bar graph, with distinct colors representing different race segments for each competitor, making it an excellent resource for spotting discrepancies such as missed laps or incorrect times",
    ),
    stats,
  };
}

function segmentStats(segments: readonly Segment[], t: TFunction): PanelStat[] {
  // A race order segment whose name is missing is reported as not defined, just like a missing
  // segment, because only the name is tested.
  const raceOrder = trimmedText(raceOrderSegment(segments)?.name);
  const stats: PanelStat[] = [
    { label: t('Segments'), value: segments.length, tone: 'secondary' },
    { label: t('Race order'), value: raceOrder || t('Not defined'), tone: raceOrder ? 'success' : 'warning' },
  ];
  // Segments without override groups return an empty array, which flatMap drops. A segment "Bike"
  // with the groups 3 and 5 becomes the single entry "Bike: 3, 5".
  const overrides = segments.flatMap((segment) => {
    const groups = raceOrderOverrideGroupIds(segment).join(', ');
    return groups ? `${trimmedText(segment.name) || t('Segment')}: ${groups}` : [];
  });
  // The figure counts segments, not groups: "Bike: 3, 5" adds 1. The groups themselves are listed
  // in the tooltip.
  if (overrides.length > 0) {
    stats.push({
      label: t('Override segments'),
      value: overrides.length,
      tone: 'warning',
      tooltip: overrides.join('; '),
    });
  }
  return stats;
}
