import { MockedProvider } from '@apollo/client/testing/react';
import { cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import {
  GetRacesListDocument,
  PublishEventDocument,
  SaveEventConfigurationDocument,
  type SaveEventInfoInput,
} from '../../data/generated/graphql';
import { showErrorToast, showInfoToast, showSuccessToast } from '../../ui/toasts/toasts';
import { AutoPublishToggle } from './AutoPublishToggle';
import { PublishEventToggle } from './PublishEventToggle';
import { WorkspaceHeader } from './WorkspaceHeader';

vi.mock('../../ui/toasts/toasts', () => ({
  showErrorToast: vi.fn(),
  showInfoToast: vi.fn(),
  showSuccessToast: vi.fn(),
}));

const event_token = 'e1';
const saveAnswers = (event_info: SaveEventInfoInput, saveEventConfiguration: string) => ({
  request: { query: SaveEventConfigurationDocument, variables: { event_token, event_info } },
  result: { data: { saveEventConfiguration } },
});

beforeEach(() => {
  vi.clearAllMocks();
  return cleanup;
});

describe('the header', () => {
  it.each([
    [{ name: 'Marathon', edition: ' ' }, false, 'Marathon'],
    [{ name: 'Marathon', edition: '2025' }, false, 'Marathon 2025'],
    [null, false, 'Untitled event'],
    [null, true, 'Unable to load event'],
  ])('names %o (failed: %s) %j', (eventData, error, title) => {
    const onRetry = vi.fn();
    const header = <WorkspaceHeader eventData={eventData} error={error} onRetry={onRetry} hideMenu />;
    render(<MockedProvider>{header}</MockedProvider>);
    expect(screen.getByRole('heading').textContent).toBe(title);
    expect(screen.queryAllByRole('button', { name: 'Retry' })).toHaveLength(error ? 1 : 0);
  });

  it('gives the height of the page back when it goes', () => {
    const { style } = document.documentElement;
    style.setProperty('--tvk-header-height', '50px');
    vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 800, 63.2));
    const { unmount } = render(<WorkspaceHeader variant="home" title="TVK" hideMenu />);
    expect(style.getPropertyValue('--tvk-header-height')).toBe('64px');
    unmount();
    expect(style.getPropertyValue('--tvk-header-height')).toBe('50px');
    vi.restoreAllMocks();
  });
});

describe('publishing a draft', () => {
  const races = (count: number) => ({
    request: { query: GetRacesListDocument, variables: { event_token, include_all: false } },
    result: { data: { getRacesList: Array.from({ length: count }, () => ({ __typename: 'Race' })) } },
  });
  const publishAnswers = (answer: object) => ({
    request: { query: PublishEventDocument, variables: { event_token } },
    result: { data: { publishEvent: JSON.stringify(answer) } },
  });

  async function pressPublish(mocks: object[]) {
    render(
      <MockedProvider mocks={mocks as never}>
        <PublishEventToggle eventToken={event_token} eventStatus="DRAFT" />
      </MockedProvider>,
    );
    await userEvent.click(await screen.findByRole('switch', { name: 'Publish event' }));
  }

  it('needs a race', async () => {
    await pressPublish([races(0)]);
    expect(showInfoToast).toHaveBeenCalledWith(
      'You must have at least one race created to publish the event',
    );
  });

  it('tells why the event was not published, and keeps the offer', async () => {
    await pressPublish([races(1), publishAnswers({ description: 'ERROR', details: 'No contract' })]);
    await userEvent.click(await screen.findByRole('button', { name: 'Accept' }));
    await vi.waitFor(() =>
      expect(showErrorToast).toHaveBeenCalledWith('No contract', 'Failed to publish event'),
    );
    expect(screen.getByRole('dialog')).toBeTruthy();
    expect(showSuccessToast).not.toHaveBeenCalled();
  });

  it('tells when the published status could not be saved, and still gives the link', async () => {
    const save = saveAnswers({ status: 'PUBLISHED' }, 'EventNotFound');
    await pressPublish([races(1), publishAnswers({ description: 'SUCCESS', payload: 'city-run' }), save]);
    await userEvent.click(await screen.findByRole('button', { name: 'Accept' }));
    await vi.waitFor(() => expect(showErrorToast).toHaveBeenCalledWith('EventNotFound'));
    expect(screen.getByRole('link', { name: /\/event\/city-run$/ })).toBeTruthy();
  });
});

it('puts the switches of the automatic publication back when a change was refused', async () => {
  const stored = { enabled: false, participants: true, results: true, progress: false };
  const refused = saveAnswers({ publication_auto_update: { ...stored, enabled: true } }, 'EventNotFound');
  render(
    <MockedProvider mocks={[refused]}>
      <AutoPublishToggle eventToken={event_token} eventStatus="PUBLISHED" publicationAutoUpdate={stored} />
    </MockedProvider>,
  );
  const toggle = () => screen.getByRole<HTMLInputElement>('switch', { name: 'Auto publish' });
  await userEvent.click(toggle());
  await vi.waitFor(() => expect(showErrorToast).toHaveBeenCalledWith('EventNotFound'));
  expect(toggle().checked).toBe(false);
});
