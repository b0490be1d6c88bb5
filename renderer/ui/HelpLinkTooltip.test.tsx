import { ThemeProvider } from '@mui/material/styles';
import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, it } from 'vitest';
import { HelpLinkTooltip } from './HelpLinkTooltip';
import { darkTheme } from './theme/darkTheme';

afterEach(cleanup);

it.each([
  ['receives clicks if it contains a link', 'https://example.com', 'auto'],
  ['lets clicks through if it contains only text', undefined, 'none'],
])('%s', (_what, tooltipLink, pointerEvents) => {
  render(
    <ThemeProvider theme={darkTheme}>
      <HelpLinkTooltip open tooltipContent="Help" tooltipLink={tooltipLink} tooltipLinkText="Learn more">
        <button />
      </HelpLinkTooltip>
    </ThemeProvider>,
  );
  expect(getComputedStyle(screen.getByRole('tooltip')).pointerEvents).toBe(pointerEvents);
});
