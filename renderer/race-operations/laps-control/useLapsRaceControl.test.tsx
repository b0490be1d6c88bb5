/*
 * Tests the laps race hook and the pause widget against a fake backend whose answers each test
 * supplies. The helper renders the hook with default props for a race won by W and returns ways to
 * read the winner and to deliver a new flag. The tests cover clearing a winner, refused and
 * failing requests, the participant menu and the messages after starting a pause.
 */
import { act, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { toLocalIsoString } from '../../domain/formats/dates';
import type { ContextMenuAction } from '../../grids/panels/contextMenuOptions';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderHookInPage, renderInPage } from '../../testing/renderInPage';
import type { LapsControlRow } from './lapsControlRows';
import { RacePauseWidget } from './RacePauseWidget';
import { useLapsRaceControl, type LapsRaceControlProps } from './useLapsRaceControl';

/**
 * Starts now and lasts one hour, so the race is running, within its limit and processing passings.
 * Otherwise the widget would block the start of a pause.
 */
const race = {
  race_token: 'R',
  timing_format: 'TIME_TRIAL',
  duration_limit_ms: 3_600_000,
  process_passings: true,
  start_timestamp: toLocalIsoString(new Date()),
};
/**
 * The time is the same for each winner, so two flags differ only by the token: "W 11:00" and "V
 * 11:00".
 */
const wonBy = (checkered_by: string) => ({ show_checkered: true, checkered_by, checkered_at_ts: '11:00' });
const failing = (message: string) => () => Promise.reject(new Error(message));

function control(answers: ConstructorParameters<typeof FakeBackend>[0], changes: object = {}) {
  const refetchRaceResults = vi.fn();
  const given = {
    event_token: 'E',
    raceToken: 'R',
    race,
    page: { results: [] },
    timeTrialProgress: wonBy('W'),
  };
  // The changes come last so that a test can replace any default. The cast is needed because the
  // props are only partly filled.
  const initialProps = { ...given, refetchRaceResults, ...changes } as unknown as LapsRaceControlProps;
  const { result, rerender } = renderHookInPage(useLapsRaceControl, {
    backend: new FakeBackend(answers),
    initialProps,
  });
  return {
    result,
    refetchRaceResults,
    // Reads the current result at each call, because a rerender replaces it. Gives undefined if no
    // flag is shown.
    winner: () => result.current.state.checkered?.winnerToken,
    // Reuses the initial props, so the race and the refetch mock stay the same and only the flag
    // changes.
    deliver: (winner: string) => rerender({ ...initialProps, timeTrialProgress: wonBy(winner) }),
  };
}

it('hides a cleared winner until the backend reports a different winner', async () => {
  const { result, winner, deliver } = control({ removeLapsRaceWinner: () => 'SUCCESS' });
  await act(() => result.current.clearWinner());
  // The same flag arrives again, as in a page that was loaded before the winner was cleared.
  deliver('W');
  expect(winner()).toBeUndefined();
  deliver('V');
  expect(winner()).toBe('V');
  // V has ended the hiding, so W counts as a new flag although it was cleared before.
  deliver('W');
  expect(winner()).toBe('W');
});

it('keeps the winner if the backend refuses to clear the winner', async () => {
  const { result, winner, refetchRaceResults } = control({
    // Covers both ways to fail: an answer that is not a success, and a rejected request. Both must
    // end in the fixed message.
    removeLapsRaceWinner: () => 'NO',
    finishTTRace: failing('Gone'),
  });
  await act(() => result.current.clearWinner());
  await act(() => result.current.finishRace());
  await screen.findByText('Unable to clear winner. Please try again.');
  await screen.findByText('Unable to finish time trial race. Please try again.');
  expect(winner()).toBe('W');
  expect(refetchRaceResults).not.toHaveBeenCalled();
});

it('offers to set the winner of a race without a time limit', async () => {
  const saveParticipantInfo = vi.fn(failing('ExistingCheckeredReviewRequired'));
  // The crossing option adds the entry for the first reading to the menu.
  const overLaps = { ...race, duration_limit_ms: null, initial_finish_crossing: true };
  const { result } = control({ saveParticipantInfo }, { race: overLaps });
  const row = { participant_token: 'P', bib: '1', tt_initial_section_missing: true } as LapsControlRow;
  const menu = result.current.menuOf([row], row) as ContextMenuAction[];
  expect(menu.slice(0, 5).map(({ label }) => label)).toEqual([
    'Set participant #1 as winner',
    undefined,
    'Add passing for #1',
    'Swap participant #1',
    'First reading is the initial section (no lap)',
  ]);
  // Index 4 is the entry for the first reading. It inverts the flag of the row, so true is saved
  // as false.
  act(() => menu[4]!.onClick());
  await screen.findByText(/^Review the race checkered flag/);
  expect(saveParticipantInfo.mock.lastCall!.at(0)).toMatchObject({
    participant: { participant_token: 'P', tt_initial_section_missing: false },
  });
});

// An answer that means failure gives the general message, a rejected request gives its own
// message, and " ok" counts as success.
it.each([
  [() => 'FAILED', 'Unable to start pause. Please try again.'],
  [failing('Connection lost'), 'Connection lost'],
  [() => ' ok', 'Pause started.'],
])('reports whether the pause was started (%#)', async (startRedFlag, text) => {
  const backend = new FakeBackend({ startRedFlag });
  renderInPage(<RacePauseWidget event_token="E" raceToken="R" race={race} />, { backend });
  await userEvent.click(screen.getByRole('button', { name: 'Start pause' }));
  await screen.findByText(text);
  // The race prop never changes here, so the list stays empty even after a successful start.
  screen.getByText('No pauses recorded');
  // The button must be usable again after each of the three outcomes.
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Start pause' }).disabled).toBe(false);
});
