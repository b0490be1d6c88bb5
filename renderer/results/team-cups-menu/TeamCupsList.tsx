import { useQuery } from '@apollo/client/react';
import TeamIcon from '@mui/icons-material/Groups';
import EligibleIcon from '@mui/icons-material/TaskAlt';
import { List } from '@mui/material';
import { useTranslation } from 'react-i18next';
import { GetTeamCupsSummaryDocument } from '../../data/generated/graphql';
import { parseJsonObject } from '../../data/mutationResults';
import type { TeamCup } from '../../domain/generated/records';
import { PARTICIPANTS_REFETCH_MIN_INTERVAL_MS } from '../../domain/stores/passingEvents';
import { areaIcons } from '../../tabs/areaIcons';
import { useRefetchInMenu } from '../../tabs/useRefetchInMenu';
import { MenuHint } from '../../ui/menus/MenuHint';
import { MenuRow } from '../../ui/menus/MenuRow';

interface TeamCupsListProps {
  teamCups: readonly TeamCup[];
  eventToken: string;
  hasRaces: boolean;
  onEdit: (cup: TeamCup) => void;
  onOpenTab: (cup: TeamCup) => void;
}

interface TeamCupsSummary {
  items?: { id: string; eligible_teams_count: number }[];
}

export function TeamCupsList({ teamCups, eventToken, hasRaces, onEdit, onOpenTab }: TeamCupsListProps) {
  const { t } = useTranslation();
  const { data, refetch } = useQuery(GetTeamCupsSummaryDocument, {
    variables: { event_token: eventToken },
    fetchPolicy: 'cache-and-network',
    nextFetchPolicy: 'cache-first',
    skip: teamCups.length === 0,
  });
  useRefetchInMenu({ event_token: eventToken, race_token: null }, PARTICIPANTS_REFETCH_MIN_INTERVAL_MS, () =>
    teamCups.length > 0 ? refetch() : Promise.resolve(),
  );
  const summary = parseJsonObject<TeamCupsSummary>(data?.getTeamCupsSummary);
  const countOf = (cup: TeamCup) =>
    summary?.items?.find(({ id }) => id === cup.id)?.eligible_teams_count ?? cup.classifiedTeamsCount ?? 0;

  if (!hasRaces) {
    return (
      <MenuHint
        icon={areaIcons.teamCups}
        text={t('Team Cups need races. Create a race first')}
        helpPage="create-races"
      />
    );
  }
  if (teamCups.length === 0) {
    const text = t('No team cups created yet. Create cups to reward clubs, corporate teams, or federations');
    return <MenuHint icon={areaIcons.teamCups} text={text} helpPage="create-team-cup" />;
  }
  return (
    <List dense>
      {teamCups.map((cup) => (
        <MenuRow
          key={cup.id}
          icon={TeamIcon}
          name={cup.name || t('Untitled Team Cup')}
          secondLine={
            <>
              <EligibleIcon sx={{ fontSize: 14 }} />
              <span style={{ whiteSpace: 'nowrap' }}>
                {t('{{count}} teams eligible', { count: countOf(cup) })}
              </span>
            </>
          }
          onOpen={() => onOpenTab(cup)}
          onEdit={() => onEdit(cup)}
        />
      ))}
    </List>
  );
}
