/*
 * Loads the races and checkpoints of an event and decides whether the menu shows a placeholder, a
 * failure or the list. It also owns the state of the two race dialogs: the list and the add panel
 * only ask for a dialog through callbacks. Both dialogs stay rendered and receive the same event
 * data.
 */
import { useState } from 'react';
import { GetCheckpointsListDocument, GetRacesListDocument } from '../../data/generated/graphql';
import type { Race } from '../../domain/generated/records';
import { useEventCheckpoints, useEventRaces } from '../../domain/stores/useEventData';
import { MenuFailure } from '../../ui/menus/MenuFailure';
import { MenuLoadingPlaceholder } from '../../ui/menus/MenuLoadingPlaceholder';
import { isLapsRace } from '../../ui/menus/raceIcon';
import { useFirstLoading } from '../../ui/menus/useFirstLoading';
import { ClassicalRaceDialog } from '../race-dialog/ClassicalRaceDialog';
import { TimeTrialRaceDialog } from '../race-dialog/TimeTrialRaceDialog';
import { AddRacesPanel } from './AddRacesPanel';
import { CourseDesignerButton } from './CourseDesignerButton';
import { RacesMenuList } from './RacesMenuList';

export function RacesMenu({ event_token }: { event_token: string }) {
  const { races: allRaces, ...racesQuery } = useEventRaces(event_token);
  const { checkpoints, ...checkpointsQuery } = useEventCheckpoints(event_token);
  const classical = useDialogState();
  const laps = useDialogState();

  // The entry with the token 'all' is left out here, so neither the list, the course designer
  // button nor the dialogs receive it.
  const races = allRaces.filter((race) => race.race_token !== 'all');
  const hasCheckpoints = checkpoints.length > 0;
  // Loading and errors matter only while one of the lists is empty. With 3 races and 5 checkpoints
  // present, a failing reload leaves the list on screen.
  const isIncomplete = races.length === 0 || !hasCheckpoints;
  const isLoading = useFirstLoading(isIncomplete && (racesQuery.loading || checkpointsQuery.loading));
  const hasFailed = isIncomplete && Boolean(racesQuery.error ?? checkpointsQuery.error);

  // The timing format picks the dialog, so a race is edited in the same kind of dialog that
  // creates it.
  const edit = (race: Race) => (isLapsRace(race.timing_format) ? laps : classical).show(race);
  const event = { event_token, races, checkpoints };

  return (
    <>
      {isLoading && <MenuLoadingPlaceholder />}
      {hasFailed && <MenuFailure queries={[GetRacesListDocument, GetCheckpointsListDocument]} />}
      {!isLoading && !hasFailed && (
        <RacesMenuList racesList={races} checkpoints={checkpoints} onEdit={edit} />
      )}
      {hasCheckpoints && (
        <AddRacesPanel onAddClassical={() => classical.show(null)} onAddLaps={() => laps.show(null)} />
      )}
      {hasCheckpoints && <CourseDesignerButton event_token={event_token} races={races} />}
      <ClassicalRaceDialog {...event} {...classical.props} />
      <TimeTrialRaceDialog {...event} {...laps.props} />
    </>
  );
}

/**
 * Each call holds its own state, which keeps the two dialogs independent. Closing only clears the
 * open flag; the race stays until show replaces it.
 */
function useDialogState() {
  const [open, setOpen] = useState(false);
  const [raceToEdit, setRaceToEdit] = useState<Race | null>(null);
  /** Null opens the dialog for a new race. */
  function show(race: Race | null): void {
    setRaceToEdit(race);
    setOpen(true);
  }
  return { show, props: { open, raceToEdit, setRaceToEdit, handleClose: () => setOpen(false) } };
}
