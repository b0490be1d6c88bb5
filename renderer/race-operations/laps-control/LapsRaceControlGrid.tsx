/*
 * Renders the control grid of a laps race, with the progress header, the pause widget for races
 * with a time limit, and the participant dialogs. Race state and actions come from
 * `useLapsRaceControl`, while rows and columns are built from the deferred results page. The
 * winner token links the two, because it goes from the state into the rows.
 */
import { useMemo } from 'react';
import { RaceControlGrid } from '../race-control/RaceControlGrid';
import { useDeferredPage } from '../race-control/useDeferredPage';
import { buildLapsControlRows } from './lapsControlRows';
import { LapsRaceProgressHeader } from './LapsRaceProgressHeader';
import { RacePauseWidget } from './RacePauseWidget';
import { HIDDEN_AT_FIRST, useLapsControlColumns } from './useLapsControlColumns';
import { useLapsRaceControl, type LapsRaceControlProps } from './useLapsRaceControl';

export function LapsRaceControlGrid(props: LapsRaceControlProps) {
  const { race, timekeeping, genderMapping } = props;
  // Gets the original props, so the header's state does not depend on the deferred page used for
  // the rows below.
  const { state, ...control } = useLapsRaceControl(props);

  const page = useDeferredPage(props.page);
  const { results } = page;
  const winnerToken = state.checkered?.winnerToken ?? null;
  // What remains beside `rows` is the sector definitions and best sector times, which the columns
  // need.
  const { rows, ...sectors } = useMemo(
    () => buildLapsControlRows({ results, winnerToken }),
    [results, winnerToken],
  );
  const hasInitialSection = race.initial_finish_crossing === true;
  const columns = useLapsControlColumns({ sectors, hasInitialSection, timekeeping, genderMapping });

  // `page` follows the spread, so the deferred page replaces the one in the props.
  return (
    <>
      <RaceControlGrid
        {...props}
        page={page}
        stateKey="raceControl"
        columns={columns}
        hiddenAtFirst={HIDDEN_AT_FIRST}
        rows={rows}
        menuOf={control.menuOf}
        controls={
          <>
            <LapsRaceProgressHeader
              state={state}
              onClearWinner={control.clearWinner}
              onFinishRace={control.finishRace}
              isFinishingRace={control.isFinishingRace}
            />
            {state.hasTimeLimit && (
              <RacePauseWidget event_token={props.event_token} raceToken={props.raceToken} race={race} />
            )}
          </>
        }
      />
      {control.participantActionDialogs}
    </>
  );
}
