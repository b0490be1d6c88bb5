/*
 * Works out what sharing an event would do, without reading or changing any data itself. Problems
 * that forbid the copy become warnings and make it invalid, while reductions of the requested
 * options become exclusions and leave it valid.
 */
import type {
  ShareEventCounts,
  ShareEventPreview,
  QueryPreviewShareEventAsAdminArgs as ShareRequest,
} from '../../renderer/domain/generated/records';
import { EVENT_STATUS } from '../../renderer/domain/rules/domainConstants';
import type { Account } from '../accounts/accounts';

/**
 * Both limits are allowed lengths, measured after trimming. The message below repeats the numbers,
 * so change them together.
 */
const NAME_LENGTH = { min: 3, max: 80 };

export function previewShare(
  { event_token, event_name, options: wanted }: ShareRequest,
  destination: Account | undefined,
  counts: ShareEventCounts,
) {
  const name = event_name.trim();
  const include_participants = wanted?.include_participants ?? true;
  const wantsPassings = wanted?.include_passings ?? true;
  const wantsActions = wanted?.include_pexla_actions ?? true;

  // Each check yields either its text or false, and the filter keeps the texts. A name of " ab "
  // trims to 2 characters and is therefore refused.
  const obstacles = [
    !destination && 'No account has this email address.',
    (name.length < NAME_LENGTH.min || name.length > NAME_LENGTH.max) &&
      'The name must have between 3 and 80 characters.',
  ].filter((text) => text !== false);
  // Options left out count as true, so a request that only switches participants off is cut down:
  // passings and actions become false too.
  const isCutDown = !include_participants && (wantsPassings || wantsActions);

  return {
    is_valid: obstacles.length === 0,
    source_event_token: event_token,
    copied_event_name: name,
    copied_event_status: EVENT_STATUS.DRAFT,
    destination_user: destination && {
      email: destination.email,
      name: destination.name,
      lastname: destination.lastname,
      company_api_token: destination.company_api_token,
    },
    destination_organization: destination && { company_api_token: destination.company_api_token },
    options: {
      include_participants,
      include_passings: include_participants && wantsPassings,
      include_chip_bib_references: wanted?.include_chip_bib_references ?? true,
      include_pexla_actions: include_participants && wantsActions,
    },
    available_counts: counts,
    warnings: obstacles,
    exclusions: isCutDown ? ['Passings and Pexla actions are copied only with their participants.'] : [],
  } satisfies ShareEventPreview;
}
