import { describe, expect, it } from 'vitest';
import type { Passing } from '../generated/records';
import {
  appendCheckpointLivePage,
  mergePassingsHead,
  newestPassingFirst,
  reconcileCheckpointPage,
} from './livePassingsPage';

const passing = (token: number, fields: Partial<Passing> = {}): Passing => ({
  passing_token: String(token),
  timestamp: `2024-05-01T10:00:0${token}.000`,
  status: 'VALID',
  ...fields,
});
const tokens = (rows: Passing[]) => rows.map(({ passing_token }) => passing_token);

const server = { scope: 's', countScope: 'c', sourceRows: [passing(2), passing(1)], totalCount: 2 };
const page = { ...server, rows: server.sourceRows };

describe('mergePassingsHead', () => {
  it('keeps only the first copy of each passing', () => {
    const rows = mergePassingsHead({
      incoming: [passing(1, { status: 'ORPHAN' }), { passing_token: ' ' }],
      baseRows: [passing(2), passing(1)],
      compare: newestPassingFirst,
    });
    expect(rows).toEqual([passing(2), passing(1, { status: 'ORPHAN' })]);
  });

  it('returns at most 100 rows by default', () => {
    const baseRows = Array.from({ length: 120 }, (_, index) => passing(index, { timestamp: null }));
    expect(mergePassingsHead({ baseRows, limit: 0 })).toHaveLength(100);
    expect(
      tokens(mergePassingsHead({ baseRows: baseRows.slice(0, 5), limit: 2, compare: newestPassingFirst })),
    ).toEqual(['4', '3']);
  });
});

describe('a page with live passings', () => {
  it("keeps a live passing until the server's response contains it", () => {
    const live = appendCheckpointLivePage(page, { ...server, incoming: [passing(3)] });
    expect(tokens(live.rows)).toEqual(['3', '2', '1']);

    const later = reconcileCheckpointPage(live, { ...server, totalCount: 3, allowLive: true });
    expect(tokens(later.rows)).toEqual(['3', '2', '1']);
    const brought = { ...server, sourceRows: [passing(3), passing(2)], totalCount: 3, allowLive: true };
    expect(tokens(reconcileCheckpointPage(later, brought).rows)).toEqual(['3', '2']);
  });

  it("keeps a local change until the server's response contains it", () => {
    const changed = passing(2, { status: 'INVALIDATED_BY_USER' });
    const edited = appendCheckpointLivePage(page, { ...server, incoming: [changed] });
    const old = { ...server, sourceRows: [passing(2), passing(1)], allowLive: true };
    const stillOld = reconcileCheckpointPage(edited, old);
    expect(stillOld.rows).toEqual([changed, passing(1)]);
    expect(reconcileCheckpointPage(stillOld, { ...old, sourceRows: [passing(1)] }).rows).toEqual([
      changed,
      passing(1),
    ]);
    const updated = reconcileCheckpointPage(stillOld, { ...old, sourceRows: [{ ...changed }, passing(1)] });
    expect(updated.rows[0]).not.toBe(changed);
  });

  it('removes live rows when the operator switches to another page', () => {
    const live = appendCheckpointLivePage(page, { ...server, incoming: [passing(3)] });
    const other = { ...server, scope: 'page 2', sourceRows: [passing(0)] };
    expect(tokens(reconcileCheckpointPage(live, { ...other, allowLive: true }).rows)).toEqual(['0']);
    expect(reconcileCheckpointPage(live, { ...other, allowLive: false }).rows).toBe(other.sourceRows);
    expect(tokens(appendCheckpointLivePage(live, { ...other, incoming: [] }).rows)).toEqual(['0']);
    expect(reconcileCheckpointPage(live, { ...server, allowLive: true })).toBe(live);
  });
});
