import { act, screen, waitFor } from '@testing-library/react';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderHookInPage } from '../../testing/renderInPage';
import { runReferenceImportJob } from './referenceImportJob';
import { readReferenceCsv } from './referenceTableModel';
import { useReferenceChanges } from './useReferenceChanges';

it.each([
  ['Dorsal,EPC-ID', 'EPC-ID', 'Dorsal'],
  ['Chip Number,Bib', 'Chip Number', 'Bib'],
  ['Phone number,Bib,Chip', 'Chip', 'Phone number'],
  ['Chip Number,Startnummer', 'Chip Number', null],
  ['Name,Bib', null, 'Bib'],
])('finds the chip and bib columns in "%s"', async (header, chipHeader, bibHeader) => {
  expect(await readReferenceCsv(new File([header], 'chips.csv'))).toMatchObject({
    chipHeader,
    bibHeader,
    rows: [],
  });
});

it('parses tab-separated files', async () => {
  const { rows } = await readReferenceCsv(new File(['Chip\tBib\nB1\t1\n'], 'chips.txt'));
  expect(rows).toEqual([{ chip_code: 'B1', bib: '1' }]);
});

it('keeps rows without a bib, but drops empty rows', async () => {
  const { rows } = await readReferenceCsv(new File(['Chip;Bib;Note\nA;007;\nB;;\n;;x'], 'chips.csv'));
  expect(rows).toEqual([
    { chip_code: 'A', bib: '007' },
    { chip_code: 'B', bib: '' },
  ]);
});

it('loads a file even if the backend cannot check it', async () => {
  const getChipBibReferenceWarnings = vi
    .fn<() => string[]>(() => ['Chip B'])
    .mockImplementationOnce(() => {
      throw new Error('No line');
    });
  const backend = new FakeBackend({ getChipBibReferenceWarnings });
  const { result } = renderHookInPage(() => useReferenceChanges('E', {}), { backend });
  async function readFile() {
    act(() => result.current.readFile(new File(['Chip;Bib\nB;2'], 'chips.csv')));
    await waitFor(() =>
      expect(result.current).toMatchObject({ isBusy: false, csv: { rows: [{ bib: '2' }] } }),
    );
    return result.current.lastPreview?.warnings;
  }
  expect(await readFile()).toBeUndefined();
  await screen.findByText('No line');
  expect(await readFile()).toEqual(['Chip B']);
  act(() => result.current.discardFile());
  expect(result.current.lastPreview).toBeNull();
});

describe('import job for large tables in a web browser', () => {
  afterEach(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  });

  async function runJob(poll: () => object, status = 200) {
    vi.useFakeTimers();
    const upload = vi.fn((_url: string, _request: RequestInit) =>
      Promise.resolve(new Response(null, { status })),
    );
    vi.stubGlobal('fetch', upload);
    const { client } = new FakeBackend({
      requestChipBibReferenceImportUpload: () => ({
        job_id: 'J',
        upload_url: 'http://localhost/up',
        object_key: 'K',
      }),
      commitChipBibReferenceImport: () => ({ status: 'QUEUED' }),
      getChipBibReferenceImportStatus: poll,
    });
    const showReferenceBusyStep = vi.fn(() => Promise.resolve());
    const references = [{ chip_code: 'A', bib: '1' }];
    const ending = runReferenceImportJob({
      client,
      event_token: 'E',
      operation: 'REPLACE',
      references,
      showReferenceBusyStep,
    }).then(
      (job) => job.status,
      (error: Error) => error.message,
    );
    await vi.advanceTimersByTimeAsync(910_000);
    return { outcome: await ending, upload, showReferenceBusyStep };
  }

  it('keeps waiting for the job if a status request fails', async () => {
    const poll = vi
      .fn<() => object>()
      .mockReturnValueOnce({ status: 'PROCESSING', written_rows: 0, total_rows: 1 })
      .mockReturnValueOnce(new Error('No line'))
      .mockReturnValue({ status: 'READY' });
    const { outcome, upload, showReferenceBusyStep } = await runJob(poll);
    expect(outcome).toBe('READY');
    expect(upload.mock.calls[0]?.[1].body).toBe(
      '{"schema_version":1,"event_token":"E","job_id":"J","operation":"REPLACE","references":[{"chip_code":"A","bib":"1"}]}',
    );
    expect(showReferenceBusyStep).toHaveBeenLastCalledWith({
      label: 'Importing reference table',
      detail: '0 of 1 reference row(s)',
    });
  });

  it.each([
    [{ status: 'READY' }, 403, 'Reference table upload failed (403)'],
    [{ status: 'ERROR', errors: [{ message: 'Bad row' }] }, 200, 'Bad row'],
    [{ status: 'PROCESSING' }, 200, 'Timed out waiting for the reference table import'],
  ])('reports the error of a failed job: %j, upload status %i', async (job, status, message) => {
    expect((await runJob(() => job, status)).outcome).toBe(message);
  });
});
