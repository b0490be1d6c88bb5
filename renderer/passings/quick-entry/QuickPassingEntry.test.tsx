import { screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { subscribePassingEvents, type PassingEvent } from '../../domain/stores/passingEvents';
import { DataGrid } from '../../grids/DataGrid';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderInPage } from '../../testing/renderInPage';
import { FailedBibNotices } from './FailedBibNotices';
import { failedBibs } from './failedBibs';
import { QuickPassingEntry } from './QuickPassingEntry';

interface Sent {
  checkpoint_token?: string;
  passing: { bib: string; timestamp: string };
}
let sent: Sent[];
let answer: (sent: Sent) => unknown;
let events: PassingEvent[];
let unsubscribe: () => void;

const take = (args: unknown) => {
  sent.push(args as Sent);
  return answer(args as Sent);
};
const open = (checkpointToken?: string) => {
  const { client } = new FakeBackend({ addFloatingPassingV2: take, addManualPassingV2: take });
  renderInPage(
    <>
      <QuickPassingEntry event_token="E" raceToken="R" checkpointToken={checkpointToken} size="small" />
      <FailedBibNotices event_token="E" />
    </>,
    { backend: { client } },
  );
  return screen.getByRole<HTMLInputElement>('textbox');
};

beforeEach(() => {
  [sent, events] = [[], []];
  answer = () => 'SUCCESS';
  failedBibs.setSnapshot([{ event_token: 'of yesterday', text: '#9' }]);
  unsubscribe = subscribePassingEvents((event) => events.push(event));
});
afterEach(() => {
  unsubscribe();
});

it('accepts the next bib while the previous bib is being sent', async () => {
  const confirm: (() => void)[] = [];
  answer = () => new Promise((resolve) => confirm.push(() => resolve('SUCCESS')));
  const field = open('gate');
  await userEvent.keyboard(' 12 {Enter}57{Enter}   {Enter}');
  await waitFor(() => expect(sent.map(({ passing }) => passing.bib)).toEqual(['12', '57']));
  expect(field.getAttribute('aria-invalid')).toBe('true');
  expect(events).toEqual([]);

  for (const each of confirm) each();
  const event = { event_token: 'E', race_token: 'R', checkpoint_token: 'gate', source: 'manual-queued' };
  await waitFor(() => expect(events).toEqual([event, event]));
});

it('records the time at which Enter was pressed, even if the page responds late', async () => {
  const field = open();
  await userEvent.type(field, '7');
  const press = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true });
  Object.defineProperty(press, 'timeStamp', { value: performance.now() - 3000 });
  const pressedAt = Date.now() - 3000;
  field.dispatchEvent(press);
  await waitFor(() => expect(sent).toHaveLength(1));
  expect(Math.abs(new Date(sent[0]!.passing.timestamp).getTime() - pressedAt)).toBeLessThan(500);
});

it.each([
  ['was refused', () => 'Refused', 'Refused'],
  ['was not confirmed', () => '', 'Passing submission was not confirmed'],
  ['failed', () => Promise.reject(new Error('No connection')), 'No connection'],
])('lists all bibs whose request %s', async (_how, outcome, reason) => {
  const fail: (() => void)[] = [];
  answer = () => new Promise<void>((resolve) => fail.push(resolve)).then(outcome);
  const field = open();
  await userEvent.keyboard('12{Enter}57{Enter}33{Enter}');
  await waitFor(() => expect(fail).toHaveLength(3));
  for (const each of fail) each();

  await waitFor(() => expect(screen.getAllByRole('alert')).toHaveLength(3));
  const notices = screen.getAllByRole('alert').map((notice) => notice.textContent);
  expect(notices.map((text) => text.replace(/\d\d:\d\d:\d\d/, 'TIME'))).toEqual(
    ['12', '57', '33'].map((bib) => `#${bib} TIME: ${reason}`),
  );
  expect([field.value, field.selectionEnd]).toEqual(['12', 2]);

  vi.resetModules();
  const afterRestart = await import('./failedBibs');
  expect(afterRestart.failedBibs.getSnapshot()).toHaveLength(4);
});

it('selects the bib in the field on focus, so that typing replaces it', async () => {
  const field = open();
  await userEvent.keyboard('55');
  field.blur();
  field.focus();
  await userEvent.keyboard('77{Enter}');
  await waitFor(() => expect(sent.map(({ passing }) => passing.bib)).toEqual(['77']));
});

it('takes over a bib that is typed while no field has the focus', async () => {
  const field = open('gate');
  renderInPage(
    <>
      <button>A row</button>
      <input aria-label="Search" />
      <DataGrid label="Rows" columns={[]} rows={[{}]} getRowId={String} pageSizeOptions={[100, 500]} />
    </>,
  );
  await userEvent.click(screen.getByLabelText('Search'));
  await userEvent.keyboard('8');
  expect(field.value).toBe('');
  await userEvent.click(screen.getByText('A row'));
  await userEvent.keyboard('12{Enter}');
  await userEvent.click(screen.getByRole('combobox'));
  await userEvent.click(screen.getByRole('option', { name: '500' }));
  await userEvent.keyboard('57{Enter}');
  await waitFor(() => expect(sent.map(({ passing }) => passing.bib)).toEqual(['12', '57']));
});
