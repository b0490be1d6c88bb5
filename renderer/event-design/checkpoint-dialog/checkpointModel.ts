/*
 * Defines the values of the checkpoint form and the pure functions around them. A stored
 * checkpoint is turned into editable text, that text is checked field by field, and valid text is
 * turned into the input for the request. Numbers stay strings in between, so the form can hold
 * unfinished or wrong entries.
 */
import type { CheckpointFieldsFragment } from '../../data/generated/graphql';
import type { FormInput } from '../../domain/contracts/formInput';
import type { NewCheckpointInput } from '../../domain/generated/records';

export interface CheckpointDetails {
  checkpointName: string;
  /** In seconds, digits only. */
  bounce_time: string;
  show_notifications: boolean;
  /** In decimal degrees. Empty if the checkpoint has no location. */
  latitude: string;
  longitude: string;
}

/**
 * Holds one message per text field, empty when the field is valid. The switch is excluded because
 * both of its positions are valid.
 */
export type CheckpointProblems = Record<Exclude<keyof CheckpointDetails, 'show_notifications'>, string>;

export const newCheckpointDetails: Readonly<CheckpointDetails> = {
  checkpointName: '',
  bounce_time: '60',
  show_notifications: true,
  latitude: '',
  longitude: '',
};

export const noCheckpointProblems: Readonly<CheckpointProblems> = {
  checkpointName: '',
  bounce_time: '',
  latitude: '',
  longitude: '',
};

export function checkpointDetails(checkpoint: CheckpointFieldsFragment | null): CheckpointDetails {
  // Returns the shared default object itself, so callers must copy it before changing anything.
  if (!checkpoint) return newCheckpointDetails;
  return {
    checkpointName: checkpoint.name ?? '',
    bounce_time: String(checkpoint.bounce_time ?? newCheckpointDetails.bounce_time),
    show_notifications: checkpoint.show_notifications ?? true,
    latitude: String(checkpoint.latitude ?? ''),
    longitude: String(checkpoint.longitude ?? ''),
  };
}

export function checkpointProblems(details: CheckpointDetails): CheckpointProblems {
  return {
    checkpointName: nameProblem(details.checkpointName),
    bounce_time: bounceTimeProblem(details.bounce_time),
    latitude: isCoordinate(details.latitude) ? '' : 'Latitude must be a number',
    longitude: isCoordinate(details.longitude) ? '' : 'Longitude must be a number',
  };
}

/**
 * Only the check for a missing name ignores spaces. The limits of 3 and 15 count the text as
 * typed.
 */
function nameProblem(name: string): string {
  if (!name.trim()) return 'A name for the checkpoint is required';
  if (name.length < 3) return 'Checkpoint name must have at least 3 letters';
  return name.length > 15 ? 'Checkpoint name cannot exceed 15 letters' : '';
}

/**
 * Leading zeros do no harm, as '007' is read as 7. Both limits, 1 and 3600, are allowed.
 */
function bounceTimeProblem(digits: string): string {
  if (!digits) return 'Bounce time is required';
  const seconds = Number.parseInt(digits, 10);
  if (Number.isNaN(seconds)) return 'Bounce time must be a positive whole number (seconds)';
  return seconds < 1 || seconds > 3600 ? 'Bounce time must be between 1 and 3600 seconds' : '';
}

/**
 * The outer group is optional, so empty text passes as no location. '40.', '.5' and '+3' pass too,
 * while a decimal comma or an exponent such as '1e3' does not.
 */
function isCoordinate(text: string): boolean {
  return /^([+-]?(\d+(\.\d*)?|\.\d+))?$/.test(text.trim());
}

/**
 * Expects details for which checkpointProblems found nothing. An empty bounce time or a coordinate
 * like '40,4' would turn into NaN here.
 */
export function toCheckpointInput(
  details: CheckpointDetails,
): FormInput<NewCheckpointInput, 'process_passings' | 'time_correction_seconds'> {
  return {
    name: details.checkpointName,
    bounce_time: Number.parseInt(details.bounce_time, 10),
    show_notifications: details.show_notifications,
    latitude: coordinate(details.latitude),
    longitude: coordinate(details.longitude),
  };
}

/**
 * Tests for empty text first, because Number('') is 0 and would give a checkpoint without a
 * location a real coordinate.
 */
function coordinate(text: string): number | null {
  return text.trim() ? Number(text) : null;
}
