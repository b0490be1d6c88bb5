/*
 * Runs the drawer's provider inside the real guard for unsaved edits and checks when the guard's
 * dialog appears and what is shown after each answer. `Shown` renders nothing but hands both
 * context values to the tests, which then drive the drawer through them or through
 * `openParticipant`. Each test starts with no tabs, an empty local storage and a closed drawer.
 */
import { act, cleanup, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, it, vi } from 'vitest';
import { uiStateVar } from '../../data/reactiveVars';
import { closeParticipantDrawer } from '../../tabs/participantDrawerSlots';
import { uiOperations } from '../../tabs/uiState';
import { useUnsavedParticipantChanges } from '../../tabs/unsavedParticipantChanges';
import { renderInPage } from '../../testing/renderInPage';
import { openParticipant } from '../openParticipant';
import { UnsavedParticipantChangesProvider } from '../participant-record/UnsavedParticipantChangesProvider';
import {
  DRAWER_GUARD_ID,
  ParticipantDrawerProvider,
  useParticipantDrawer,
} from './ParticipantDrawerProvider';

/**
 * Set again on each render of `Shown`, so a test must read them after `act` and not keep an older
 * copy.
 */
let drawer: ReturnType<typeof useParticipantDrawer>;
let guard: ReturnType<typeof useUnsavedParticipantChanges>;
function Shown() {
  drawer = useParticipantDrawer();
  guard = useUnsavedParticipantChanges();
  return null;
}

/**
 * The bib becomes part of the tab's label: Ana gives "# 12. Ana Silva", while Bia, who has none,
 * gives just "Bia".
 */
const ana = { participant_token: 'a', bib: '12', name: 'Ana', lastname: 'Silva' };
const bia = { participant_token: 'b', name: 'Bia' };
const tabs = () => uiStateVar().activeTabs.map(({ tabLabel }) => tabLabel);
const openInTab = () => drawer.requestOpenInTab(() => openParticipant(ana, { inTab: true }));
const press = async (name: string) => userEvent.click(await screen.findByRole('button', { name }));
const dialogClosed = () => waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());

beforeEach(() => {
  uiOperations.clearUi();
  localStorage.clear();
  const { unmount } = renderInPage(
    <UnsavedParticipantChangesProvider>
      <ParticipantDrawerProvider>
        <Shown />
      </ParticipantDrawerProvider>
    </UnsavedParticipantChangesProvider>,
  );
  // Vitest runs the returned function after each test. Unmounting also takes the drawer's opener
  // and closer out of their slots.
  return () => {
    unmount();
    cleanup();
  };
});

const leaving = vi.fn();
// The columns are the end of the question, the action that leaves the participant, the token shown
// afterwards and the tabs open afterwards. Closing is tried twice, through the context and through
// the slot.
it.each([
  ['opening another participant', () => openParticipant(bia), 'b', []],
  ['opening this participant in a tab', openInTab, null, ['# 12. Ana Silva']],
  ['closing the participant', () => drawer.requestClose(), null, []],
  ['closing the participant', () => closeParticipantDrawer(leaving), null, []],
])('asks about unsaved edits before %s', async (what, leave, shownAfter, tabsAfter) => {
  const question = `Save or discard your changes before ${what}.`;
  // First round, without edits: the action takes effect at once, with no question.
  act(() => openParticipant(ana));
  await act(async () => leave());
  expect([drawer.participantToken, tabs()]).toEqual([shownAfter, tabsAfter]);
  act(uiOperations.clearUi);

  act(() => openParticipant(ana));
  act(() => drawer.setDirty(true));
  // The same token with a new name counts as the same participant, so there is no question and the
  // drawer stays dirty.
  act(() => openParticipant({ ...ana, name: 'Anna' }));
  expect(screen.queryByRole('dialog')).toBeNull();
  await act(async () => leave());
  await screen.findByText(question);
  // Cancel must drop the pending action: Ana stays and no tab opens.
  await press('Cancel');
  await dialogClosed();
  expect([drawer.participantToken, tabs()]).toEqual(['a', []]);

  await act(async () => leave());
  await press('Discard');
  await dialogClosed();
  expect([drawer.participantToken, tabs()]).toEqual([shownAfter, tabsAfter]);
  // Discarding has cleared the dirty flag, so this close needs no answer. Were the flag still set,
  // the drawer would stay open behind a new question.
  act(() => drawer.requestClose());
  expect(drawer.drawerOpen).toBe(false);
});

it('opens the next participant only if saving succeeds', async () => {
  // The first save fails and the second succeeds, so one dialog covers both results.
  const save = vi.fn().mockResolvedValueOnce(false).mockResolvedValueOnce(true);
  act(() => openParticipant(ana));
  act(() => {
    guard!.register(DRAWER_GUARD_ID, { ready: true, hasEdits: true, save });
    drawer.setDirty(true);
  });
  act(() => openParticipant(bia));
  await press('Save');
  await screen.findByText('Could not save participant changes. Your changes are still available.');
  expect(drawer.participantToken).toBe('a');
  await press('Save');
  await dialogClosed();
  expect(drawer.participant).toEqual(bia);
});

it("switches to the participant's tab if it is already open", () => {
  openParticipant(ana, { inTab: true });
  act(() => openParticipant(bia));
  act(() => openParticipant(ana));
  expect([drawer.drawerOpen, tabs()]).toEqual([false, ['# 12. Ana Silva']]);

  // A blank token counts as no token. The request is ignored and the one open tab stays.
  act(() => openParticipant({ participant_token: ' ' }));
  expect([drawer.drawerOpen, tabs().length]).toEqual([false, 1]);
  act(() => openParticipant(bia));
  act(() => drawer.setDirty(true));
  // Closes at once although the drawer is dirty, because a deleted participant has nothing left to
  // save.
  act(() => drawer.closeAfterDelete());
  expect(drawer.drawerOpen).toBe(false);
});

// The cleanup unmounts the provider and so empties the opener's slot. `openParticipant` then falls
// back to a tab.
it('opens the participant in a tab if no drawer is mounted', () => {
  cleanup();
  openParticipant(bia);
  expect(tabs()).toEqual(['Bia']);
});
