import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { helpPages } from './helpPages';

/** The ways in which the page names a help page, and in which one help page names another. */
const LINK = /(?:helpUrl\}\/|helpPage(?:=|: )["']|<(?:LearnMore|HelpButton) page="|href="\/help\/)([\w/-]+)/g;

it('has every page that the application or the help itself links to', () => {
  const sources = readdirSync('renderer', { recursive: true, encoding: 'utf8' })
    .filter((file) => /(?<!\.test)\.tsx?$/.test(file))
    .map((file) => join('renderer', file));
  const links = [...sources, 'cloud/helpPages.ts'].flatMap((file) =>
    [...readFileSync(file, 'utf8').matchAll(LINK)].map(([, page]) => ({ file, page })),
  );
  const routes = new Map(helpPages);
  expect(links.map(({ page }) => page)).toEqual(
    expect.arrayContaining(['groups', 'laps-races', 'races/creating-races', 'vistrel', 'reader-protocol']),
  );
  expect(links.filter(({ page }) => !routes.has(`GET /help/${page}`))).toEqual([]);
});
