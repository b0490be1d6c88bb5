/*
 * Tests the team cup view against a fake backend with one cup, one race and one runner. The
 * standings come from the real builder, so the counts on the tabs depend on the actual cup rules.
 * Each test starts through openCup, which waits for the first read and opens the eligible tab.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import type { TeamCup } from '../../domain/generated/records';
import { buildTeamCupStandings } from '../../domain/results/teamCupStandings';
import { emitPassingEvent } from '../../domain/stores/passingEvents';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderInPage } from '../../testing/renderInPage';
import { TeamCupView } from './TeamCupView';

vi.mock('../../data/AppConfigurationProvider', () => ({
  useAppConfiguration: () => ({ eventConfig: { status: 'PUBLISHED' } }),
}));
// The last test switches to fake timers. Restoring them here keeps a failure halfway through it
// from leaving later tests with a stopped clock.
afterEach(() => vi.useRealTimers());

const CUP: TeamCup = { id: 'C', name: 'Clubs', raceRules: [{ raceToken: 'R' }] };
const runner = {
  participant_token: 'P',
  team: 'Owls',
  participant_status: 'FINISH',
  rankings: { global_rank: 1 },
};
/**
 * The same runner is both participant and result, which makes Owls one eligible and one classified
 * team.
 */
const standings = buildTeamCupStandings(CUP, {}, [
  { race_token: 'R', name: '10K', participants: [runner], results: [runner] },
]);

async function openCup(listed: TeamCup[]) {
  // A mock function, so that a test can count the reads and later replace the answer.
  const getTeamCupState = vi.fn<() => unknown>(() => JSON.stringify({ ...standings, teamCup: CUP }));
  const backend = new FakeBackend({
    getTeamCups: () => listed,
    getTeamCupState,
    // Saving fails by default, which lets the exclusion test see the switch return to its old
    // position.
    saveTeamCup: () => Promise.reject(new Error('The disk is full.')),
    makeTeamCupPublicationWithCore: () => 'NoResultsToPublish',
  });
  renderInPage(<TeamCupView event_token="E" teamCupId="C" teamCupName="Clubs" />, { backend });
  // This tab label appears only after the state has loaded, so the tests continue with a filled
  // view.
  fireEvent.click(await screen.findByText('Eligible (1)'));
  return { backend, getTeamCupState };
}

it('does not offer to publish a deleted cup', async () => {
  await openCup([]);
  expect(screen.queryByLabelText('Exclude team')).toBeNull();
  expect(screen.queryByLabelText('Publish')).toBeNull();
});

it('shows an error if the cup cannot be published or a team cannot be excluded', async () => {
  await openCup([CUP]);
  fireEvent.click(screen.getByLabelText('Publish'));
  await screen.findByText('There are no finished results to publish yet.');

  const exclusion = screen.getByLabelText<HTMLInputElement>('Exclude team');
  fireEvent.click(exclusion);
  // The switch changes before the save has finished, and goes back once the rejection arrives.
  expect(exclusion.checked).toBe(true);
  await screen.findByText('The disk is full.');
  await waitFor(() => expect(exclusion.checked).toBe(false));
});

it('keeps the standings after a failed refresh', async () => {
  const { backend, getTeamCupState } = await openCup([CUP]);
  // Switched on only after openCup, because its findByText needs a running clock.
  vi.useFakeTimers();
  getTeamCupState.mockImplementation(() => Promise.reject(new Error('away')));
  const passing = (race_token: string) => {
    emitPassingEvent({ event_token: 'E', race_token });
    return act(() => vi.advanceTimersByTimeAsync(5000));
  };
  // A passing in a race outside the cup must not cause a second read.
  await passing('other');
  expect(getTeamCupState).toHaveBeenCalledOnce();
  await passing('R');
  vi.useRealTimers();
  await screen.findByText('Unable to refresh team cup results');
  screen.getByText('Classified (1)');

  // This read never finishes, so the count of 0 expected below must come from the reset itself and
  // not from a new answer.
  getTeamCupState.mockImplementation(() => new Promise(() => undefined));
  act(() => backend.send('RaceReset', { raceReset: { event_token: 'E', race_token: 'R' } }));
  await screen.findByText('Classified (0)');
});
