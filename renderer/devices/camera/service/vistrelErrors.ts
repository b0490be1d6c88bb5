/** The first entry whose code is in the error message is used. */
type ErrorTexts = [code: RegExp, text: string][];

export const RETENTION_ENDED = 'This recording has reached the end of its archive retention period.';
export const NOT_ASSIGNED = 'This camera is no longer assigned to this event.';

/**
 * The texts are translation keys, so a new wording also needs new translations. The patterns have
 * no prefix and match anywhere in the message, so a new entry must not be contained in the code of
 * a later one, or it would hide that entry.
 */
const SERVICE_TEXTS: ErrorTexts = [
  [/ACCESS_REQUIRED/, 'Vistrel access needs approval. Request access in Cloud Devices.'],
  [/CAPACITY_BUSY/, 'All recording slots are busy. Try again shortly.'],
  [/PLAYBACK_EXPIRED/, 'This footage has expired after its seven-day retention period.'],
  [/EVENT_NOT_FOUND/, 'Sync this event to Cloud before adding or viewing a Vistrel.'],
  [/CHECKPOINT_NOT_FOUND/, 'This checkpoint is not available in Cloud yet. Sync the event and retry.'],
  [/RECORDING_BUSY/, 'Finish the current recording before changing its assignment.'],
  [/ASSIGNED_ELSEWHERE/, 'This camera is assigned to another event. Remove that assignment first.'],
  [/NOT_ASSIGNED/, NOT_ASSIGNED],
  [/REVISION_CONFLICT/, 'The camera changed. Refresh the list and try again.'],
  [/SIGN_IN_REQUIRED/, 'Sign in again to access Vistrel.'],
  [/ACCESS_DENIED/, 'An organization owner or administrator must manage camera assignments and recordings.'],
  [/EVENT_INTEGRATION_UNAVAILABLE/, 'Vistrel event integration is not enabled in Cloud yet.'],
];

/**
 * Here the patterns include the prefix, which keeps general codes apart from specific ones:
 * /VISTREL_NOT_FOUND/ does not match VISTREL_RECORDING_NOT_FOUND, and /VISTREL_UNAVAILABLE/ does
 * not match VISTREL_PLAYBACK_UNAVAILABLE. Some codes also occur in the table above with another
 * text, so a change to one table does not carry over to the other.
 */
const PLAYBACK_TEXTS: ErrorTexts = [
  [
    /ACCESS_DENIED|SIGN_IN_REQUIRED|PLAYBACK_DENIED/,
    'Playback access expired or was denied. Refresh access to continue.',
  ],
  [
    /VISTREL_(EVENT|CHECKPOINT)_NOT_FOUND/,
    'The assigned event or checkpoint is no longer available. Update the camera assignment in TVK before recording.',
  ],
  [
    /VISTREL_EVENT_INTEGRATION_UNAVAILABLE/,
    'Event-linked recording is not enabled yet. Ask your administrator to check the Vistrel configuration.',
  ],
  [/VISTREL_ACCESS_REQUIRED/, 'Vistrel access needs approval. Request access from the Devices page.'],
  [
    /VISTREL_ALPHA_BACKEND_REQUIRED/,
    'Vistrel access is approved. Camera creation will be available after the service update.',
  ],
  [/VISTREL_PLAYBACK_EXPIRED/, RETENTION_ENDED],
  [/VISTREL_PLAYBACK_NOT_READY/, 'No completed footage is available yet.'],
  [/VISTREL_PLAYBACK_UNAVAILABLE/, 'Could not load this recording. Check your connection and retry.'],
  [/VISTREL_PLAYBACK_UNSUPPORTED/, 'This browser cannot play this recording. Use a supported browser.'],
  [/VISTREL_CAPTURE_UNAVAILABLE/, 'Recording is not available for this workspace yet.'],
  [
    /VISTREL_CAPTURE_RETRY/,
    'Could not reach the recorder. Your request is saved. Check its status before retrying.',
  ],
  [
    /VISTREL_CAPACITY_BUSY/,
    'All recording slots are busy. Try again shortly. Your saved footage is still available.',
  ],
  [
    /VISTREL_RECORDING_(BUSY|CONFLICT)/,
    'A recording is already active. Refresh this phone before starting again.',
  ],
  [/VISTREL_RECORDING_NOT_FOUND/, 'This recording is unavailable or belongs to another phone.'],
  [
    /VISTREL_PAIRING_BUSY/,
    'A phone or recording is already active. Revoke phone access before pairing another phone.',
  ],
  [
    /VISTREL_PAIRING_INVALID/,
    'This pairing link has expired or has already been used. Ask the operator for a new link.',
  ],
  [
    /VISTREL_PHONE_EXPIRED/,
    'Phone access has expired or was revoked. Ask the operator to pair this phone again.',
  ],
  [/VISTREL_PAIRING_UNAVAILABLE/, 'Phone pairing is not available for this workspace yet.'],
  [/VISTREL_REVISION_CONFLICT/, 'This camera changed. Close this dialog and refresh before editing again.'],
  [/VISTREL_NOT_FOUND/, 'This camera is unavailable or you no longer have access.'],
  [/VISTREL_REQUEST_CONFLICT/, 'This creation request was already used. Refresh the camera list.'],
  [/VISTREL_UNAVAILABLE/, 'Vistrel is not available for this workspace yet.'],
];

/**
 * A thrown value that is not an `Error` matches no code. The patterns must not have the `g` flag,
 * because `test` would then remember its position and could miss the code on the next call.
 */
export const hasCode = (error: unknown, code: RegExp) => error instanceof Error && code.test(error.message);

/**
 * Returns undefined if no entry matches, which lets each caller supply its own general text.
 */
const textOf = (error: unknown, texts: ErrorTexts) => texts.find(([code]) => hasCode(error, code))?.[1];

/** Returns a translation key. The error message itself must not be shown, because it may contain a token. */
export function describeVistrelError(error: unknown): string {
  // VISTREL_UNAVAILABLE and VISTREL_NOT_FOUND have no entry in this table, so they lead to this
  // general text too.
  return textOf(error, SERVICE_TEXTS) ?? 'Could not reach Vistrel. Check your connection and retry.';
}

/**
 * The same error can read differently here: VISTREL_UNAVAILABLE has its own entry in the playback
 * table, while VISTREL_NOT_ASSIGNED has none and gets the general text.
 */
export function describeVistrelPlaybackError(error: unknown): string {
  return textOf(error, PLAYBACK_TEXTS) ?? 'Could not reach Vistrel. Please try again.';
}
