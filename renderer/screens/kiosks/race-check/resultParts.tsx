import CakeRounded from '@mui/icons-material/CakeRounded';
import CalendarMonthRounded from '@mui/icons-material/CalendarMonthRounded';
import EmojiEventsRounded from '@mui/icons-material/EmojiEventsRounded';
import FlagRounded from '@mui/icons-material/FlagRounded';
import GroupsRounded from '@mui/icons-material/GroupsRounded';
import LocationCityRounded from '@mui/icons-material/LocationCityRounded';
import WcRounded from '@mui/icons-material/WcRounded';
import WorkspacesRounded from '@mui/icons-material/WorkspacesRounded';
import { useTheme } from '@mui/material/styles';
import { useTranslation } from 'react-i18next';
import { formatRaceTime } from '../../../domain/formats/formatRaceTime';
import type { RaceCheckEntry, RaceCheckSegment } from '../../../domain/results/screenViews';
import { toFiniteNumberOrNull } from '../../../domain/rules/recordValues';
import { Flag, flagOf } from '../../parts/Flag';
import { formatStatusLabel } from '../kioskModel';
import { KioskChip } from '../kioskParts';
import { entryOfficialTime, rankTilesOf } from './raceCheckModel';

export interface KioskEvent {
  title: string;
  date: string;
  location?: string | null;
  timekeeping?: string | null;
}

export interface ResultProps {
  entry: RaceCheckEntry;
  event: KioskEvent;
}

export function timeText(event: KioskEvent, millis: unknown): string {
  return toFiniteNumberOrNull(millis) === null ? '' : formatRaceTime(event.timekeeping, millis);
}

export const resultText = ({ entry, event }: ResultProps) =>
  timeText(event, entryOfficialTime(entry)) || formatStatusLabel(entry.participant_status);

export function ResultFigure(props: ResultProps) {
  const { t } = useTranslation();
  const text = resultText(props) || t('No official time yet');
  return (
    <b className="result-figure figures" style={{ '--letters': Math.max(7, text.length) }}>
      {text}
    </b>
  );
}

export function RaceChips({ entry, event }: ResultProps) {
  return (
    <div className="chips">
      <KioskChip icon={FlagRounded} text={entry.race_label} />
      <KioskChip icon={CalendarMonthRounded} text={event.date} />
    </div>
  );
}

export function OriginChips({ entry: { team, city, country } }: Pick<ResultProps, 'entry'>) {
  return (
    <>
      <KioskChip icon={GroupsRounded} text={team} />
      <KioskChip icon={LocationCityRounded} text={city} />
      {flagOf(country) && (
        <span className="chip">
          <Flag country={country} />
          {country}
        </span>
      )}
    </>
  );
}

/** Hidden if the group and the race are ranked by the same segment. */
export function GroupOrderChip({ entry }: Pick<ResultProps, 'entry'>) {
  const { t } = useTranslation();
  const pink = useTheme().palette.genderColors.female;
  const segment = entry.group_race_order_segment_name;
  if (!entry.race_order_override_applied || !segment) return null;
  const group = entry.group_id || t('Group');
  return <KioskChip color={pink} text={t('{{group}} ranked by {{segment}}', { group, segment })} />;
}

const RANK_ICONS = {
  overall: EmojiEventsRounded,
  gender: WcRounded,
  ageGroup: CakeRounded,
  team: GroupsRounded,
  city: LocationCityRounded,
  group: WorkspacesRounded,
};

export function RankTiles({ entry }: Pick<ResultProps, 'entry'>) {
  const { t } = useTranslation();
  return (
    <div className="rank-tiles">
      {rankTilesOf(entry).map(({ kind, label, rank, isHighlighted }) => {
        const Icon = RANK_ICONS[kind];
        return (
          <div key={`${kind} ${label}`} className={`panel ${isHighlighted ? 'is-gold' : ''}`}>
            <span className="caption one-line">{kind === 'group' ? label : t(label)}</span>
            <b className="figures">#{rank}</b>
            <Icon />
          </div>
        );
      })}
    </div>
  );
}

export function SegmentTiles({
  segments,
  event,
}: {
  segments: readonly RaceCheckSegment[];
  event: KioskEvent;
}) {
  const { t } = useTranslation();
  return (
    <div className="segment-tiles">
      {segments.map((segment, index) => (
        <div key={segment.id ?? index} className={`panel ${segment.race_order_segment ? 'is-gold' : ''}`}>
          <div>
            <h4 className="one-line">
              {segment.lap_no ? t('Lap {{lap}}', { lap: segment.lap_no }) : segment.name}
            </h4>
            <p>
              {segment.segment_rank != null && (
                <span>
                  {t('Rank')} #{segment.segment_rank}
                </span>
              )}
              {segment.segment_pace && <span>{segment.segment_pace}</span>}
              {segment.race_order_segment && <span>{t('Official result')}</span>}
            </p>
          </div>
          <b className="figures">{timeText(event, segment.segment_time_millis) || '---'}</b>
        </div>
      ))}
    </div>
  );
}
