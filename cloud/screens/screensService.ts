/*
 * Takes screens and their views from the event's owner and hands them to displays over GraphQL.
 * storeScreens sets which screens exist and renews the report deadline, storeScreenView fills in
 * one screen's payload and publishes the new head, and getScreensSnapshot returns the head alone
 * or, with a valid access code, the payload too. Rows live in ScreenSnapshots, whereas deadlines
 * and subscriptions are held in memory. After a restart, no event counts as late until its laptop
 * has reported again and then fallen silent.
 */
import { GraphQLError } from 'graphql';
import { promisify } from 'node:util';
import { gunzip } from 'node:zlib';
import type { EventScreen, QueryGetScreensSnapshotArgs } from '../../renderer/domain/generated/records';
import {
  SCREENS_SNAPSHOT_MAX_BYTES,
  SCREENS_SNAPSHOT_MAX_DATA_CHARS,
  type RegistrationsView,
  type ScreensSnapshotEnvelope,
  type ScreensSnapshotPayload,
} from '../../renderer/domain/results/screensSnapshot';
import { isShownInCloud } from '../../renderer/domain/contracts/screenOptions';
import { withKioskBib } from '../../renderer/domain/rules/kioskBib';
import type { Cloud, CloudService } from '../cloudService';
import { companyOf, type CloudContext, type OfEvent } from '../accounts/cloudContext';
import { Topic } from '../graphql/topic';
import { ScreenSnapshots, type SentScreen } from './screenSnapshots';

/**
 * Counted in characters of the JSON text, for each screen.
 */
const MAX_RECORD_LENGTH = 64 * 1024;
/** The compressed text and its envelope. */
const MAX_PAYLOAD_LENGTH = SCREENS_SNAPSHOT_MAX_DATA_CHARS + 1024;

/** The laptop reports every ten seconds that it is still there. */
const MAX_SILENCE_MS = 30_000;

type SentScreens = OfEvent & { screens: SentScreen[]; is_live: boolean };
type SentView = OfEvent & { screen_token: string; payload?: string | null };

