import { ApolloClient, ApolloLink, InMemoryCache, Observable } from '@apollo/client';
import { ApolloProvider } from '@apollo/client/react';
import { act, cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { credentialsVar, signedOutCredentials, type Credentials } from '../../data/reactiveVars';
import { authOperations } from '../../data/session/authOperations';
import { startTranslations } from '../i18n/startTranslations';
import { AuthForm } from './auth-form/AuthForm';
import type { AuthMode } from './auth-form/useAuthForm';
import { HomeEventsList } from './events-list/HomeEventsList';

vi.mock('../../data/toasts', () => ({ showErrorToast: vi.fn(), showSuccessToast: vi.fn() }));

const { operations } = authOperations(credentialsVar);

beforeAll(startTranslations);
afterEach(() => {
  cleanup();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

describe('sign-in form', () => {
  const user = userEvent.setup();
  const button = (name: string) => screen.getAllByRole('button', { name }).at(-1)!;

  function Form({ credentials }: { credentials: Partial<Credentials> }) {
    const [mode, setMode] = useState<AuthMode>('signin');
    return (
      <AuthForm
        credentials={{ ...signedOutCredentials, ...credentials }}
        mode={mode}
        onModeChange={setMode}
      />
    );
  }

  beforeEach(() => {
    vi.spyOn(operations, 'signIn').mockResolvedValue();
    vi.spyOn(operations, 'signUp').mockResolvedValue({ email: 'ada@example.com', needsConfirmation: true });
    vi.spyOn(operations, 'confirmSignUp').mockResolvedValue(true);
  });

  it('names both missing inputs at once, each until something is typed', async () => {
    render(<Form credentials={{}} />);
    await user.click(button('Sign in'));
    expect(screen.getByText('Email is required')).toBeTruthy();
    await user.type(screen.getByLabelText('Email'), 'a');
    expect(screen.queryByText('Email is required')).toBeNull();
    expect(screen.getByText('Password is required')).toBeTruthy();
    expect(operations.signIn).not.toHaveBeenCalled();
  });

  it('leads from the new account over its code back to the sign-in, with the e-mail filled in', async () => {
    render(<Form credentials={{}} />);
    await user.click(button('Create new account'));
    await user.type(screen.getByLabelText('Email'), ' Ada@example.com');
    await user.type(screen.getByLabelText('Password'), 'secret');
    await user.keyboard('{Enter}');
    const code = await screen.findByLabelText('Verification code');
    await user.type(code, '  {Enter}');
    expect(screen.getByText('Verification code is required')).toBeTruthy();
    expect(operations.confirmSignUp).not.toHaveBeenCalled();

    await user.type(code, '123456{Enter}');
    expect(operations.confirmSignUp).toHaveBeenCalledWith('ada@example.com', '  123456');
    expect((await screen.findByLabelText<HTMLInputElement>('Email')).value).toBe('ada@example.com');
    expect(button('Sign in')).toBeTruthy();
  });

  it('offers to create the account that the cloud does not know', async () => {
    render(
      <Form
        credentials={{
          accountSetupRequiredEmail: 'bob@example.com',
          authErrorMessage: 'Create your Korvel account first',
        }}
      />,
    );
    expect(screen.getAllByText('Create your Korvel account first')).toHaveLength(1);
    await user.click(screen.getAllByRole('button', { name: 'Create new account' })[1]!);
    expect(screen.getByLabelText<HTMLInputElement>('Email').value).toBe('bob@example.com');
  });
});

it('goes on asking for the events until the backend answers', async () => {
  vi.useFakeTimers();
  const event = { event_token: 'E', name: 'City Run', edition: '2026', status: 'DRAFT', start_date: null };
  let isListening = false;
  const link = new ApolloLink(
    () =>
      new Observable((observer) => {
        if (!isListening) return observer.error(new TypeError('Failed to fetch'));
        observer.next({ data: { getCompanyEvents: [event] } });
        observer.complete();
      }),
  );
  render(
    <ApolloProvider client={new ApolloClient({ link, cache: new InMemoryCache() })}>
      <HomeEventsList
        credentials={{ ...signedOutCredentials, companyApiToken: 'C' }}
        onOpenNewEvent={() => {}}
      />
    </ApolloProvider>,
  );
  await act(() => vi.advanceTimersByTimeAsync(10_100));
  expect(screen.getByText('Loading events')).toBeTruthy();
  isListening = true;
  await act(() => vi.advanceTimersByTimeAsync(5100));
  expect(screen.getByText('City Run 2026')).toBeTruthy();
});
