/*
 * Checks the help links in both directions: from the page's code to the help files, and among the
 * Markdown files themselves. It reads the sources as text, so links that are put together at run
 * time in other ways go unnoticed.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { anchorOf, findHelpPage } from './helpPages';

/** Matches every way in which the page's code names a help page. */
const LINK = /(?:helpUrl\}\/|helpPage(?:=|: )["']|<(?:LearnMore|HelpButton) page=")([\w/-]+)/g;
const FOLDER = 'docs/help';

const read = (file: string) => readFileSync(file, 'utf8');

it('has a page for every help link', () => {
  const sources = readdirSync('renderer', { recursive: true, encoding: 'utf8' })
    .filter((file) => /(?<!\.test)\.tsx?$/.test(file))
    .map((file) => join('renderer', file));
  const linked = sources.flatMap((file) => [...read(file).matchAll(LINK)].map(([, page]) => page!));
  // Proves that the pattern still finds known links. If it matched nothing, the next check would
  // pass on an empty list.
  expect(linked).toEqual(expect.arrayContaining(['groups', 'laps-races', 'races/creating-races', 'vistrel']));
  expect(linked.filter((page) => findHelpPage(`/help/${page}`) === undefined)).toEqual([]);

  const names = readdirSync(FOLDER);
  const textOf = (name: string) => read(join(FOLDER, name));
  // A link with only an anchor belongs to its own file: (#setup) in groups.md becomes
  // groups.md#setup.
  const linksOf = (name: string) =>
    [...textOf(name).matchAll(/\]\(([\w-]+\.md)?(#[\w-]+)?\)/g)].map(
      ([, page = name, anchor = '']) => page + anchor,
    );
  const headingsOf = (name: string) =>
    [...textOf(name).matchAll(/^##+ (.*)/gm)].map(([, heading]) => `${name}#${anchorOf(heading!)}`);
  const places = [...names, ...names.flatMap(headingsOf)];
  expect(names.flatMap(linksOf).filter((link) => !places.includes(link))).toEqual([]);
  // The README is the index, so each other help file must be linked from it.
  expect(linksOf('README.md')).toEqual(expect.arrayContaining(names.filter((name) => name !== 'README.md')));
});
