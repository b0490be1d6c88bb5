/*
 * Exercises the footer's pure functions with plain data: the ones that word publication runtimes,
 * the ordered rules that choose a sync state, and the builder that flattens sync data into props.
 * Clock and translator are passed in as arguments, so nothing is rendered or mocked. Publication
 * rows run through autoPublicationKinds and then summarizeAutoPublication, while each sync row is
 * a small change laid over one shared base input. Because the sync rules are ordered, many rows
 * set two conditions at once to pin down which one wins.
 */
import type { TFunction } from 'i18next';
import { describe, expect, it } from 'vitest';
import type { EventDataPreparationNotice } from '../../data/live/eventDataPreparation';
import type { RealmSyncStatus } from '../../data/live/realmStore';
import {
  autoPublicationKinds,
  describePublicationRuntime,
  formatPublicationCountdown,
  publicationRaceLabels,
  summarizeAutoPublication,
  type AutoPublicationRuntime,
} from './autoPublication';
import { buildStatusFooterProps } from './statusFooterProps';
import { describeSyncStatus, type SyncStatusInput } from './syncStatusView';

/**
 * Returns the key itself with its slots filled, so expectations read as English: '{{count}}
 * changes pending' with a count of 3 gives '3 changes pending'. A slot without a value becomes
 * 'undefined', which makes a forgotten argument visible in the label.
 */
const t = ((key: string, values: Record<string, unknown> = {}) =>
  key.replace(/{{(\w+)}}/g, (_, name: string) => String(values[name]))) as unknown as TFunction;

/**
 * Both publishedAt and the tested calls use this fixed clock, so an age of 8 seconds is exact
 * whenever the tests run.
 */
const now = Date.parse('2026-05-03T12:00:00Z');
const all = { enabled: true, participants: true, progress: true, results: true };
/**
 * Builds the runtime of a successful automatic publication that completed this many seconds before
 * now. Its count of 7 is where the '#7' in the expected labels comes from.
 */
const publishedAt = (secondsAgo: number): AutoPublicationRuntime => ({
  last_publish_source: 'AUTO',
  last_publish_result: 'SUCCESS',
  last_publish_completed_at: new Date(now - secondsAgo * 1000).toISOString(),
  auto_publish_count: 7,
});

describe('automatic publication', () => {
  // Partial lets a row name just the kinds it is about; the test body fills in the others.
  type Runtimes = Partial<Record<'participants' | 'progress' | 'results', AutoPublicationRuntime>>;

  // Columns are case name, settings, runtimes, expected label and expected effect. With two queued
  // kinds the shorter countdown wins, 4s out of 12 and 4, and a kind without a countdown is passed
  // over while the other has one, so 65,000 ms shows as 1m 5s. The rows at 8 and 10 seconds
  // enclose the moment when 'Auto published' falls back to 'Auto publish'; at 10 it already has.
  it.each<[string, Partial<typeof all>, Runtimes, string, string]>([
    ['no status yet', all, {}, 'Auto publish #0', 'ready'],
    ['automatic publication is off', { ...all, enabled: false }, {}, 'Auto publish off', 'off'],
    [
      'two kinds of data are queued with different countdowns',
      all,
      { participants: { dirty: true, countdown_ms: 12_000 }, results: { dirty: true, countdown_ms: 4000 } },
      'Auto publish 4s',
      'attention',
    ],
    [
      'two kinds of data are queued, one of them without a countdown',
      all,
      { participants: { dirty: true, countdown_ms: 65_000 }, results: { dirty: true } },
      'Auto publish 1m 5s',
      'queued',
    ],
    ['data is queued without a countdown', all, { results: { dirty: true } }, 'Auto publish soon', 'queued'],
    [
      'changes of data that is published manually',
      { enabled: true, results: true },
      { progress: { dirty: true } },
      'Auto publish #0',
      'ready',
    ],
    [
      'data is being published manually',
      { enabled: true, results: true },
      { progress: { is_publishing: true } },
      'Auto publishing Progress',
      'busy',
    ],
    ['data was published 8 seconds ago', all, { results: publishedAt(8) }, 'Auto published #7', 'success'],
    ['data was published 10 seconds ago', all, { results: publishedAt(10) }, 'Auto publish #7', 'ready'],
    ['an error has occurred', all, { results: { last_publish_error: 'x' } }, 'Auto publish error', 'error'],
    [
      'an error has occurred in data that is published manually',
      { ...all, progress: false },
      { progress: { last_publish_error: 'x' }, results: publishedAt(8) },
      'Auto published #7',
      'success',
    ],
  ])(
    'shows one combined status for all automatic publications: %s',
    (_case, settings, runtimes, label, effect) => {
      // The row's runtimes are spread last so that they replace the nulls, which stand for kinds
      // without a status.
      const status = { participants: null, progress: null, results: null, ...runtimes };
      const kinds = autoPublicationKinds(settings, status, t);
      expect(summarizeAutoPublication(kinds, now, t)).toMatchObject({ label, effect });
    },
  );

  it('shows "Dirty" for unpublished changes if automatic publication is off', () => {
    // Destructuring takes the first kind returned, so this test also depends on participants
    // coming first.
    const [kind] = autoPublicationKinds({ enabled: false }, { participants: { dirty: true } }, t);
    expect(describePublicationRuntime(kind!, now, t)).toEqual({
      label: 'Dirty',
      detail: 'Auto off',
      tone: 'default',
    });
  });

  it('removes duplicates from the list of affected races', () => {
    const races = [{ race_token: 'r1 ', name: '10K' }];
    // Tokens match after trimming on both sides, so 'r1' and ' r1' both find 'r1 ' and give a
    // single '10K'. The unknown 'r9' stands for itself and the empty token is dropped. A bare
    // string instead of a list gives an empty result.
    expect(publicationRaceLabels(['r1', ' r1', 'r9', ''], races)).toEqual(['10K', 'r9']);
    expect(publicationRaceLabels('r1', races)).toEqual([]);
  });

  // A started second counts as a whole one, so 1 ms reads 1s. Negative values stop at 0s, and a
  // full minute keeps its seconds part.
  it.each([
    [1, '1s'],
    [-5, '0s'],
    [60_000, '1m 0s'],
    [null, 'N/A'],
  ])('formats a countdown of %s ms as %s', (milliseconds, text) => {
    expect(formatPublicationCountdown(milliseconds)).toBe(text);
  });
});

