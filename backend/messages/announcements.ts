import { randomUUID } from 'node:crypto';
import type { EventStore } from '../storage/eventStore';
import type { StoredRace } from '../storage/records';
import type { Publisher } from './publisher';

/** The changed settings of an event, which pages need to reload. */
export interface ConfigurationChange {
  /** Dotted paths such as "races.R1.start_timestamp". "devices.D1" alone means that the device was added or removed. */
  fields: readonly string[];
  races?: readonly string[];
  checkpoints?: readonly string[];
  segments?: readonly string[];
  devices?: readonly string[];
  /** Whether results are built differently from now on. */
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

export function announceParticipants(parts: { publisher: Publisher }, store: EventStore): void {
  announceConfiguration(parts, store, { fields: ['participants'] });
}

export function announceRace(
  { publisher }: { publisher: Publisher },
  store: EventStore,
  race: StoredRace,
): void {
  publisher.publish('raceUpdated', race, { event_token: store.token, race_token: race.race_token });
}

/** Notifies the desktop of an event that was added, changed or deleted through the cloud. */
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
