import { useState } from 'react';
import type { Race } from '../../domain/generated/records';
import { useEventCheckpoints, useEventRaces } from '../../domain/stores/useEventData';
import { MenuLoadingPlaceholder } from '../../shell/workspace/MenuLoadingPlaceholder';
import { ClassicalRaceDialog } from '../race-dialog/ClassicalRaceDialog';
import { AddRacesPanel } from './AddRacesPanel';
import { RacesMenuList } from './RacesMenuList';

/** The event's races in the side drawer, with the dialog that creates and changes them. */
export function RacesMenu({ event_token }: { event_token: string }) {
  const { races: allRaces, loading: racesLoading } = useEventRaces(event_token);
  const { checkpoints, loading: checkpointsLoading } = useEventCheckpoints(event_token);
  const [openRaceDialog, setOpenRaceDialog] = useState(false);
  const [raceToEdit, setRaceToEdit] = useState<Race | null>(null);

  const races = allRaces.filter((race) => race.race_token !== 'all');
  const hasCheckpoints = checkpoints.length > 0;
  const isLoading = (racesLoading || checkpointsLoading) && !(races.length > 0 && hasCheckpoints);

  function openDialog(race: Race | null): void {
    setRaceToEdit(race);
    setOpenRaceDialog(true);
  }

  return (
    <>
      {isLoading ? (
        <MenuLoadingPlaceholder />
      ) : (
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
