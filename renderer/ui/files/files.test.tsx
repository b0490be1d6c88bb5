/*
 * Tests reading delimited files from raw bytes to the finished table: decoding, the choice of
 * separator, parsing in chunks, joining files and reporting problems. The last test covers the
 * hook that drops outdated reads. Files are built in memory, so line endings and byte order marks
 * are exactly as written here.
 */
import { act } from '@testing-library/react';
import { expect, it } from 'vitest';
import { renderHookInPage } from '../../testing/renderInPage';
import { readFileTable } from './fileTable';
import { useNewestRead } from './useNewestRead';

const file = (content: string | Buffer) =>
  new File([new Uint8Array(Buffer.from(content))], 'list.csv', { type: 'application/vnd.ms-excel' });
const LIST = 'Bib;Name\r\n1;José\r\n';

// The decoder removes one byte order mark and the code after it removes a second. Without a mark,
// the Latin-1 "é" is invalid UTF-8, which leads to the Windows code page.
it.each([
  ['UTF-8', Buffer.from(LIST)],
  ['UTF-8 with two marks', Buffer.from(`\uFEFF\uFEFF${LIST}`)],
  ['UTF-16', Buffer.from(`\uFEFF${LIST}`, 'utf16le')],
  ['UTF-16, big end first', Buffer.from(`\uFEFF${LIST}`, 'utf16le').swap16()],
  ['a Windows code page', Buffer.from(LIST, 'latin1')],
])('reads files in different encodings: %s', async (_name, bytes) => {
  expect(await readFileTable([file(bytes)], true)).toEqual({
    columns: ['Bib', 'Name'],
    rows: [['1', 'José']],
    problems: [],
  });
});

// Each file gets its own separator. Columns are joined by trimmed name, cells missing from a file
// become empty, and the blank row is dropped.
it('joins files in the order in which they were chosen', async () => {
  const table = await readFileTable(
    [file(' Bib |__proto__\n1|a\n | \n'), file('constructor,Bib\nb,2')],
    true,
  );
  expect(table).toMatchObject({
    columns: ['Bib', '__proto__', 'constructor'],
    rows: [
      ['1', 'a', ''],
      ['2', '', 'b'],
    ],
  });
});

it('uses the full stop as the separator only if no other separator fits', async () => {
  expect((await readFileTable([file('E1;12.05.2024;10:15:30\n'.repeat(3))], false)).rows[0]).toEqual([
    'E1',
    '12.05.2024',
    '10:15:30',
  ]);
  expect((await readFileTable([file('1.Ana\n2.Bo')], false)).columns).toEqual(['0', '1']);
});

// In the first case, semicolons score 12 cells: 4 per row, as the fifth cell of the last row is
// not counted. Commas score 3, because cells that begin with a space do not count.
it.each([
  ['Apellidos, Nombre;Dorsal;Club;Talla', 'Ruiz, Ana;12;Sol;M', 'Ruiz, Eva;13;Sol;M;too many'],
  ['Apellidos, Nombre;Dorsal;Club;Talla', 'Ruiz, Ana;12', 'Ruiz, Eva;13;Sol'],
  ['Apellidos, Nombre;Dorsal', 'Ruiz, Ana;12', 'Ruiz, Eva;13'],
])('does not split a cell at a comma that belongs to its text: %s, %s', async (...lines) => {
  const { columns, rows } = await readFileTable([file(lines.join('\n'))], true);
  expect([columns[0], rows[0]?.slice(0, 2)]).toEqual(['Apellidos, Nombre', ['Ruiz, Ana', '12']]);
});

// In the first text both separators score 4 cells, and the semicolon wins because it is earlier in
// the list. In the second, commas would win by 8 to 4, but the "sep=" line decides.
it.each(['Nombre,Club;Dorsal\nAna,Sol;12', 'sep=;\r\nNombre,Club;Dorsal,Talla,Sexo\r\nAna,Sol;12,M,F'])(
  'splits rows at semicolons, not at the commas within cells: %j',
  async (text) => {
    const { columns, rows } = await readFileTable([file(text)], true);
    expect([columns[0], rows[0]?.[0], rows.length]).toEqual(['Nombre,Club', 'Ana,Sol', 1]);
  },
);

// The text has about 509,000 characters, so it spans more than one chunk of 262,144. A quoted line
// break cut by a chunk's end must not be reported as a problem.
it('reads every row of a large file that is parsed in chunks', async () => {
  const rows = Array.from({ length: 40_000 }, (_, index) => [String(index), 'a;\r\nb']);
  const table = await readFileTable(
    [file(rows.map(([bib, text]) => `${bib};"${text}"\r\n`).join(''))],
    false,
  );
  expect(table.problems).toEqual([]);
  expect(table.rows.join()).toBe(rows.join().replaceAll('\r', ''));
});

it('accepts all kinds of line endings, even within one file', async () => {
  const text = `Bib;Name\r\n${'1;Ana\r\n'.repeat(50)}2;Bo\n3;"Ida\nEva"\r4;Rui\r\n`;
  const { rows, problems } = await readFileTable([file(text)], true);
  expect(rows.slice(50)).toEqual([
    ['2', 'Bo'],
    ['3', 'Ida\nEva'],
    ['4', 'Rui'],
  ]);
  expect(problems).toEqual([]);
});

// The number is how many rows remain. Exactly one problem is expected, so a case fails if a second
// message appears.
it.each([
  ['is empty', ' \n', 0],
  ['not a text file', Buffer.from('89504e470d0a1a0a0000000d49484452', 'hex'), 0],
  ['more or fewer cells', 'a;b\n1\n1;2;3', 2],
  ['quotation mark', 'a;b\n1;"x\n2;y', 1],
  ['header row is repeated', 'a;b\n1;2\na;b\n3;4', 2],
  ['two columns are named', 'a;a\n1;2', 1],
])('reports a problem with the file: "%s"', async (text, content, rowCount) => {
  const { problems, rows } = await readFileTable([file(content)], true);
  expect(problems.map((problem) => problem.text)).toEqual([expect.stringContaining(text)]);
  expect(rows).toHaveLength(rowCount);
});

// Read 1 finishes first and stays, although read 0 ends later. `clear` also makes a running read
// outdated.
it('ignores the result of an outdated read', async () => {
  const { result } = renderHookInPage(() => useNewestRead('nothing'));
  const ends: ((value: string) => void)[] = [];
  const begin = () => act(() => result.current.read(new Promise((resolve) => ends.push(resolve))));
  const end = (index: number) => act(() => Promise.resolve(ends[index]!(`read ${index}`)));
  begin();
  begin();
  await end(1);
  await end(0);
  expect(result.current.value).toBe('read 1');
  begin();
  act(() => result.current.clear());
  await end(2);
  expect(result.current.value).toBe('nothing');
});
