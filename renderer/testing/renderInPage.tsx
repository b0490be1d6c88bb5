import type { ApolloClient } from '@apollo/client';
import { ApolloProvider } from '@apollo/client/react';
import { ThemeProvider } from '@mui/material/styles';
import { cleanup, render, renderHook } from '@testing-library/react';
import { Fragment, type ComponentType, type ReactNode } from 'react';
import { afterEach } from 'vitest';
import { loadScreenTexts, startTranslations } from '../shell/i18n/startTranslations';
import { darkTheme } from '../ui/theme/darkTheme';
import { ToastProvider } from '../ui/toasts/ToastProvider';
import { FakeBackend } from './fakeBackend';

// Importing this file loads all translations, and clears the page after each test.
startTranslations();
await loadScreenTexts();
afterEach(cleanup);

interface PageOptions {
  /** By default, a backend without any data. */
  backend?: { client: ApolloClient };
  wrapper?: ComponentType<{ children: ReactNode }>;
}

function pageWith({ backend = new FakeBackend({}), wrapper: Wrapper = Fragment }: PageOptions) {
  return function Page({ children }: { children: ReactNode }) {
    return (
      <ApolloProvider client={backend.client}>
        <ThemeProvider theme={darkTheme}>
          <ToastProvider>
            <Wrapper>{children}</Wrapper>
          </ToastProvider>
        </ThemeProvider>
      </ApolloProvider>
    );
  };
}

export function renderInPage(element: ReactNode, options: PageOptions = {}) {
  return render(element, { wrapper: pageWith(options) });
}

export function renderHookInPage<Result, Props>(
  useHook: (props: Props) => Result,
  { initialProps, ...options }: PageOptions & { initialProps?: Props } = {},
) {
  return renderHook(useHook, { initialProps, wrapper: pageWith(options) });
}
