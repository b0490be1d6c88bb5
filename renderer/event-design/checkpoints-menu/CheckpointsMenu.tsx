/*
 * Loads an event's checkpoints and their race assignations, and shows them as a menu with a button
 * for new checkpoints. A placeholder, a failure message or the list appears, depending on the two
 * queries. The menu owns the dialog's open flag and the checkpoint to edit, and passes the setters
 * down so that the dialog can close and clear itself.
 */
import { useQuery } from '@apollo/client/react';
import Add from '@mui/icons-material/Add';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Tooltip from '@mui/material/Tooltip';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import {
  GetCheckpointsListDocument,
  GetCheckpointsRacesAssignationDetailedDocument,
} from '../../data/generated/graphql';
import type { Checkpoint } from '../../domain/generated/records';
import { useEventCheckpoints } from '../../domain/stores/useEventData';
import { MenuFailure } from '../../ui/menus/MenuFailure';
import { MenuLoadingPlaceholder } from '../../ui/menus/MenuLoadingPlaceholder';
import { useFirstLoading } from '../../ui/menus/useFirstLoading';
import { CheckpointDialog } from '../checkpoint-dialog/CheckpointDialog';
import { CheckpointsMenuList } from './CheckpointsMenuList';

export function CheckpointsMenu({ event_token }: { event_token: string }) {
  const { t } = useTranslation();
  const { checkpoints, loading, error } = useEventCheckpoints(event_token);
  // Shows cached assignations at once and still asks the server, so the list can update after it
  // appears.
  const assignations = useQuery(GetCheckpointsRacesAssignationDetailedDocument, {
    variables: { event_token },
    fetchPolicy: 'cache-and-network',
  });
  const filters = assignations.data?.getCheckpointsRacesAssignationDetailed ?? [];
  const [openCheckpointDialog, setOpenCheckpointDialog] = useState(false);
  const [checkpointToEdit, setCheckpointToEdit] = useState<Checkpoint | null>(null);

  // One empty result is enough: 5 checkpoints with 0 assignations count as incomplete. That alone
  // is no failure, since an event may simply have none.
  const isIncomplete = checkpoints.length === 0 || filters.length === 0;
  const isLoading = useFirstLoading(isIncomplete && (loading || assignations.loading));
  // An error counts only while something is empty, so a failed refresh does not replace a list
  // that is already filled.
  const hasFailed = isIncomplete && Boolean(error ?? assignations.error);

  // Null opens an empty form for a new checkpoint. React batches both updates, so the dialog opens
  // with the right checkpoint already set.
  function openDialog(checkpoint: Checkpoint | null): void {
    setCheckpointToEdit(checkpoint);
    setOpenCheckpointDialog(true);
  }

  return (
    <>
      {isLoading && <MenuLoadingPlaceholder />}
      {hasFailed && (
        <MenuFailure queries={[GetCheckpointsListDocument, GetCheckpointsRacesAssignationDetailedDocument]} />
      )}
      {!isLoading && !hasFailed && (
        <CheckpointsMenuList
          checkpointsList={checkpoints}
          filters={filters}
          event_token={event_token}
          onEdit={openDialog}
        />
      )}
      <Box sx={{ display: 'flex', justifyContent: 'center', p: 2 }}>
        <Tooltip describeChild title={t('New checkpoint')} placement="right">
          <Button size="small" variant="contained" startIcon={<Add />} onClick={() => openDialog(null)}>
            {t('Add New')}
          </Button>
        </Tooltip>
      </Box>
      <CheckpointDialog
        open={openCheckpointDialog}
        handleClose={() => setOpenCheckpointDialog(false)}
        event_token={event_token}
        checkpointToEdit={checkpointToEdit}
        setCheckpointToEdit={setCheckpointToEdit}
      />
    </>
  );
}
