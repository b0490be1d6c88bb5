import { act, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useEffect } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { useTabState } from '../../tabs/tabMemory';
import type { NewTab } from '../../tabs/tabTypes';
import { TAB_TYPE } from '../../tabs/tabTypes';
import { uiOperations } from '../../tabs/uiState';
import { UnsavedParticipantChangesContext } from '../../tabs/unsavedParticipantChanges';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderInPage } from '../../testing/renderInPage';
import { showErrorToast } from '../../ui/toasts/toasts';
import { TabGuardProvider, useTabGuard } from '../exit/TabGuard';
import { WorkspaceTabs } from './WorkspaceTabs';

/**
 * Counts the designers that are mounted at the moment, so 1 means that the course is still alive
 * behind another tab.
 */
const mounted = vi.hoisted(() => ({ designer: 0 }));
vi.mock('../../ui/toasts/toasts', () => ({ showErrorToast: vi.fn() }));
// Vitest moves this call above the imports. The factory can still name components declared further
// down, because they are not looked up until a tab renders.
vi.mock('./TabContent', () => ({
  TabContent: ({ tabId, tabType }: { tabId: string; tabType: string }) =>
    tabType === 'course-designer' ? <Designer tabId={tabId} /> : <Search />,
}));

function Search() {
  // The text lives in the memory of the tab and not in the component, which unmounts when another
  // tab is selected.
  const [text, setText] = useTabState('search', '');
  return <input aria-label="search" value={text} onChange={(event) => setText(event.target.value)} />;
}

/** Like the real course designer, sets the flag for unsaved changes again when it unmounts. */
function Designer({ tabId }: { tabId: string }) {
  useEffect(() => {
    mounted.designer += 1;
    return () => {
      mounted.designer -= 1;
      uiOperations.setActiveTabsData({ tabId, values: { hasUnsavedChanges: true } });
    };
  }, [tabId]);
  return <p>the course</p>;
}

let closeUnsavedTabs: (onClosed: () => void) => void;
/**
 * Stands in for the workspace header and passes the function of the guard out to the tests, since
 * the hook works only inside the provider.
 */
function Header() {
  ({ closeUnsavedTabs } = useTabGuard());
  return null;
}

const saveEventConfiguration = vi.fn();
const requestClose = vi.fn();

/**
 * Each save request takes the next answer from the list, so the order of the answers is the order
 * of the attempts.
 */
function renderTabs(answers: string[] = []) {
  saveEventConfiguration.mockImplementation(() => answers.shift());
  renderInPage(
    <UnsavedParticipantChangesContext value={{ register: vi.fn(), requestClose }}>
      <TabGuardProvider event_token="e1">
        <Header />
        <WorkspaceTabs event_token="e1" company_api_token="c1" />
      </TabGuardProvider>
    </UnsavedParticipantChangesContext>,
    { backend: new FakeBackend({ saveEventConfiguration }) },
  );
}

const open = (tabId: string, tabType: string) =>
  act(() => uiOperations.createNewTab({ tabId, tabLabel: tabId, tabType } as NewTab));
const keep = (tabId: string, values: Record<string, unknown>) =>
  act(() => uiOperations.setActiveTabsData({ tabId, values }));
// An open dialog hides the tabs behind it from screen readers.
const tab = (name: string) => screen.getByRole('tab', { name, hidden: true });
const tabNames = () => screen.queryAllByRole('tab', { hidden: true }).map((element) => element.textContent);
const cross = (name: string) => within(tab(name)).getByTestId('CloseRoundedIcon');

// The UI state and the mocks live outside the rendered page, so tabs and recorded calls would
// otherwise carry over into the next test.
beforeEach(() => {
  uiOperations.clearUi();
  vi.clearAllMocks();
});

it('closes a tab with its close button or the Delete key', async () => {
  const user = userEvent.setup();
  renderTabs();
  open('groups', TAB_TYPE.GROUPS);
  open('devices', TAB_TYPE.DEVICES_LIST);
  open('settings', TAB_TYPE.EVENT_SETTINGS);

  await user.click(cross('groups'));
  // After the first tab has closed, the one that followed it is expected to be selected.
  expect(screen.getByRole('tab', { selected: true }).textContent).toBe('devices');
  tab('devices').focus();
  // The arrow moves the focus from devices to settings, and Delete then closes settings. The focus
  // has to land on the remaining tab, so that the keyboard can still be used.
  await user.keyboard('{ArrowRight}{Delete}');
  expect(tabNames()).toEqual(['devices']);
  expect(document.activeElement).toBe(tab('devices'));
});

