/*
 * Checks how a screen picks between an incoming read model and the one it already shows, and how
 * it asks for a newer one. The inputs are plain objects or JSON text, so no backend is involved.
 * The refetch cases share three cells for target, running request and applied version, and they
 * mutate or inspect these cells directly, because the cells carry the state from one call to the
 * next.
 */
import { describe, expect, it, vi } from 'vitest';
import {
  activeReadModelVersion,
  isResultsPagePending,
  isStatusCountsCurrent,
  keepNewerReadModel,
  matchesRaceScope,
  readModelVersion,
  refetchUntilReadModelVersion,
  selectResultsPageRead,
  type ReadModelRefetch,
  type ResultsPage,
} from './readModels';

// A missing page counts as pending, but an empty object does not, because only explicit flags mark
// a page as unfinished. The status is compared in lower case, so "Dirty" is recognised too.
it.each([
  [null, true],
  [{}, false],
  [{ cache_stale: false }, false],
  [{ cache_stale: true }, true],
  [{ read_model_ready: false }, true],
  [{ read_model_status: 'Dirty' }, true],
  [{ read_model_status: 'ready' }, false],
])('checks whether the backend is still building the results page %j: %s', (page, isPending) => {
  expect(isResultsPagePending(page)).toBe(isPending);
});

describe('selectResultsPageRead', () => {
  const incoming: ResultsPage = { read_request_id: 'r2', items: [1] };
  const previous = { scopeKey: 'a', page: { items: [0] } };
  // This base case is acceptable as it stands. The tests below change one property at a time, so
  // that property alone explains a different result.
  const read = { incoming, previous, scopeKey: 'a', requestId: 'r2' };

  it('accepts a complete response to the current request', () => {
    expect(selectResultsPageRead(read)).toEqual({
      page: incoming,
      remember: { scopeKey: 'a', page: incoming },
      pending: false,
    });
    // The response carries r2 while r3 is requested. It is accepted only because the caller waives
    // the comparison of request ids.
    expect(selectResultsPageRead({ ...read, requestId: 'r3', requireRequestId: false }).page).toBe(incoming);
  });

  it.each([
    ['response to another request', { requestId: 'r3' }],
    ['failed request', { error: true }],
    ['page without rows', { incoming: { read_request_id: 'r2' } }],
    ['read model that is still being built', { incoming: { ...incoming, read_model_status: 'building' } }],
  ])('keeps showing the previous page after a %s', (_case, change) => {
    expect(selectResultsPageRead({ ...read, ...change })).toEqual({
      page: previous.page,
      remember: null,
      pending: true,
    });
    // The remembered page belongs to scope "a". Under scope "b" nothing may be shown, since the
    // old rows would describe other data.
    expect(selectResultsPageRead({ ...read, ...change, scopeKey: 'b' }).page).toBeNull();
  });
});

describe('read model versions', () => {
  // The two expected numbers differ only for the third row: the active version field gives 4, but
  // readModelVersion does not look at that field and takes 3. In the fourth row the blank version
  // is present but invalid, so 3 is not used as a substitute.
  it.each([
    [{ read_model_version: '12' }, 12, 12],
    ['{"version":3}', 3, 3],
    [{ read_model_active_version: 4, version: 3 }, 3, 4],
    [{ read_model_version: ' ', version: 3 }, null, null],
    [{ version: -1 }, null, null],
    [{ version: 'new' }, null, null],
    [null, null, null],
  ])('finds the version and the active version in %j', (readModel, version, activeVersion) => {
    expect(readModelVersion(readModel)).toBe(version);
    expect(activeReadModelVersion(readModel)).toBe(activeVersion);
  });

  it('keeps the existing read model if the new one is older', () => {
    const existing = { version: 7 };
    // The second candidate has the same version as the existing one and still replaces it. A
    // candidate without a version cannot be proven older, so it wins as well.
    const [older, newer, unknown] = [{ version: 6 }, { version: 7 }, {}];
    expect(keepNewerReadModel<object>(existing, older)).toBe(existing);
    expect(keepNewerReadModel<object>(existing, newer)).toBe(newer);
    expect(keepNewerReadModel<object>(existing, unknown)).toBe(unknown);
  });

  it('ignores status counts that are older than the read model', () => {
    const counts = { status_counts: {}, version: 5 };
    expect(isStatusCountsCurrent({ version: 5 }, counts)).toBe(true);
    expect(isStatusCountsCurrent({ version: 6 }, counts)).toBe(false);
    expect(isStatusCountsCurrent(null, counts)).toBe(true);
    // Without status counts the candidate is refused, even when there is no reference to compare
    // it with.
    expect(isStatusCountsCurrent(null, { version: 5 })).toBe(false);
  });
});

describe('refetchUntilReadModelVersion', () => {
  const newRefs = (): ReadModelRefetch<{ version: number }> => ({
    target: { current: null },
    inFlight: { current: null },
    applied: { current: null },
  });
  const getPage = (answer: { version: number }) => answer;

  it('refetches again if a newer version is requested during a refetch', async () => {
    const refs = newRefs();
    // By default the mock answers with whatever version is the target at the time of the call,
    // like a backend that has caught up.
    const refetchPage = vi.fn(async () => ({ version: refs.target.current ?? 0 }));
    const ask = (targetVersion: number) =>
      refetchUntilReadModelVersion({ refs, targetVersion, refetchPage, getPage });

    // The first answer is fixed at 5, so it meets the first goal but not the later request for 8.
    refetchPage.mockResolvedValueOnce({ version: 5 });
    const first = ask(5);
    expect(ask(8)).toBe(first);
    await first;
    // When the first promise settles, its cleanup has already started the second refetch and
    // stored it here. Without this wait, the checks would run before version 8 is applied.
    await refs.inFlight.current;
    expect(refetchPage).toHaveBeenCalledTimes(2);
    expect(refs.applied.current).toBe(8);
    // The target never goes down: asking for 6 keeps the goal at 8, which is already applied, so
    // no request starts.
    expect(ask(6)).toBeNull();
    expect(refs.inFlight.current).toBeNull();
  });

  it('does not retry a failed refetch automatically', async () => {
    const refs = newRefs();
    const refetchPage = vi.fn().mockRejectedValue(new Error('offline'));
    const ask = () => refetchUntilReadModelVersion({ refs, targetVersion: 5, refetchPage, getPage });

    await expect(ask()).rejects.toThrow('offline');
    expect(refetchPage).toHaveBeenCalledTimes(1);
    // The failure left the applied version empty and cleared the running request, so an explicit
    // second call does send a new request.
    await expect(ask()).rejects.toThrow('offline');
  });

  it('ignores a response that arrives after the screen has switched to other data', async () => {
    const refs = newRefs();
    const refetchPage = async () => ({ version: 5 });
    const running = refetchUntilReadModelVersion({ refs, targetVersion: 5, refetchPage, getPage });
    // Clearing the cell disowns the running request. Its result still reaches whoever awaits it,
    // but it must not set the applied version.
    refs.inFlight.current = null;
    await running;
    expect(refs.applied.current).toBeNull();
  });
});

it('matches a message by its event and race tokens', () => {
  expect(matchesRaceScope({ event_token: ' E ' }, 'E', 'R')).toBe(true);
  expect(matchesRaceScope({ event_token: 'F' }, 'E', 'R')).toBe(false);
  expect(matchesRaceScope({ event_token: 'E', race_token: 'S' }, 'E', 'R')).toBe(false);
  expect(matchesRaceScope({}, 'E', 'R')).toBe(true);
});
