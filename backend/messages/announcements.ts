import { randomUUID } from 'node:crypto';
import type { EventStore } from '../storage/eventStore';
import type { StoredRace } from '../storage/records';
import type { Publisher } from './publisher';

/** What changed in an event's settings, for pages that read it again. */
export interface ConfigurationChange {
  /** Dotted paths such as "races.R1.start_timestamp" or "groups"; "devices.D1" alone: added or removed. */
  fields: readonly string[];
  races?: readonly string[];
  checkpoints?: readonly string[];
  segments?: readonly string[];
  devices?: readonly string[];
  /** Results are built otherwise than before. */
  structural?: boolean;
}

export function announceConfiguration(
  { publisher }: { publisher: Publisher },
  store: EventStore,
  {
    fields,
    races = [],
    checkpoints = [],
    segments = [],
    devices = [],
    structural = false,
  }: ConfigurationChange,
): void {
  publisher.publish(
    'eventConfigurationUpdated',
    {
      notification: 'event_configuration_updated',
      event_token: store.token,
      changed_fields: [...fields],
      affected_race_tokens: [...races],
      affected_checkpoint_tokens: [...checkpoints],
      affected_segment_tokens: [...segments],
      affected_device_tokens: [...devices],
      change_id: randomUUID(),
      changed_at: new Date().toISOString(),
      source: 'local',
      device_membership_changed: fields.some((field) => /^devices\.[^.]+$/.test(field)),
      structural,
    },
    { event_token: store.token },
  );
}

/** For every page that shows participants or counts them, whoever made the change. */
export function announceParticipants(parts: { publisher: Publisher }, store: EventStore): void {
  announceConfiguration(parts, store, { fields: ['participants'] });
}

/** For a race that was created, deleted, opened, closed, started, stopped or paused. */
export function announceRace(
  { publisher }: { publisher: Publisher },
  store: EventStore,
  race: StoredRace,
): void {
  publisher.publish('raceUpdated', race, { event_token: store.token, race_token: race.race_token });
}

/** For an event that came, went or changed by way of the cloud: the desktop's list of events follows. */
export function announceEventList(
  { publisher }: { publisher: Publisher },
  action: 'insert' | 'update' | 'delete',
): void {
  publisher.publish('realmChanged', {
    type: 'row-updated',
    collection: 'Events',
    source: 'cloud',
    changes: [{ table: 'events', action }],
    last_sync: new Date().toISOString(),
  });
}
