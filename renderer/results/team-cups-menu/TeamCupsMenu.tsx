/*
 * Lists the team cups of an event and lets the operator add, edit or delete them in one dialog.
 * The edited state drives that dialog: null keeps it closed, a cup from the list opens it for
 * editing, and a default cup opens it for a new entry. Saving and deleting both go through
 * closeAfter, which closes the dialog once the change has succeeded. The event's races are needed
 * as well, since without any race no cup can be added here.
 */
import { useQuery } from '@apollo/client/react';
import Add from '@mui/icons-material/Add';
import { Box, Button, Tooltip } from '@mui/material';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { GetRacesListDocument, GetTeamCupsDocument } from '../../data/generated/graphql';
import type { TeamCup } from '../../domain/generated/records';
import { createDefaultTeamCup } from '../../domain/rules/teamCup';
import { useEventRaces } from '../../domain/stores/useEventData';
import { openTeamCup } from '../../tabs/openTabs';
import { MenuFailure } from '../../ui/menus/MenuFailure';
import { MenuLoadingPlaceholder } from '../../ui/menus/MenuLoadingPlaceholder';
import { useFirstLoading } from '../../ui/menus/useFirstLoading';
import { showSuccessToast } from '../../ui/toasts/toasts';
import { TeamCupEditorDialog } from '../team-cup-editor/TeamCupEditorDialog';
import { useTeamCupChanges } from '../team-cup-editor/useTeamCupChanges';
import { TeamCupsList } from './TeamCupsList';

export function TeamCupsMenu({ event_token }: { event_token: string }) {
  const { t } = useTranslation();
  const { races, loading: areRacesLoading } = useEventRaces(event_token);
  const cups = useQuery(GetTeamCupsDocument, {
    variables: { event_token },
    fetchPolicy: 'cache-and-network',
  });
  // While the query has no data for its current variables, the previous result stays on screen
  // instead of an empty list.
  const teamCups = (cups.data ?? cups.previousData)?.getTeamCups;
  const { saveTeamCup, deleteTeamCup } = useTeamCupChanges(event_token);
  const [edited, setEdited] = useState<TeamCup | null>(null);
  // An empty list counts as unloaded while either query is running, so that an empty cached answer
  // does not look final.
  const isLoading = useFirstLoading(!teamCups?.length && (cups.loading || areRacesLoading));

  // If the change is rejected, the two steps after the await are skipped: no success toast
  // appears, and the dialog keeps the operator's input. The rejection is passed on to the dialog's
  // callback.
  async function closeAfter(change: Promise<void>, message: string): Promise<void> {
    await change;
    showSuccessToast(message);
    setEdited(null);
  }

  if (isLoading) return <MenuLoadingPlaceholder />;
  // A failed refresh does not replace cups that are already known; the failure appears only when
  // there is no list at all.
  if (!teamCups && cups.error) return <MenuFailure queries={[GetTeamCupsDocument, GetRacesListDocument]} />;
  return (
    <>
      <TeamCupsList
        teamCups={teamCups ?? []}
        eventToken={event_token}
        hasRaces={races.length > 0}
        onEdit={setEdited}
        onOpenTab={({ id, name }) => openTeamCup(t, id ?? '', name)}
      />
      {races.length > 0 && (
        <Box sx={{ display: 'flex', justifyContent: 'center', p: 2 }}>
          <Tooltip describeChild title={t('Define a new team cup')} placement="right">
            <Button
              size="small"
              variant="contained"
              startIcon={<Add />}
              onClick={() => setEdited(createDefaultTeamCup())}
            >
              {t('Add New')}
            </Button>
          </Tooltip>
        </Box>
      )}
      <TeamCupEditorDialog
        open={edited !== null}
        event_token={event_token}
        teamCup={edited}
        races={races}
        onClose={() => setEdited(null)}
        onSave={(cup) => closeAfter(saveTeamCup(cup), 'Team cup saved')}
        onDelete={(id) => closeAfter(deleteTeamCup(id), 'Team cup deleted')}
      />
    </>
  );
}
