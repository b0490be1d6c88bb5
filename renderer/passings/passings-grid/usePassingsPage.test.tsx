import { act } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { notifyLivePassings, notifyReset } from '../../data/live/liveEvents';
import type { Passing } from '../../domain/generated/records';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderHookInPage } from '../../testing/renderInPage';
import { usePassingsPage, type PassingsScope } from './usePassingsPage';

const passing = (token: number, more?: Passing): Passing => ({
  passing_token: String(token),
  timestamp: `2026-05-01T10:00:0${token}`,
  event_token: 'E',
  checkpoint_token: 'C',
  race_token: 'R',
  participant_token: 'P',
  status: 'VALID',
  ...more,
});

let stored: Passing[] | Error;
let delayMs: number;

beforeEach(() => {
  vi.useFakeTimers();
  stored = [passing(1)];
  delayMs = 10;
});
afterEach(() => vi.useRealTimers());

const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

async function open(scope: Partial<PassingsScope> = {}) {
  const answer = async ({ newest, limit }: { newest?: string; limit?: number }) => {
    const all = stored;
    await new Promise((resolve) => setTimeout(resolve, delayMs));
    if (all instanceof Error) return all;
    const items = all.filter(({ passing_token }) => !newest || passing_token! <= newest);
    return { items: items.slice(0, limit), total_count: items.length, newest: items[0]?.passing_token };
  };
  const backend = new FakeBackend({
    getCheckpointPassingsPage: answer,
    getEventDashboardPassingsPage: answer,
  });
  const { result } = renderHookInPage(() => usePassingsPage({ event_token: 'E', ...scope }), { backend });
  await pass(100);
  const shown = () => result.current.rows.map((row) => `${row.passing_token} ${row.status}`);
  return { page: result, shown, backend };
}

it('keeps live passings until a later response changes or removes them', async () => {
  const { page, shown } = await open();
  act(() => notifyLivePassings([passing(2), passing(3)]));
  act(() => void page.current.refresh());
  await pass(100);
  expect(shown()).toEqual(['3 VALID', '2 VALID', '1 VALID']);

  stored = [passing(2, { status: 'INVALIDATED_BY_USER' }), passing(1)];
  delayMs = 1000;
  await pass(3500);
  act(() => notifyLivePassings([passing(4)]));
  await pass(1000);
  expect(shown()).toEqual(['4 VALID', '2 INVALIDATED_BY_USER', '1 VALID']);
});

it('undoes an unconfirmed local change after ten seconds if every request fails', async () => {
  const { page, shown } = await open({ checkpointToken: 'C' });
  stored = new Error('No answer');
  act(() => page.current.changeLocally(['1'], 'RE_PROCESSED'));
  act(() => notifyLivePassings([passing(2)]));
  await pass(9000);
  expect([shown(), page.current.hasFailed]).toEqual([['2 VALID', '1 RE_PROCESSED'], true]);
  await pass(1100);
  expect(shown()).toEqual(['2 VALID', '1 VALID']);
});

it('adds live passings only to the first page', async () => {
  const { page, shown } = await open({ checkpointToken: 'C', raceToken: 'R' });
  act(() => page.current.changeLocally(['1'], null));
  const others = [{ race_token: 'other' }, { checkpoint_token: 'other' }, { participant_token: null }];
  act(() => notifyLivePassings([passing(2), ...others.map((more) => passing(3, more))]));
  expect(shown()).toEqual(['2 VALID']);

  act(() => page.current.onPaginationModelChange({ page: 1, pageSize: 100 }));
  act(() => notifyLivePassings([passing(4)]));
  expect([shown(), page.current.rowCount]).toEqual([[], 1]);
});

it('ignores the response to a request that was sent before a reset', async () => {
  const { page, shown } = await open({ checkpointToken: 'C', raceToken: 'R' });
  act(() => page.current.onPaginationModelChange({ page: 1, pageSize: 50 }));
  await pass(100);
  act(() => notifyReset('E', 'other'));
  expect(shown()).toEqual(['1 VALID']);

  delayMs = 1000;
  act(() => void page.current.refresh());
  await pass(100);
  [stored, delayMs] = [[], 10];
  act(() => notifyReset('E', null));
  expect(shown()).toEqual([]);
  await pass(2000);
  expect(page.current).toMatchObject({ rows: [], hasPage: true, paginationModel: { page: 0, pageSize: 50 } });
});

it('combines several refreshes during a request into one more request', async () => {
  const { page, backend } = await open();
  act(() => [1, 2, 3, 4].forEach(() => void page.current.refresh()));
  await pass(100);
  expect(backend.count('GetEventDashboardPassingsPage')).toBe(1 + 2);
});

it('updates the rows without moving them while the operator has scrolled down', async () => {
  const { page, shown } = await open();
  stored = [passing(2), passing(1), passing(0)];
  act(() => page.current.onPaginationModelChange({ page: 0, pageSize: 3 }));
  await pass(100);
  act(() => void page.current.refresh());
  act(() => notifyLivePassings([passing(3)]));
  await pass(100);
  stored = [passing(3), passing(2), passing(1), passing(0)];
  act(() => page.current.setShowsNewest(false));
  await pass(100);
  act(() => notifyLivePassings([passing(4)]));
  expect(shown()).toEqual(['3 VALID', '2 VALID', '1 VALID']);

  stored = [passing(5), passing(4), passing(3), passing(1, { status: 'BOUNCED' }), passing(0)];
  act(() => void page.current.refresh());
  await pass(100);
  expect(shown()).toEqual(['3 VALID', '1 BOUNCED', '0 VALID']);

  act(() => page.current.setShowsNewest(true));
  await pass(100);
  expect(shown()).toEqual(['5 VALID', '4 VALID', '3 VALID']);
});
