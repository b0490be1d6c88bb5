import type { TeamCupResultRow } from '../../domain/results/teamCupStandings';
import { teamCupPointsDisplay, totalLabel, type TeamCupScoring } from '../../domain/rules/teamCup';
import { participantStatusColor, rankChip } from './cellParts';
import type { ColumnFactoryOptions, GridColumn } from './columnModel';

const CENTERED = { align: 'center', headerAlign: 'center', groupable: false } as const;

export function teamCupRankColumn({ t, theme }: ColumnFactoryOptions): GridColumn<TeamCupResultRow> {
  return {
    field: 'rank',
    headerName: t('Rank'),
    type: 'number',
    width: 72,
    ...CENTERED,
    renderCell: ({ row }) => rankChip(row.rank, theme),
  };
}

export function teamCupTeamColumn({ t, theme }: ColumnFactoryOptions): GridColumn<TeamCupResultRow> {
  const style = {
    color: theme.palette.text.primary,
    fontWeight: 600,
    overflow: 'hidden',
    textOverflow: 'ellipsis',
  };
  return {
    field: 'team',
    headerName: t('Team'),
    type: 'string',
    flex: 1,
    minWidth: 180,
    renderCell: ({ row }) => (
      <span title={row.team} style={style}>
        {row.team}
      </span>
    ),
  };
}

export function teamCupPointsColumn(
  { t, theme }: ColumnFactoryOptions,
  scoring: TeamCupScoring,
): GridColumn<TeamCupResultRow> {
  return {
    field: 'points',
    headerName: t(totalLabel(scoring)),
    type: scoring.mode === 'TIME' ? 'string' : 'number',
    width: 110,
    ...CENTERED,
    valueFormatter: (points) => teamCupPointsDisplay(points, scoring),
    renderCell: ({ row }) => (
      <strong style={{ color: participantStatusColor('FINISH', theme) }}>
        {teamCupPointsDisplay(row.points, scoring)}
      </strong>
    ),
  };
}
