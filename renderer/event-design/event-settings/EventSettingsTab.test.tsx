import { screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import i18next from 'i18next';
import { beforeEach, expect, it, vi } from 'vitest';
import { openEventSettings } from '../../tabs/openTabs';
import { uiOperations } from '../../tabs/uiState';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderInPage } from '../../testing/renderInPage';
import { ShareEventDialog } from '../danger-zone/ShareEventDialog';
import { EventSettingsTab } from './EventSettingsTab';

const button = (name: string) => screen.getByRole<HTMLButtonElement>('button', { name });
const field = (label: string) => screen.getByLabelText<HTMLInputElement>(label);

/** Resolves the requests that the backend has not answered yet. */
let pendingRequests: ((answer: unknown) => void)[];
const answerLater = () => new Promise((resolve) => pendingRequests.push(resolve));
const answer = async (value: unknown) => {
  await waitFor(() => expect(pendingRequests).toHaveLength(1));
  pendingRequests.pop()!(value);
};

beforeEach(() => {
  pendingRequests = [];
  uiOperations.clearUi();
  openEventSettings(i18next.t);
});

async function openSettings(saveEventConfiguration: () => unknown, name = 'City Run') {
  const event = { event_token: 'E', name, start_date: '2026-05-01', status: 'DRAFT' };
  const getRacesList = () => [{ race_token: 'R' }];
  const backend = new FakeBackend({
    getEventConfiguration: () => event,
    saveEventConfiguration,
    getRacesList,
  });
  renderInPage(<EventSettingsTab event_token="E" tabId="settings" />, { backend });
  await waitFor(() => expect(field('Name *').value).toBe(name));
  return backend;
}

it('disables saving and resetting until the settings are loaded', async () => {
  const backend = new FakeBackend({
    getEventConfiguration: () => Promise.reject(new Error('No connection')),
  });
  renderInPage(<EventSettingsTab event_token="E" tabId="settings" />, { backend });
  await screen.findByText('The settings could not be loaded.');
  for (const name of ['Save', 'Apply to current participants', 'RESET EVENT'])
    expect(button(name).disabled).toBe(true);
});

it('keeps text that the operator types during a save', async () => {
  const backend = await openSettings(answerLater);
  await userEvent.click(button('Save'));
  await userEvent.type(field('Event location'), 'Lima');
  await answer('SUCCESS');
  await waitFor(() => expect(button('Save').disabled).toBe(false));
  expect(field('Event location').value).toBe('Lima');

  await userEvent.click(button('Apply to current participants'));
  await answer('NotToday');
  await screen.findByText('NotToday');
  expect(field('Event location').value).toBe('Lima');
  expect(backend.requests).not.toContain('ApplyParticipantDataStyleToParticipants');
});

it('requires the stored event name to confirm a reset', async () => {
  await openSettings(() => 'SUCCESS', ' City  Run ');
  await userEvent.clear(field('Name *'));
  await userEvent.click(button('RESET EVENT'));
  const accept = within(screen.getByRole('dialog')).getByRole<HTMLButtonElement>('button', {
    name: 'Accept',
  });
  expect(accept.disabled).toBe(true);
  await userEvent.type(field('Enter event name'), 'City Run');
  expect(accept.disabled).toBe(false);
});

it('refuses to publish while there are unsaved changes', async () => {
  await openSettings(() => 'SUCCESS');
  await userEvent.type(field('Name *'), ' 2026');
  await userEvent.click(screen.getByRole('switch', { name: 'Publish event' }));
  await screen.findByText('Save your changes in the settings first');
  await userEvent.click(button('Save'));
  await waitFor(() => expect(field('Name *').value).toBe('City Run'));
  await userEvent.click(screen.getByRole('switch', { name: 'Publish event' }));
  await screen.findByRole('dialog');
});

it('asks for a new preview if the email address has changed', async () => {
  const shareEventAsAdmin = vi.fn(() => 'COPY');
  const preview = (email: string) => ({
    is_valid: true,
    destination_user: { email, company_api_token: 'SECRET1234' },
    destination_organization: { company_api_token: 'SECRET1234' },
  });
  const backend = new FakeBackend({ previewShareEventAsAdmin: answerLater, shareEventAsAdmin });
  renderInPage(<ShareEventDialog eventToken="E" defaultEventName="City Run" handleClose={() => {}} />, {
    backend,
  });
  await userEvent.type(field('Destination user email *'), 'a@example.co{Enter}m');
  await answer(preview('a@example.co'));
  await userEvent.click(await screen.findByRole('button', { name: 'Preview' }));
  await answer(preview('a@example.com'));
  await screen.findByText('Organization: - […1234]');
  await userEvent.click(button('Share Event'));
  await screen.findByText('Shared event token: COPY');
  expect(shareEventAsAdmin.mock.lastCall).toContainEqual(
    expect.objectContaining({ destination_email: 'a@example.com' }),
  );
});
