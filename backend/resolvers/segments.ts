/*
 * Reads and changes the segments of an event's races. Creating and editing share saveSegment,
 * which validates the segment against the others of its race, stores it and announces it. Deleting
 * bypasses those checks but sends the same announcement.
 */
import type { Segment } from '../../renderer/domain/generated/records';
import type { Resolvers } from '../generated/resolvers';
import { announceConfiguration } from '../messages/announcements';
import { Refusal } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import { isSameValue, withFields } from '../storage/recordChanges';
import type { StoredSegment } from '../storage/records';
import { newToken } from '../storage/timingDatabase';
import { eventOf, type BackendContext } from './backendContext';

/** Refuses segments that would rank a race, or one of its groups, in two ways. */
export function checkRaceOrder(segments: readonly Segment[]): void {
  // Segments without the flag are not counted, so a race may have none or one that sets its order.
  if (segments.filter((segment) => segment.race_order_segment).length > 1) {
    throw new Refusal('This race already has a race order segment.');
  }
  const groups = segments.flatMap((segment) => segment.race_order_override_group_ids ?? []);
  // A group is a duplicate when its first position is not the current one. For the groups A, B, A,
  // the last A has index 2 but indexOf gives 0, so A is reported. Listing a group twice within one
  // segment is refused too.
  const twice = groups.find((group, index) => groups.indexOf(group) !== index);
  if (twice) throw new Refusal('The group "{{name}}" already has its own race order segment.', twice);
}

/**
 * Every check runs before the save, so a refused segment is neither stored nor announced.
 */
function saveSegment(context: BackendContext, store: EventStore, segment: StoredSegment) {
  if (!segment.name?.trim()) throw new Refusal('A name for the segment is required');
  if (!store.races.has(segment.race_token)) throw new Refusal('RaceNotFound');
  // The stored version of this segment is left out. Otherwise, editing a race order segment would
  // count it twice, and checkRaceOrder would refuse it.
  const others = [...store.segments.values()].filter(
    ({ race_token, segment_token }) =>
      race_token === segment.race_token && segment_token !== segment.segment_token,
  );
  checkRaceOrder([...others, segment]);
  store.save({ put: { segments: [segment] } });
  announceSegment(context, store, segment);
}

/**
 * Takes the whole segment rather than its token, because after a deletion the store can no longer
 * supply its race.
 */
function announceSegment(context: BackendContext, store: EventStore, segment: StoredSegment) {
  announceConfiguration(context.backend, store, {
    fields: [`segments.${segment.segment_token}`],
    races: [segment.race_token],
    segments: [segment.segment_token],
    structural: true,
  });
}

export const segmentResolvers: Resolvers = {
  Query: {
    getSegmentsList: (_root, { event_token }, context) => [
      ...eventOf(context, event_token).segments.values(),
    ],
    getSegmentsByRaceList: (_root, { event_token, race_token }, context) =>
      [...eventOf(context, event_token).segments.values()].filter((each) => each.race_token === race_token),
  },
  Mutation: {
    newSegment: (_root, { event_token, segment }, context) => {
      const store = eventOf(context, event_token);
      const race_token = segment.race_token ?? '';
      saveSegment(context, store, { ...segment, race_token, segment_token: newToken() });
      return 'SUCCESS';
    },
    saveSegment: (_root, { event_token, segment_token, segment }, context) => {
      const store = eventOf(context, event_token);
      const old = store.segments.get(segment_token);
      if (!old) throw new Refusal('SegmentNotFound');
      const next = withFields(old, segment);
      // An unchanged segment returns here, before validation, so it causes no save and no
      // announcement.
      if (isSameValue(old, next)) return 'NothingToSave';
      saveSegment(context, store, next);
      return 'SUCCESS';
    },
    deleteSegment: (_root, { event_token, segment_token }, context) => {
      const store = eventOf(context, event_token);
      const segment = store.segments.get(segment_token);
      // Deleting a segment that is already gone counts as success, so a repeated request does not
      // fail.
      if (!segment) return 'SUCCESS';
      store.save({ remove: { segments: [segment_token] } });
      announceSegment(context, store, segment);
      return 'SUCCESS';
    },
  },
};