describe('synchronization status', () => {
  // Signed in, online, with no error, notice or known queue. No specific rule matches this base,
  // so it ends at the last one, as the first row of the table shows.
  const input: SyncStatusInput = {
    authenticated: true,
    online: true,
    internetStatus: 'online',
    sync: { upload_gate_mode: 'LIVE' },
    freshSyncPending: false,
    freshSyncError: false,
    notice: null,
    friendlyError: '',
    errorRequiresAttention: false,
  };
  // The cast permits notices with only the fields a row needs. Rows that expect 'Recalculating'
  // therefore expect the notice's own title to win.
  const notice = (fields: Partial<EventDataPreparationNotice>) =>
    ({ title: 'Recalculating', detail: '', ...fields }) as EventDataPreparationNotice;
  // Merges into the base sync object, because the spread in the test body is shallow and would
  // otherwise drop upload_gate_mode.
  const sync = (fields: RealmSyncStatus) => ({ sync: { ...input.sync, ...fields } });
  // Both fields are needed: online set to false while the status is 'checking' does not count as
  // offline.
  const offline = { online: false, internetStatus: 'offline' };

  // Columns are the change to the base, the label and the tone. A progress of 0.456 is rounded to
  // 46%, while 1 switches to the confirmation text. An upload with a queue of 0 differs from one
  // whose queue is unknown.
  it.each<[Partial<SyncStatusInput>, string, string]>([
    [{}, 'Cloud confirmation pending', 'default'],
    [{ internetStatus: 'checking', online: false }, 'Checking connection…', 'default'],
    [{ authenticated: false, ...offline }, 'Sign in to synchronize', 'default'],
    [{ authenticated: false, notice: notice({ needsAttention: true }) }, 'Recalculating', 'error'],
    [{ ...offline, ...sync({ upload_gate_mode: 'PAUSED' }) }, 'Offline', 'default'],
    [{ ...offline, notice: notice({ localReadingsSaved: true }) }, 'Offline · saved locally', 'default'],
    [{ ...offline, ...sync({ sync_disabled: true }) }, 'Local only', 'default'],
    [{ ...sync({ sync_disabled: true }), notice: notice({ active: true }) }, 'Recalculating', 'info'],
    [{ ...sync({ sync_disabled: true }), notice: notice({ ready: true }) }, 'Recalculating', 'info'],
    [sync({ upload_gate_mode: 'PAUSED' }), 'Cloud sync paused', 'warning'],
    [sync({ download_status: 'SYNCING', download_progress: 0.456 }), 'Downloading... 46%', 'info'],
    [sync({ download_status: 'SYNCING', download_progress: 1 }), 'Cloud confirmation pending', 'info'],
    [sync({ download_status: 'SYNCING' }), 'Downloading...', 'info'],
    [sync({ upload_queue_count: 3 }), '3 changes pending', 'warning'],
    [sync({ upload_status: 'SYNCING' }), 'Uploading changes…', 'info'],
    [sync({ upload_status: 'SYNCING', upload_queue_count: 0 }), 'Cloud confirmation pending', 'info'],
    [
      { notice: notice({ active: true, maintenancePhase: 'EPOCH_X' }) },
      'Publication validation pending',
      'info',
    ],
    [{ friendlyError: 'Sync error.' }, 'Retrying cloud synchronization', 'info'],
    [
      { friendlyError: 'Disk full.', errorRequiresAttention: true, ...offline },
      'Cloud sync needs attention',
      'error',
    ],
  ])('describes the state %o as %j', (change, label, tone) => {
    expect(describeSyncStatus(t, { ...input, ...change })).toMatchObject({ label, tone });
  });
});

it('passes the sync status to the footer, including the values 0 and false', () => {
  const change = {
    type: 'row-updated',
    changes: [
      { table: 'races', action: 'PUT' },
      { table: 'groups', action: 'PATCH' },
    ],
  };
  // A count of 0 has to arrive as 0, since null means unknown. The phase 'local_only' alone is
  // enough to set syncDisabled, and the absent connected flag becomes false.
  expect(buildStatusFooterProps({ upload_queue_count: 0, phase: 'local_only' }, change, t)).toMatchObject({
    uploadQueueCount: 0,
    syncDisabled: true,
    connected: false,
    changeList: 'races (PUT), groups (PATCH)',
  });
  // The same changes under another type give no list, and a null sync status is accepted.
  expect(buildStatusFooterProps(null, { type: 'row-added', changes: change.changes }, t).changeList).toBe('');
});
