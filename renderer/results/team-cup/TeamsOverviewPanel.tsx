/*
 * Shows the teams of a cup on three tabs, as found, as eligible and as classified, and exports the
 * current tab as a PDF. One memoized set of team lists, derived from the standings, feeds the tab
 * counts, the cards and the report, so they agree with each other. The chosen tab belongs to the
 * parent, while the open dialog is kept here. Most cards lead to the member list; those of scoring
 * teams lead to their contributions.
 */
import TeamIcon from '@mui/icons-material/Groups';
import PdfIcon from '@mui/icons-material/PictureAsPdfOutlined';
import { Box, Card, Tab, Tabs, Typography } from '@mui/material';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type {
  CheckedTeamEntry,
  TeamCupStandings,
  TeamCupTeamEntry,
} from '../../domain/results/teamCupStandings';
import { ExportButton } from '../../grids/export/ExportButton';
import { openPdfReport } from '../../grids/export/openPdfReport';
import { TeamCards } from './TeamCards';
import { teamListsOf, type CupFacts, type OverviewTab } from './teamCupModel';
import { buildTeamsOverviewReport, REPORT_NAMES } from './teamCupReports';
import { TeamContributionsDialog, TeamMembersDialog } from './TeamDetailsDialog';
import type { TeamExclusions } from './useTeamCupActions';

/**
 * The first item of each pair is also the key into the team lists and the report names, so a new
 * tab needs an entry in both. The second is a text to be translated, and the order here is the
 * order on the page.
 */
const TABS: [OverviewTab, label: string][] = [
  ['available', 'cups.available'],
  ['eligible', 'Eligible'],
  ['classified', 'Classified'],
];

interface TeamsOverviewPanelProps {
  standings: TeamCupStandings;
  cup: CupFacts;
  exclusions: TeamExclusions | null;
  tab: OverviewTab;
  onTabChange: (tab: OverviewTab) => void;
}

export function TeamsOverviewPanel({
  standings,
  cup,
  exclusions,
  tab,
  onTabChange,
}: TeamsOverviewPanelProps) {
  const { t } = useTranslation();
  const teams = useMemo(() => teamListsOf(standings), [standings]);
  // Holds the team as it was when clicked, so a refresh of the standings does not change an open
  // member list.
  const [membersOf, setMembersOf] = useState<TeamCupTeamEntry | null>(null);
  // Holds only the id, unlike membersOf. The row is looked up in the current standings, so an open
  // dialog follows a refresh and disappears if the team has lost its row.
  const [openRowId, setOpenRowId] = useState<string | null>(null);
  const openRow = standings.results.rows.find(({ id }) => id === openRowId);

  // A team without a roster gets no click action, as its member list would be empty.
  const cardOf = (team: TeamCupTeamEntry) => ({
    team,
    onClick: team.stats.rosterCount > 0 ? () => setMembersOf(team) : undefined,
  });
  // For teams listed with a problem. Only a team that the user has excluded gets the switch, since
  // turning it off can bring that team back. For a team with other reasons alone, the switch would
  // not remove the cause.
  const warningCardOf = (team: CheckedTeamEntry) => ({
    ...cardOf(team),
    reasons: team.reasons,
    exclusions: team.reasons.includes('excluded_by_user') ? exclusions : null,
  });
  // The file is named after the tab, for example eligible-teams. The report receives all lists,
  // and the tab tells it which part to print.
  const exportTab = () =>
    void openPdfReport(() => buildTeamsOverviewReport(tab, teams, cup, t), { fileName: `${tab}-teams` });

  // A tab's count covers its main list only: with 3 eligible and 2 ineligible teams the label says
  // 3, although the tab shows 5 cards. The key on the scrolling box makes React create it anew for
  // each tab, so a new tab starts at the top.
  return (
    <Card variant="outlined" sx={{ bgcolor: 'custom.modalBackground' }}>
      <Box
        sx={{
          display: 'flex',
          alignItems: 'center',
          gap: 1.5,
          px: 1.5,
          borderBottom: 1,
          borderColor: 'divider',
        }}
      >
        <TeamIcon />
        <Typography component="h2" noWrap sx={{ fontWeight: 700 }}>
          {t('Teams overview')}
        </Typography>
        <Tabs value={tab} onChange={(_event, next: OverviewTab) => onTabChange(next)} sx={{ flex: 1 }}>
          {TABS.map(([value, label]) => (
            <Tab
              key={value}
              value={value}
              label={`${t(label)} (${teams[value].length})`}
              data-tvk-cup-count={value}
            />
          ))}
        </Tabs>
        <ExportButton entries={[{ label: t(REPORT_NAMES[tab]), icon: PdfIcon, run: exportTab }]} />
      </Box>
      <Box key={tab} sx={{ maxHeight: 320, overflowY: 'auto', px: 1.5, pb: 1.5 }}>
        {tab === 'available' && (
          <TeamCards
            title={t('Teams found in cup races')}
            emptyText={t('No teams found for the selected races.')}
            cards={teams.available.map(cardOf)}
          />
        )}
        {tab === 'eligible' && (
          <>
            <TeamCards
              title={t('Teams meeting cup rules')}
              emptyText={t('No teams meet the cup rules yet.')}
              cards={teams.eligible.map((team) => ({ ...cardOf(team), tone: 'primary', exclusions }))}
            />
            <TeamCards title={t('Not eligible')} cards={teams.ineligible.map(warningCardOf)} />
          </>
        )}
        {tab === 'classified' && (
          <>
            <TeamCards
              title={t('Teams scoring in the cup')}
              emptyText={t('No teams have scored in the cup yet.')}
              cards={teams.classified.map((team) => ({
                team,
                tone: 'success',
                // Classified entries carry their result row, whose id opens the contributions in
                // place of the members.
                onClick: () => setOpenRowId(team.row.id),
              }))}
            />
            <TeamCards
              title={t('Classified but not scoring yet')}
              cards={teams.notScoring.map(warningCardOf)}
            />
          </>
        )}
      </Box>
      {membersOf && <TeamMembersDialog team={membersOf} onClose={() => setMembersOf(null)} />}
      {openRow && (
        <TeamContributionsDialog row={openRow} scoring={cup.scoring} onClose={() => setOpenRowId(null)} />
      )}
    </Card>
  );
}
