import { useState } from 'react';
import { GetCheckpointsListDocument, GetRacesListDocument } from '../../data/generated/graphql';
import type { Race } from '../../domain/generated/records';
import { useEventCheckpoints, useEventRaces } from '../../domain/stores/useEventData';
import { MenuFailure } from '../../ui/menus/MenuFailure';
import { MenuLoadingPlaceholder } from '../../ui/menus/MenuLoadingPlaceholder';
import { useFirstLoading } from '../../ui/menus/useFirstLoading';
import { ClassicalRaceDialog } from '../race-dialog/ClassicalRaceDialog';
import { AddRacesPanel } from './AddRacesPanel';
import { RacesMenuList } from './RacesMenuList';

/** The event's races in the side drawer, with the dialog that creates and changes them. */
export function RacesMenu({ event_token }: { event_token: string }) {
  const { races: allRaces, ...racesQuery } = useEventRaces(event_token);
  const { checkpoints, ...checkpointsQuery } = useEventCheckpoints(event_token);
  const [openRaceDialog, setOpenRaceDialog] = useState(false);
  const [raceToEdit, setRaceToEdit] = useState<Race | null>(null);

  const races = allRaces.filter((race) => race.race_token !== 'all');
  const hasCheckpoints = checkpoints.length > 0;
  const isIncomplete = races.length === 0 || !hasCheckpoints;
  const isLoading = useFirstLoading(isIncomplete && (racesQuery.loading || checkpointsQuery.loading));
  const hasFailed = isIncomplete && Boolean(racesQuery.error ?? checkpointsQuery.error);

  function openDialog(race: Race | null): void {
    setRaceToEdit(race);
    setOpenRaceDialog(true);
  }

  return (
    <>
      {isLoading && <MenuLoadingPlaceholder />}
      {hasFailed && <MenuFailure queries={[GetRacesListDocument, GetCheckpointsListDocument]} />}
      {!isLoading && !hasFailed && (
        <RacesMenuList racesList={races} hasCheckpoints={hasCheckpoints} onEdit={openDialog} />
      )}
      {hasCheckpoints && <AddRacesPanel onAddClassical={() => openDialog(null)} />}
      <ClassicalRaceDialog
        event_token={event_token}
        open={openRaceDialog}
        raceToEdit={raceToEdit}
        setRaceToEdit={setRaceToEdit}
        races={races}
        checkpoints={checkpoints}
        handleClose={() => setOpenRaceDialog(false)}
      />
    </>
  );
}
