import { Marked } from 'marked';
import { sendHtmlPage } from './server/htmlPage';
import type { Route } from './server/http';

const files = import.meta.glob<string>('../docs/help/*.md', {
  query: '?raw',
  import: 'default',
  eager: true,
});

/** The Welcome Guide uses other names for these pages. */
const OTHER_NAMES: Record<string, string> = {
  'understanding-checkpoints': 'checkpoints',
  'creating-races': 'create-races',
  'creating-segments': 'create-segments',
  'manually-adding-participants': 'add-participants',
  'creating-a-team-cup': 'create-team-cup',
  'classical-race-map-view-predictive-tracking': 'course-designer',
  'viewing-race-results': 'race-results',
};

const STYLE = `<style>
  main { width: min(640px, 86vw); overflow-wrap: anywhere; }
  h2 { font-size: 17px; }
  h3 { margin-bottom: 0; font-size: 15px; }
  :target { color: #9dbdff; }
</style>`;

export const anchorOf = (heading: string): string =>
  heading
    .toLowerCase()
    .replace(/[^\w\s-]/g, '')
    .replace(/\s/g, '-');

const markdown = new Marked({
  walkTokens: resolveHelpLink,
  renderer: {
    heading({ depth, text, tokens }) {
      return `<h${depth} id="${anchorOf(text)}">${this.parser.parseInline(tokens)}</h${depth}>\n`;
    },
  },
});

/** Only the last part of the path matters, because it names the file. */
export function findHelpPage(path: string): string | undefined {
  const name =
    path
      .replace(/^\/help\/?/, '')
      .split('/')
      .at(-1) || 'README';
  return files[`../docs/help/${OTHER_NAMES[name] ?? name}.md`];
}

const sendHelpPage: Route = ({ response, url }) => {
  const page = findHelpPage(url.pathname);
  if (page === undefined)
    return sendHtmlPage(response, 'Help', '<p><a href="/help">All help pages</a></p>', 404);
  const [, title = '', text = ''] = page.match(/^# (.*)\n([^]*)/) ?? [];
  const content = markdown.parse(text, { async: false });
  const isIndex = page === findHelpPage('/help');
  sendHtmlPage(response, title, STYLE + content + (isIndex ? '' : '<p><a href="/help">More help</a></p>'));
};

/** The Markdown files link to each other by name, so that the links also work without the stand-in. */
function resolveHelpLink(token: { type: string; href?: string }): void {
  if (token.type !== 'link') return;
  token.href = token.href?.replace(/^([\w-]+)\.md(?=#|$)/, (_link, name) =>
    name === 'README' ? '/help' : `/help/${name}`,
  );
}

/** Used unless the settings contain the URL of another help site. */
export const helpRoutes: Record<string, Route> = { 'GET /help': sendHelpPage, 'GET /help/*': sendHelpPage };