/** Everyone who has the link can list the screens. Each view requires the access code of its screen. */
export function createScreensService({ database, keys, eventLifecycle, backend }: Cloud): CloudService {
  const snapshots = new ScreenSnapshots(database, keys);
  const updates = new Topic<unknown>();
  /** For each event with an open race: the time by which its laptop must report again. */
  const reportDeadlines = new Map<string, number>();
  eventLifecycle.on('deleted', (eventToken) => {
    snapshots.remove(eventToken);
    reportDeadlines.delete(eventToken);
  });

  /** An event belongs to the company that first sent its screens. */
  const ownerOf = (context: CloudContext, eventToken: string) =>
    companyOf(context, snapshots.headOf(eventToken)?.company_api_token);

  // A caller with a public key passes without a company check. For others, ownerOf is called just
  // for its check, and the company it returns is not used.
  function requireAccess(context: CloudContext, eventToken: string): void {
    if (!context.hasPublicKey) ownerOf(context, eventToken);
  }

  async function getScreensSnapshot(
    _root: unknown,
    args: QueryGetScreensSnapshotArgs,
    context: CloudContext,
  ) {
    const { event_token, screen_token, access_code, bib } = args;
    requireAccess(context, event_token);
    // The cloud decides whether the data is late, because the clock of a display may be wrong.
    const is_late = Date.now() > (reportDeadlines.get(event_token) ?? Infinity);
    const known = snapshots.headOf(event_token);
    const head = known && { ...known, is_late };
    // Without a token and a code, the caller gets the head, or nothing for an unknown event.
    // Sending just one of the two does not end here and is denied below.
    if (!screen_token && !access_code) return head;

    const screen = snapshots.screensOf(event_token).find((each) => each.screen_token === screen_token);
    // All reasons give the same error, so a caller cannot tell a wrong code from an unknown or
    // hidden screen. A screen whose record has no code cannot be opened, since an empty code is
    // refused as well.
    if (
      !screen ||
      !screen_token ||
      !access_code ||
      screen.access_code !== access_code ||
      !isShownInCloud(screen)
    ) {
      throw new GraphQLError('ScreenAccessDenied');
    }
    // Other screens get their payload exactly as it was stored, still compressed.
    if (screen.screen_type !== 'bib-check') {
      return { ...head, payload: snapshots.payloadOf(event_token, screen_token) };
    }
    // Without a bib, or before the first view is stored, the payload is null. The full list of
    // registrations is never sent to a kiosk.
    const registrations = bib && snapshots.payloadOf(event_token, screen_token);
    return { ...head, payload: registrations ? await withOneBib(registrations, screen_token, bib) : null };
  }

  return {
    resolvers: {
      Query: {
        getScreensSnapshot,
        getEventScreens(_root, { event_token }: OfEvent, context) {
          requireAccess(context, event_token);
          // The codes are blanked because this list is open to callers who have not entered one.
          return snapshots.screensOf(event_token).map((screen) => ({ ...screen, access_code: null }));
        },
      },
      Mutation: {
        async storeScreens(_root, { event_token, screens, is_live }: SentScreens, context) {
          const known = snapshots.headOf(event_token)?.company_api_token;
          const company = await backend.ownerOf(event_token, known, context);
          // One invalid screen refuses the whole set, before the stored screens or the deadline
          // change.
          if (!screens.every(isValid)) throw new GraphQLError('The screens cannot be read.');
          snapshots.store(company, event_token, screens);
          // Each live report moves the deadline. After a report at 12:00:00 the event is late from
          // just past 12:00:30, so two missing reports are tolerated. A report that is not live
          // removes the deadline, and the event is then never late.
          if (is_live) reportDeadlines.set(event_token, Date.now() + MAX_SILENCE_MS);
          else reportDeadlines.delete(event_token);
          return 'SUCCESS';
        },
        storeScreenView(_root, { event_token, screen_token, payload }: SentView, context) {
          ownerOf(context, event_token);
          // A missing payload counts as length 0 and is stored as null, which clears the view.
          if ((payload?.length ?? 0) > MAX_PAYLOAD_LENGTH) throw new GraphQLError('The view is too large.');
          if (!snapshots.storeView(event_token, screen_token, payload ?? null)) {
            throw new GraphQLError('The event has no such screen.');
          }
          // Read again after storing, so subscribers receive the raised version. The message holds
          // the head without the payload, which still requires the access code.
          updates.publish(event_token, snapshots.headOf(event_token));
          return 'SUCCESS';
        },
      },
      Subscription: {
        screensSnapshotUpdated(_root, { event_token }: OfEvent, context) {
          requireAccess(context, event_token);
          return updates.subscribe(event_token);
        },
      },
    },
  };
}

function isValid({ screen_token, record }: SentScreen): boolean {
  if (record.length > MAX_RECORD_LENGTH) return false;
  try {
    // Both tokens have to agree: getScreensSnapshot finds a screen by the token inside its record,
    // but reads the payload by the token column.
    return (JSON.parse(record) as EventScreen).screen_token === screen_token;
  } catch {
    // Reached for broken JSON and also for the text "null", whose property access throws.
    return false;
  }
}

/** Returns an uncompressed payload in which the kiosk's view contains only the requested bib. */
async function withOneBib(envelope: string, viewKey: string, bib: string): Promise<string> {
  const packed = Buffer.from((JSON.parse(envelope) as ScreensSnapshotEnvelope).data, 'base64');
  // The limit applies while unpacking, so a small payload that would expand beyond it fails
  // instead of filling memory.
  const text = await promisify(gunzip)(packed, { maxOutputLength: SCREENS_SNAPSHOT_MAX_BYTES });
  const payload = JSON.parse(String(text)) as ScreensSnapshotPayload<RegistrationsView>;
  // Separates the full participant list from the fields that may be passed on. A missing view
  // yields an empty object, and the result then has participant null and an empty "alike".
  const { participants, ...common } = payload.views?.[viewKey] ?? {};
  const alike = withKioskBib(participants ?? [], bib);
  const registration = { ...common, bib, participant: alike[0] ?? null, alike };
  // Replaces all views with this one, so the views of other screens in the payload are dropped as
  // well.
  return JSON.stringify({ ...payload, views: { [viewKey]: registration } });
}
