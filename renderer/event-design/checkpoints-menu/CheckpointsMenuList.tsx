/*
 * Lists the event's checkpoints as menu rows, each of which can unfold to show its races. The
 * assignations of the whole event come in as one array, and each row picks its own by checkpoint
 * token and hands them to the race list. Opening goes to the checkpoint's dashboard, while editing
 * is passed up to the parent, which owns the dialog.
 */
import FlagOutlined from '@mui/icons-material/FlagOutlined';
import NotificationsOffOutlined from '@mui/icons-material/NotificationsOffOutlined';
import PlaceOutlined from '@mui/icons-material/PlaceOutlined';
import Collapse from '@mui/material/Collapse';
import List from '@mui/material/List';
import { useTheme } from '@mui/material/styles';
import { Fragment, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { Checkpoint, CheckpointAssignation } from '../../domain/generated/records';
import { processPassingsColor } from '../../grids/columns/colors';
import { openCheckpointDashboard } from '../../tabs/openTabs';
import { HintIcon } from '../../ui/dialogs/HintIcon';
import { MenuHint } from '../../ui/menus/MenuHint';
import { MenuRow } from '../../ui/menus/MenuRow';
import { UnfoldButton } from '../../ui/menus/UnfoldButton';
import { CheckpointRaceList } from './CheckpointRaceList';

interface CheckpointsMenuListProps {
  checkpointsList: readonly Checkpoint[];
  /**
   * Covers all checkpoints of the event, and may lack an entry for some of them.
   */
  filters: readonly CheckpointAssignation[];
  event_token: string;
  onEdit: (checkpoint: Checkpoint) => void;
}

export function CheckpointsMenuList({
  checkpointsList,
  filters,
  event_token,
  onEdit,
}: CheckpointsMenuListProps) {
  const { t } = useTranslation();
  const theme = useTheme();
  // Holds a single token, so unfolding one checkpoint folds the one that was open before. Null
  // means that all are folded.
  const [expanded, setExpanded] = useState<string | null>(null);

  // An event without checkpoints gets a hint with a help page instead of an empty list.
  if (checkpointsList.length === 0) {
    const text = t('No checkpoints defined. Checkpoints are essential in TVK');
    return <MenuHint icon={PlaceOutlined} text={text} helpPage="checkpoints" />;
  }
  return (
    <List disablePadding>
      {checkpointsList.map((checkpoint) => {
        // The notification mark needs an explicit false. A null or undefined show_notifications
        // shows no mark.
        const { checkpoint_token, process_passings, show_notifications } = checkpoint;
        const name = checkpoint.name ?? '';
        // Stays an array because the race list takes its checkpoint as the first element. If
        // nothing matches, the row shows 0 and the unfolded part shows its hint.
        const assigned = filters.filter((entry) => entry.checkpoint_token === checkpoint_token);
        // The race list is mounted only while its row is unfolded or still folding up, so folded
        // rows do not group passes or look up races.
        const isExpanded = expanded === checkpoint_token;
        return (
          <Fragment key={checkpoint_token}>
            <MenuRow
              icon={PlaceOutlined}
              iconColor={processPassingsColor(process_passings, theme)}
              iconTooltip={t(
                process_passings ? 'Checkpoint is open and processing passings' : 'Checkpoint is closed',
              )}
              name={name}
              marks={
                show_notifications === false && (
                  <HintIcon
                    icon={NotificationsOffOutlined}
                    text={t('Notifications disabled for this checkpoint')}
                    size={16}
                  />
                )
              }
              secondLine={
                <>
                  {assigned[0]?.races?.length ?? 0}
                  <FlagOutlined sx={{ fontSize: 16 }} titleAccess={t('Races')} />
                </>
              }
              onOpen={() => openCheckpointDashboard(checkpoint)}
              onEdit={() => onEdit(checkpoint)}
              end={
                <UnfoldButton
                  label={`${t('Races')}: ${name}`}
                  isUnfolded={isExpanded}
                  onToggle={() => setExpanded(isExpanded ? null : checkpoint_token)}
                />
              }
            />
            <Collapse in={isExpanded} unmountOnExit>
              <CheckpointRaceList filters={assigned} event_token={event_token} />
            </Collapse>
          </Fragment>
        );
      })}
    </List>
  );
}
