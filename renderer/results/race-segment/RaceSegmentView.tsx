import TrophyIcon from '@mui/icons-material/EmojiEventsRounded';
import FlagIcon from '@mui/icons-material/FlagRounded';
import RowsIcon from '@mui/icons-material/TableRowsRounded';
import type { TFunction } from 'i18next';
import { createElement, useMemo } from 'react';
import { pageLocale } from '../../domain/formats/pageLocale';
import type { Race, Segment } from '../../domain/generated/records';
import { raceOrderOverrideGroupIds } from '../../domain/results/builderPrimitives';
import { isTimeTrialRace } from '../../domain/stores/raceResultsStore';
import { NO_VALUE } from '../../grids/columns/cellParts';
import type { GridColumn } from '../../grids/columns/columnModel';
import { identityColumns } from '../../grids/columns/columnSets';
import { customFieldColumns } from '../../grids/columns/participantColumns';
import { paceColumn, raceSegmentRankColumn, segmentTimeColumn } from '../../grids/columns/resultColumns';
import { outOfRaceCode, rankText } from '../../grids/export/resultsExportFormatters';
import { PanelTitleCard, type PanelStat } from '../../grids/panels/PanelTitleCard';
import { settings } from '../../settings';
import { areaIcons } from '../../tabs/areaIcons';
import { raceIcon } from '../../ui/menus/raceIcon';
import { formatSegmentTime } from '../shared/segmentTimeTexts';
import { StandingsGrid } from '../shared/StandingsGrid';
import { useColumnOptions } from '../shared/useColumnOptions';
import { useRaceSegments } from '../shared/useRaceSegments';
import { WithRace, type RaceTabProps, type RaceViewProps } from '../shared/WithRace';
import { useSegmentPage, type SegmentRow } from './useSegmentPage';

/** The segment as it was when the tab was opened. */
interface OpenedSegment {
  segmentToken: string;
  segmentName: string;
  raceOrder: boolean;
}

export function RaceSegmentView({
  segmentToken,
  segmentName,
  raceOrder,
  ...tab
}: RaceTabProps & OpenedSegment) {
  const opened = { segmentToken, segmentName, raceOrder };
  return (
    <WithRace {...tab}>{(view) => <SegmentResults key={segmentToken} {...view} {...opened} />}</WithRace>
  );
}

function SegmentResults({ segmentToken, segmentName, raceOrder, ...view }: RaceViewProps & OpenedSegment) {
  const { scope, race } = view;
  const options = useColumnOptions();
  const { t, timekeeping } = options;
  const { page, isTotalKnown } = useSegmentPage(scope, segmentToken);
  const total = isTotalKnown ? page.total.toLocaleString(pageLocale()) : NO_VALUE;
  const { segments } = useRaceSegments(scope);
  const stored = segments?.find(({ segment_token }) => segment_token === segmentToken);
  const segment = stored ?? { name: segmentName, race_order_segment: raceOrder };
  const columns = useMemo<GridColumn<SegmentRow>[]>(
    () => [
      raceSegmentRankColumn(options),
      ...identityColumns(options),
      segmentTimeColumn(options),
      paceColumn(options),
      ...customFieldColumns(options),
    ],
    [options],
  );

  return (
    <>
      <PanelTitleCard
        fillsRow
        icon={<areaIcons.segments />}
        eyebrow={t('Segment')}
        title={segment.name || t('Segment')}
        subtitle={
          isTimeTrialRace(race)
            ? t('Review lap split results, gaps, and progression for this segment')
            : t('Inspect times, rankings, and progression for this part of the race')
        }
        helpContent={t(
          'The Race-Segment View provides detailed insight into each participant’s performance within a specific segment of the race. This view is particularly important in multi-sport events, such as duathlons or triathlons, where performance can vary significantly across different segments',
        )}
        helpLink={`${settings.helpUrl}/race-segment`}
        helpLinkText={t('Learn more')}
        stats={segmentStats(segment, race, total, t)}
      />
      <StandingsGrid
        {...view}
        page={page}
        columns={columns}
        texts={{
          label: t('Segment'),
          empty: segments && !stored ? t('SegmentNotFound') : t('No participants to show'),
          failed: t('Unable to load segments'),
          refreshing: t('Refreshing segment data'),
        }}
        report={{
          title: `${race.name}: ${t('Segment')} ${segment.name}`,
          fieldFormatters: {
            rank: (rank, { row }: { row: SegmentRow }) => rankText(rank) || outOfRaceCode(row),
            segment_time_millis: (millis: unknown) => formatSegmentTime(millis, timekeeping),
          },
        }}
      />
    </>
  );
}

function segmentStats(segment: Segment, race: Race, total: string, t: TFunction): PanelStat[] {
  const stats: PanelStat[] = [
    { label: t('Rows'), value: total, tone: 'primary', icon: <RowsIcon fontSize="small" /> },
    {
      label: t('Race'),
      value: race.name || NO_VALUE,
      tone: 'info',
      icon: createElement(raceIcon(race.timing_format), { fontSize: 'small' }),
    },
  ];
  if (segment.race_order_segment) {
    stats.push({
      label: t('Classification'),
      value: t('Race order segment'),
      tone: 'success',
      icon: <TrophyIcon fontSize="small" />,
      tooltip: t('This segment is used to determine the race classification order.'),
    });
  }
  const groups = raceOrderOverrideGroupIds(segment).join(', ');
  if (groups) {
    stats.push({
      label: t('Group override'),
      value: groups,
      tone: 'warning',
      icon: <FlagIcon fontSize="small" />,
      tooltip: t('{{groups}} group rankings use this segment as race order segment', { groups }),
    });
  }
  return stats;
}
