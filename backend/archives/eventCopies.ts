import type { ShareEventOptions } from '../../renderer/domain/generated/records';
import { isLocalReader } from '../../renderer/domain/rules/deviceRecord';
import { archiveOf, NO_PASSINGS, type ArchivedEvent, type WholeEvent } from '../storage/eventArchive';
import type { StoredDevice, StoredEvent, StoredParticipant } from '../storage/records';
import { withoutSwitches } from '../storage/switches';
import { NOT_RUN, withoutRun } from '../timing/resets';

const NO_REFERENCES: Partial<StoredEvent> = {
  chip_bib_reference_loaded: false,
  chip_bib_reference_count: 0,
  chip_bib_reference_updated_at: null,
};

/** The copy has no devices, and publishes nothing until the operator turns publication on. */
export function copyOfEvent(whole: WholeEvent, name: string, scope: ShareEventOptions): ArchivedEvent {
  const archived = archiveOf(whole, name);
  const { event, lists, passings } = scope.include_passings ? archived : beforeTheStart(archived);
  // All of this data is needed to find the participant of a reading.
  const canFindOwners =
    scope.include_passings && scope.include_participants && scope.include_chip_bib_references;
  const participants = scope.include_chip_bib_references
    ? lists.participants
    : lists.participants?.map(withoutReferences);
  return {
    event: {
      ...event,
      ...(!scope.include_chip_bib_references && NO_REFERENCES),
      admin_metadata: { created: { at: new Date().toISOString(), channel: 'web' } },
      publication_auto_update: { ...event.publication_auto_update, enabled: false },
    },
    lists: {
      ...lists,
      screens: lists.screens?.map((screen) => ({ ...screen, cloud_enabled: false })),
      participants: scope.include_participants ? participants : [],
      chipReferences: scope.include_chip_bib_references ? lists.chipReferences : [],
      chipHistories: canFindOwners ? lists.chipHistories : [],
      pexlaActions: scope.include_pexla_actions ? lists.pexlaActions : [],
    },
    passings,
  };
}

/**
 * Removes references to the event's chip-to-bib table. `null` still marks a chip that the operator entered, so that TVK
 * warns if a new table assigns this chip to another bib.
 */
const withoutReferences = (participant: StoredParticipant): StoredParticipant => ({
  ...participant,
  given_up_chip: undefined,
  chip_taken_from: participant.chip_taken_from === undefined ? undefined : null,
});

function beforeTheStart({ event, lists }: ArchivedEvent): ArchivedEvent {
  return {
    event,
    passings: NO_PASSINGS,
    lists: {
      ...lists,
      formerDevices: [],
      races: lists.races?.map((race) => ({ ...race, ...NOT_RUN, process_passings: false })),
      checkpoints: lists.checkpoints?.map(withoutSwitches),
      participants: lists.participants?.map((participant) => ({
        ...withoutRun(participant),
        penalty_or_reward_time_seconds: null,
        penalty_or_reward_reason: null,
      })),
    },
  };
}

/** Returns the event's local readers for another company. Their addresses would mean nothing in its network. */
export function pendingReadersOf({ devices }: Pick<WholeEvent, 'devices'>): StoredDevice[] {
  return [...devices.values()].filter(isLocalReader).map((reader) => ({
    ...reader,
    device_status: 'CONFIG_PENDING',
    process_passings: false,
    ip_address: null,
    port: null,
    stood: undefined,
  }));
}
