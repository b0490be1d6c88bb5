import { decomposeColor, type Theme } from '@mui/material/styles';
import type { TFunction } from 'i18next';
import type { TeamCupContributor } from '../../domain/results/teamCupScores';
import type {
  CheckedTeamEntry,
  TeamCupResultRow,
  TeamCupTeamEntry,
} from '../../domain/results/teamCupStandings';
import {
  formatNonNegativeHms,
  teamCupPointsDisplay,
  totalLabel,
  type TeamCupScoring,
} from '../../domain/rules/teamCup';
import { rankColor } from '../../grids/columns/colors';
import type { ExportHeader, ExportRow } from '../../grids/export/gridExportData';
import { createdText, type ReportContent } from '../../grids/export/openPdfReport';
import type { PdfCellStyle } from '../../grids/export/pdfModel';
import { reasonText, type CupFacts, type OverviewTab, type TeamLists } from './teamCupModel';

const TEAM_STYLE: PdfCellStyle = { fontStyle: 'bold', fontSize: 11 };
const teamRowStyle = ({ row_type }: ExportRow) => (row_type === 'team' ? TEAM_STYLE : null);

export const REPORT_NAMES: Record<OverviewTab, string> = {
  available: 'Available teams report',
  eligible: 'Eligible teams report',
  classified: 'Classified teams report',
};
const CONTRIBUTION_LABELS = {
  TIME: 'Time contribution',
  POINTS_TABLE: 'Points contribution',
  POSITION: 'Rank contribution',
};

export const reportSubtitle = ({ exportSubtitle }: CupFacts): string => `${createdText()}\n${exportSubtitle}`;

const columnsOf = (headers: Record<string, string>): ExportHeader[] =>
  Object.entries(headers).map(([dataKey, header]) => ({ dataKey, header }));

/** Each team is followed by its scoring members in each race. */
export function detailedReport(
  standings: readonly TeamCupResultRow[],
  cup: CupFacts,
  theme: Theme,
  t: TFunction,
): ReportContent {
  const { scoring } = cup;
  const rows = standings.flatMap(({ rank, teamName, points, perRace }): ExportRow[] => [
    {
      row_type: 'team',
      team_rank: String(rank),
      team_name: teamName,
      team_total: teamCupPointsDisplay(points, scoring),
    },
    ...perRace.flatMap(({ raceName, contributors }) =>
      contributors.map((scorer) => contributionRow(scorer, raceName, scoring)),
    ),
  ]);
  return {
    title: `${cup.name} — ${t('Detailed')}`,
    subtitle: reportSubtitle(cup),
    columns: columnsOf({
      team_rank: '#',
      team_name: t('Team'),
      team_total: t(totalLabel(scoring)),
      contributor_bib: t('BIB'),
      contributor_name: t('Contributor'),
      race: t('Race'),
      contributor_gender: t('Gender'),
      contributor_rank: t('Rank'),
      contributor_time: t('cups.time'),
      contribution_value: t(CONTRIBUTION_LABELS[scoring.mode]),
    }),
    sections: [{ title: '', rows }],
    rowStyleResolver: teamRowStyle,
    cellStyleResolver: (row, { dataKey }) =>
      dataKey === 'team_rank' ? podiumStyle(Number(row.team_rank), theme) : null,
  };
}

function contributionRow(scorer: TeamCupContributor, race: string, { mode }: TeamCupScoring): ExportRow {
  const value = scorer.team_cup_contribution_value;
  return {
    row_type: 'contribution',
    race,
    contributor_bib: scorer.bib ?? '',
    contributor_name: [scorer.name, scorer.lastname].filter(Boolean).join(' '),
    contributor_gender: scorer.gender ?? '',
    contributor_rank: String(scorer.team_cup_rank ?? ''),
    contributor_time: formatNonNegativeHms(scorer.team_cup_time_millis),
    contribution_value: mode === 'TIME' ? formatNonNegativeHms(value) : String(value || ''),
  };
}

function podiumStyle(rank: number, theme: Theme): PdfCellStyle | null {
  if (![1, 2, 3].includes(rank)) return null;
  const [red, green, blue] = decomposeColor(rankColor(rank, theme)).values;
  return { fontStyle: 'bold', textColor: [0, 0, 0], fillColor: [red, green, blue] };
}

export function buildTeamsOverviewReport(
  tab: OverviewTab,
  teams: TeamLists,
  cup: CupFacts,
  t: TFunction,
): ReportContent {
  const frame = {
    title: `${cup.name} - ${t(REPORT_NAMES[tab])}`,
    subtitle: reportSubtitle(cup),
    rowStyleResolver: teamRowStyle,
  };
  const genders = { male_members: t('Male'), female_members: t('Female'), other_members: t('Other') };
  const note = t('Notes');

  if (tab === 'classified') {
    const rows = [
      ...teams.classified.map(({ row, ...team }) => ({
        ...teamRow(team),
        team_rank: String(row.rank),
        team_points: teamCupPointsDisplay(row.points || null, cup.scoring),
      })),
      ...teams.notScoring.map((team) => ({ ...teamRow(team), note: t('Not scoring yet') })),
    ];
    const headers = {
      team_rank: '#',
      team_name: t('Team'),
      team_points: t('Points'),
      team_members: t('# Members'),
    };
    return {
      ...frame,
      columns: columnsOf({ ...headers, ...genders, note }),
      sections: [{ title: '', rows }],
    };
  }

  const headers = { team_name: t('Team'), team_members: t('Participants'), ...genders };
  const body = tab === 'eligible' ? teams.ineligible.map((team) => ineligibleRow(team, t)) : [];
  return {
    ...frame,
    columns: columnsOf(headers),
    sections: [{ title: '', rows: teams[tab].map(teamRow) }],
    additionalTables:
      body.length > 0 ? [{ title: t('Not eligible'), columns: columnsOf({ ...headers, note }), body }] : [],
  };
}

function teamRow({ teamName, stats: { rosterCount, genderCounts } }: TeamCupTeamEntry): ExportRow {
  return {
    row_type: 'team',
    team_name: teamName,
    team_members: String(rosterCount),
    male_members: String(genderCounts.male),
    female_members: String(genderCounts.female),
    other_members: String(genderCounts.other),
  };
}

function ineligibleRow(team: CheckedTeamEntry, t: TFunction): ExportRow {
  const reasons = team.reasons.map((reason) => reasonText(reason, t)).join(', ');
  return { ...teamRow(team), row_type: 'ineligible', note: `${t('Not eligible')}: ${reasons}` };
}
