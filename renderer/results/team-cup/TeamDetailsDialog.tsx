/*
 * Provides two dialogs about one team: its members, and the contributions that make up its cup
 * result. Both fill the same frame, which sets the title line, the subtitle and a scrolling body.
 * The contributions are nested: the team holds races, and each race holds its contributors. The
 * team total and the race totals pass through the same chip, so both are formatted by the cup's
 * scoring.
 */
import FlagIcon from '@mui/icons-material/FlagOutlined';
import TeamIcon from '@mui/icons-material/Groups';
import { alpha, Box, Button, Chip, Typography, useTheme } from '@mui/material';
import { useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import type { TeamCupContributor, TeamCupRaceContribution } from '../../domain/results/teamCupScores';
import type { TeamCupResultRow, TeamCupTeamEntry } from '../../domain/results/teamCupStandings';
import {
  formatNonNegativeHms,
  teamCupPointsDisplay,
  totalLabel,
  type TeamCupScoring,
} from '../../domain/rules/teamCup';
import { participantStatusColor } from '../../grids/columns/cellParts';
import { rankColor, textColorOn } from '../../grids/columns/colors';
import { PlainDialog } from '../../ui/dialogs/PlainDialog';
import { memberText } from './teamCupModel';

/**
 * Limits how many members are rendered at first and how many each click adds, so a very large team
 * does not fill the dialog at once.
 */
const TEAM_CUP_DETAILS_PAGE_SIZE = 250;
/**
 * Texts to be translated, looked up by the rank source of a contributor. A new rank source needs
 * an entry here, otherwise its label is undefined.
 */
const RANK_LABELS = { GLOBAL: 'Rank', GENDER: 'Gender rank', AGE_GROUP: 'Age-group rank' };

const lineStyle = { display: 'flex', alignItems: 'center', gap: 1 };

interface TeamDetailsDialogProps {
  teamName: string;
  /** Shown before the team name. `total` is shown after it. */
  mark: ReactNode;
  total?: ReactNode;
  subtitle: string;
  onClose: () => void;
  children: ReactNode;
}

function TeamDetailsDialog({ teamName, mark, total, subtitle, onClose, children }: TeamDetailsDialogProps) {
  // Built from spans, so that the whole line stays inline content inside the dialog's title. A
  // long team name wraps at any point and does not push the total out of the line.
  const title = (
    <Box component="span" sx={lineStyle}>
      {mark}
      <Box component="span" sx={{ flex: 1, overflowWrap: 'anywhere' }}>
        {teamName}
      </Box>
      {total}
    </Box>
  );
  return (
    <PlainDialog title={title} width={600} onClose={onClose}>
      <Typography variant="body2" sx={{ color: 'text.secondary', mb: 1 }}>
        {subtitle}
      </Typography>
      <Box sx={{ maxHeight: 'min(420px, 50vh)', overflowY: 'auto' }}>{children}</Box>
    </PlainDialog>
  );
}

export function TeamMembersDialog({ team, onClose }: { team: TeamCupTeamEntry; onClose: () => void }) {
  const { t } = useTranslation();
  const theme = useTheme();
  // Lives as long as the dialog is mounted, so a dialog that is opened again starts with the first
  // page.
  const [shownCount, setShownCount] = useState(TEAM_CUP_DETAILS_PAGE_SIZE);
  const members = team.stats.memberProfiles;
  // Size of the next step, which is also the number on the button. With 600 members it is 250,
  // then 100 after the first click, then 0, and the button disappears. With 40 members it is -210,
  // so there is no button at all.
  const more = Math.min(TEAM_CUP_DETAILS_PAGE_SIZE, members.length - shownCount);

  return (
    <TeamDetailsDialog
      teamName={team.teamName}
      mark={<TeamIcon />}
      subtitle={`${t('Team participants')}: ${members.length}`}
      onClose={onClose}
    >
      {members.length === 0 && t('No participants available')}
      {members.slice(0, shownCount).map((member, index) => (
        <Box key={index} sx={{ ...lineStyle, justifyContent: 'space-between', py: 0.5, pr: 1 }}>
          {memberText(member)}
          {member.status && (
            <Chip
              size="small"
              label={t(member.status)}
              sx={{ color: '#fff', bgcolor: alpha(participantStatusColor(member.status, theme), 0.8) }}
            />
          )}
        </Box>
      ))}
      {more > 0 && (
        <Button onClick={() => setShownCount(shownCount + more)}>
          {t('Show {{count}} more', { count: more })}
        </Button>
      )}
    </TeamDetailsDialog>
  );
}

interface TeamContributionsDialogProps {
  row: TeamCupResultRow;
  scoring: TeamCupScoring;
  onClose: () => void;
}

export function TeamContributionsDialog({ row, scoring, onClose }: TeamContributionsDialogProps) {
  const { t } = useTranslation();
  // The text colour is derived from this background, so the rank stays readable on each rank
  // colour.
  const color = rankColor(row.rank, useTheme());
  return (
    <TeamDetailsDialog
      teamName={row.teamName}
      mark={
        <Chip
          component="span"
          size="small"
          label={row.rank}
          sx={{ bgcolor: color, color: textColorOn(color), fontWeight: 700 }}
        />
      }
      total={<TotalChip points={row.points} scoring={scoring} />}
      subtitle={t('Team cup contributions')}
      onClose={onClose}
    >
      {row.perRace.map((race) => (
        <RaceContribution key={race.raceToken} race={race} scoring={scoring} />
      ))}
    </TeamDetailsDialog>
  );
}

/**
 * Takes the figure in the form that teamCupPointsDisplay expects, and the scoring decides both the
 * label and the format. Callers with a time must therefore convert it first, as RaceContribution
 * does.
 */
function TotalChip({ points, scoring }: { points: number; scoring: TeamCupScoring }) {
  const { t } = useTranslation();
  return (
    <Chip
      component="span"
      size="small"
      label={`${t(totalLabel(scoring))}: ${teamCupPointsDisplay(points, scoring)}`}
    />
  );
}

/**
 * A race with a time aggregate passes it on negated: 3600000 goes to the chip as -3600000. Only
 * null means that there is no aggregate, so a time of 0 does not fall back to the points. The
 * team's own total is passed as it stands in the row.
 */
function RaceContribution({ race, scoring }: { race: TeamCupRaceContribution; scoring: TeamCupScoring }) {
  return (
    <Box sx={{ mb: 1, p: 1.5, border: 1, borderColor: 'divider', borderRadius: 1 }}>
      <Box sx={lineStyle}>
        <FlagIcon fontSize="small" />
        <Typography sx={{ flex: 1, fontWeight: 700 }}>{race.raceName}</Typography>
        <TotalChip
          points={race.timeAggregate === null ? race.points : -race.timeAggregate}
          scoring={scoring}
        />
      </Box>
      {race.contributors.map((scorer) => (
        <Contributor key={scorer.participant_token} scorer={scorer} isByTime={scoring.mode === 'TIME'} />
      ))}
    </Box>
  );
}

/**
 * Fills a grid of two columns with exactly four cells: name and rank in the first line, time and
 * points in the second. When the cup is scored by time, a fixed text takes the place of the
 * points.
 */
function Contributor({ scorer, isByTime }: { scorer: TeamCupContributor; isByTime: boolean }) {
  const { t } = useTranslation();
  // An empty result is turned into null below, so that Figure leaves out the label as well.
  const time = formatNonNegativeHms(scorer.team_cup_time_millis);
  return (
    <Box sx={{ display: 'grid', gridTemplateColumns: '1fr auto', columnGap: 1, mt: 1, typography: 'body2' }}>
      <strong>{memberText(scorer)}</strong>
      <Figure label={t(RANK_LABELS[scorer.team_cup_rank_source])} value={scorer.team_cup_rank} />
      <Figure label={t('cups.time')} value={time || null} />
      {isByTime ? (
        <strong>{t('Counts to time')}</strong>
      ) : (
        <Figure label={t('Points')} value={scorer.team_cup_contribution_value} />
      )}
    </Box>
  );
}

/**
 * Renders the span even for null, because it is a cell of the contributor's grid. Without it, a
 * missing rank would let the time move up into the first line. A value of 0 is shown, since only
 * null counts as missing.
 */
function Figure({ label, value }: { label: string; value: string | number | null }) {
  return (
    <span>
      {value !== null && (
        <>
          {label}: <strong>{value}</strong>
        </>
      )}
    </span>
  );
}