it('keeps what the operator typed in a tab until the tab is closed', async () => {
  const user = userEvent.setup();
  renderTabs();
  const search = () => screen.getByRole<HTMLInputElement>('textbox', { name: 'search' });
  open('all', TAB_TYPE.PARTICIPANTS_ALL);
  await user.type(search(), 'zoë');
  open('groups', TAB_TYPE.GROUPS);
  expect(search().value).toBe('');
  await user.click(tab('all'));
  expect(search().value).toBe('zoë');

  await user.click(cross('all'));
  open('all', TAB_TYPE.PARTICIPANTS_ALL);
  // The tab has the same id as before, yet closing it has dropped its memory.
  expect(search().value).toBe('');
});

it('keeps an unsaved course mounted behind other tabs until the operator discards it', async () => {
  const user = userEvent.setup();
  renderTabs();
  open('groups', TAB_TYPE.GROUPS);
  open('course', TAB_TYPE.COURSE_DESIGNER);
  keep('course', { hasUnsavedChanges: true });

  // Opening a tab from code asks no question. The course moves to the background and stays mounted
  // with its changes.
  open('groups', TAB_TYPE.GROUPS);
  expect(mounted.designer).toBe(1);
  await user.click(tab('course'));

  // A click on another tab does ask, and 'Keep editing' leaves the course selected.
  await user.click(tab('groups'));
  await user.click(screen.getByRole('button', { name: 'Keep editing' }));
  expect(tab('course').getAttribute('aria-selected')).toBe('true');

  await user.click(tab('groups'));
  await user.click(await screen.findByRole('button', { name: 'Discard changes' }));
  expect(tab('groups').getAttribute('aria-selected')).toBe('true');
  // Discarding unmounts the designer, whose cleanup sets the flag for unsaved changes once more.
  // The next step checks that the tab can nevertheless be closed without a second question.
  expect(mounted.designer).toBe(0);

  await user.click(cross('course'));
  expect(tabNames()).toEqual(['groups']);
});

it('keeps the welcome guide open if the backend could not save that the operator closed it', async () => {
  const user = userEvent.setup();
  // The first attempt to save fails and the second succeeds.
  renderTabs(['EventNotFound', 'SUCCESS']);
  open('welcome-guide', TAB_TYPE.WELCOME_GUIDE);

  await user.click(cross('welcome-guide'));
  const accept = await screen.findByRole('button', { name: "Close guide, I'm experienced" });
  await user.click(accept);
  await vi.waitFor(() => expect(showErrorToast).toHaveBeenCalledWith('EventNotFound'));
  expect(tabNames()).toEqual(['welcome-guide']);

  // The button found before the failure is used again, so the dialog has to stay open after an
  // error.
  await user.click(accept);
  await vi.waitFor(() => expect(tabNames()).toEqual([]));
  expect(saveEventConfiguration.mock.lastCall?.[0]).toEqual({
    event_token: 'e1',
    event_info: { welcome_guide: { dismissed: true } },
  });
});

it('leaves the event only after every tab with unsaved work is closed', async () => {
  const user = userEvent.setup();
  const leave = vi.fn();
  renderTabs();
  open('p7', TAB_TYPE.EDIT_PARTICIPANT);
  open('course', TAB_TYPE.COURSE_DESIGNER);
  open('groups', TAB_TYPE.GROUPS);
  keep('p7', { hasUnsavedParticipantChanges: true });
  keep('course', { hasUnsavedChanges: true });

  // The tabs are dealt with one after the other. First p7 is selected and its closing requested
  // under the key 'e1:p7', made of the event token and the tab id.
  act(() => closeUnsavedTabs(leave));
  expect(tab('p7').getAttribute('aria-selected')).toBe('true');
  expect(requestClose).toHaveBeenCalledWith('e1:p7', expect.any(Function), true);
  // The mock does not close anything. Calling its second argument plays the part of an editor that
  // agrees to close, and the guard goes on to the course.
  act(() => void requestClose.mock.calls[0]![1]());
  await user.click(screen.getByRole('button', { name: 'Keep editing' }));
  // 'Keep editing' stops the whole attempt, so `leave` is not called. The participant tab has
  // already been closed by then and does not come back.
  expect(tabNames()).toEqual(['course', 'groups']);
  expect(leave).not.toHaveBeenCalled();

  // The second attempt finds only the course unsaved. The groups tab has no unsaved work and stays
  // open, and `leave` runs once.
  act(() => closeUnsavedTabs(leave));
  await user.click(await screen.findByRole('button', { name: 'Discard changes' }));
  expect(tabNames()).toEqual(['groups']);
  expect(leave).toHaveBeenCalledOnce();
});
