import { ApolloClient, ApolloLink, InMemoryCache, Observable } from '@apollo/client';
import { act, cleanup, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { authOperations } from '../../data/account/authOperations';
import type { RealmSyncStatus } from '../../data/live/realmStore';
import type { useSubscription } from '../../data/live/SubscriptionProvider';
import { credentialsVar, signedOutCredentials, type Credentials } from '../../data/reactiveVars';
import { renderInPage } from '../../testing/renderInPage';
import { showErrorToast } from '../../ui/toasts/toasts';
import { AuthForm } from './auth-form/AuthForm';
import type { AuthMode } from './auth-form/useAuthForm';
import { HomeEventsList } from './events-list/HomeEventsList';
import { useResync } from './useResync';

vi.mock('../../ui/toasts/toasts', () => ({ showErrorToast: vi.fn(), showSuccessToast: vi.fn() }));
let live: ReturnType<typeof useSubscription>;
vi.mock('../../data/live/SubscriptionProvider', () => ({ useSubscription: () => live }));
const runMode = vi.hoisted(() => ({ isDesktopApp: true }));
vi.mock('../../data/runMode', () => runMode);

const { operations } = authOperations(credentialsVar);

afterEach(() => {
  cleanup();
  vi.useRealTimers();
  vi.restoreAllMocks();
  runMode.isDesktopApp = true;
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

  it('shows an error for each empty field until the operator types into the field', async () => {
    renderInPage(<Form credentials={{}} />);
    await user.click(button('Sign in'));
    expect(screen.getByText('Email is required')).toBeTruthy();
    await user.type(screen.getByLabelText('Email'), 'a');
    expect(screen.queryByText('Email is required')).toBeNull();
    expect(screen.getByText('Password is required')).toBeTruthy();
    expect(operations.signIn).not.toHaveBeenCalled();
  });

  it('fills in the e-mail address on the sign-in form after an account is confirmed', async () => {
    renderInPage(<Form credentials={{}} />);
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

  it('offers to create an account if the cloud has no account for the e-mail address', async () => {
    renderInPage(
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

describe('the list of events', () => {
  const event = { event_token: 'E', name: 'City Run', edition: '2026', status: 'DRAFT', start_date: null };
  let requests: string[];
  let fails: boolean;
  let refuses: boolean;
  let resyncResponse: string;

  const link = new ApolloLink(
    ({ operationName }) =>
      new Observable((observer) => {
        requests.push(operationName!);
        if (fails) return observer.error(new TypeError('Failed to fetch'));
        if (refuses) return void setTimeout(() => observer.error(new Error('NotAuthorized')), 5);
        const isResync = operationName === 'ResyncPowerSync';
        observer.next({
          data: isResync ? { resyncPowerSync: resyncResponse } : { getCompanyEvents: [event] },
        });
        observer.complete();
      }),
  );

  function Events() {
    const resync = useResync('C');
    return (
      <>
        <HomeEventsList
          key={resync.revision}
          credentials={{ ...signedOutCredentials, companyApiToken: 'C' }}
          requireFreshDownload={resync.isRequired}
          onFreshDownloadSettled={resync.settle}
          onOpenNewEvent={() => {}}
        />
        <button onClick={() => void resync.resync()}>resync</button>
        <output>
          {[resync.isPending && 'pending', resync.hasFailed && 'failed'].filter(Boolean).join()}
        </output>
      </>
    );
  }

  const wait = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));
  const show = async (sync: RealmSyncStatus = {}, initialSyncCompletion = 0) => {
    live = {
      realmSyncStatus: sync,
      initialSyncCompletion,
      localDeviceUpdated: null,
      syncActivityStatus: null,
    };
    const client = new ApolloClient({ link, cache: new InMemoryCache() });
    const { rerender } = renderInPage(<Events />, { backend: { client } });
    await wait(10);
    return (next: RealmSyncStatus) => {
      live = { ...live, realmSyncStatus: next };
      rerender(<Events />);
      return wait(10);
    };
  };
  const footer = () => document.querySelector('output')!.textContent;

  beforeEach(() => {
    vi.useFakeTimers();
    requests = [];
    fails = false;
    refuses = false;
    resyncResponse = 'SUCCESS';
  });

  it('retries loading the events until the backend responds', async () => {
    fails = true;
    await show();
    await wait(10_100);
    expect(screen.getByText('Loading events')).toBeTruthy();
    fails = false;
    await wait(5100);
    expect(screen.getByText('City Run 2026')).toBeTruthy();
  });

  it('explains in a browser that only the account of the desktop application can be used', async () => {
    runMode.isDesktopApp = false;
    refuses = true;
    await show();
    await wait(4992);
    expect(requests).toHaveLength(2);
    expect(screen.getByText(/only the account that is open in TVK/)).toBeTruthy();
    refuses = false;
    await wait(5100);
    expect(screen.getByText('City Run 2026')).toBeTruthy();
  });

  it('reloads the events only after the download that replaces the local data', async () => {
    const updateSync = await show({ has_synced: true, download_status: 'DOWNLOAD_UP_TO_DATE' });
    expect(screen.getByText('City Run 2026')).toBeTruthy();

    act(() => screen.getByText('resync').click());
    await updateSync({ download_status: 'RESETTING' });
    await updateSync({ download_status: 'FIRST_SYNC_STARTED', connected: true, download_progress: 1 });
    expect(screen.getByText('Preparing downloaded data…')).toBeTruthy();
    expect(requests).toEqual(['GetCompanyEvents', 'ResyncPowerSync']);

    fails = true;
    await updateSync({ download_status: 'FIRST_SYNC_COMPLETED', has_synced: true });
    expect(screen.getByText('Unable to load events')).toBeTruthy();
    expect(footer()).toBe('failed');

    fails = false;
    act(() => screen.getByText('Retry').click());
    await wait(10);
    expect(screen.getByText('City Run 2026')).toBeTruthy();
    expect(footer()).toBe('');
  });

  it.each([
    ['RESYNC_BUSY', 'RESYNC_REASON_RESYNC_BUSY'],
    ['SOMETHING_ELSE', 'RESYNC_FAILED'],
  ])('keeps showing the events if the backend refuses a resync with %s', async (answer, reason) => {
    resyncResponse = answer;
    await show();
    act(() => screen.getByText('resync').click());
    await wait(10);
    expect(showErrorToast).toHaveBeenCalledWith(reason);
    expect(screen.getByText('City Run 2026')).toBeTruthy();
    expect(footer()).toBe('');
  });
});
