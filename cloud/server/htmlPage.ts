/*
 * Renders small standalone HTML pages and the fragments that go into them. sendHtmlPage wraps a
 * fragment in a complete page with built-in styles, while hiddenFields and alertHtml produce
 * fragments that are already escaped. All of them rely on escapeHtml for text.
 */
import type { ServerResponse } from 'node:http';

const STYLE = `
  :root { color-scheme: dark; }
  body { margin: 0; min-height: 100vh; display: grid; place-items: center;
    background: #0f1218; color: #e8ebf2; font: 16px/1.5 system-ui, sans-serif; }
  main { width: min(380px, 86vw); padding: 32px; border-radius: 16px; background: #1a1f29; }
  h1 { margin: 0 0 8px; font-size: 22px; }
  p { margin: 0 0 20px; color: #a8b0c0; }
  p[role=alert] { color: #ff8f8f; }
  a { color: #9dbdff; }
  label { display: block; margin-bottom: 16px; font-size: 14px; color: #a8b0c0; }
  input, select { box-sizing: border-box; width: 100%; margin-top: 4px; padding: 11px 12px; border-radius: 8px;
    border: 1px solid #3a4354; background: #11151c; color: inherit; font: inherit; }
  button { width: 100%; padding: 12px; border: 0; border-radius: 8px; font: inherit; font-weight: 600;
    background: #4f8cff; color: #fff; cursor: pointer; }
  button.quiet { margin-top: 8px; background: none; color: #a8b0c0; }
  :focus-visible { outline: 2px solid #9dbdff; outline-offset: 2px; }
`;

/** `content` is HTML, so user input must be escaped with `escapeHtml`. */
export function sendHtmlPage(response: ServerResponse, title: string, content: string, status = 200): void {
  response.writeHead(status, {
    'Content-Type': 'text/html; charset=utf-8',
    'Cache-Control': 'no-store',
    // With "no-referrer", the page's own forms would not send their origin.
    'Referrer-Policy': 'same-origin',
    'X-Frame-Options': 'DENY',
  });
  response.end(`<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1" />
    <title>${escapeHtml(title)}</title>
    <style>${STYLE}</style>
  </head>
  <body><main><h1>${escapeHtml(title)}</h1>${content}</main></body>
</html>`);
}

/**
 * Replaces characters with numeric references: "<b>" becomes "&#60;b&#62;". Both kinds of quotes
 * are included, so the result also fits inside a quoted attribute. Apply it once, because a second
 * pass would escape the ampersands of the first.
 */
export function escapeHtml(text: string): string {
  return text.replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);
}

/** Pass the context of a form to its next step. */
export function hiddenFields(values: Iterable<[string, string]>): string {
  // Takes any iterable of pairs, such as a Map or URLSearchParams. Repeated names each get their
  // own field, in order.
  return [...values]
    .map(([name, value]) => `<input type="hidden" name="${escapeHtml(name)}" value="${escapeHtml(value)}" />`)
    .join('');
}

export const alertHtml = (text: string): string => `<p role="alert">${escapeHtml(text)}</p>`;
