import { GraphQLError } from 'graphql';

/**
 * Why the backend refuses, as the operator is told. A new reason takes its line here, in alphabetical order; the
 * compiler then asks for its texts in `renderer/shell/i18n/texts/answers.ts`.
 */
export type WordedRefusal =
  | '"{{name}}" is no status of a participant.'
  | '"{{name}}" is no way to swap participants.'
  | 'A bib number for the participant is required'
  | 'A custom field needs a label.'
  | 'A group needs a label.'
  | 'A name for the age group list is required'
  | 'A name for the checkpoint is required'
  | 'A name for the race is required'
  | 'A name for the segment is required'
  | 'A passing added by hand is always validated by the user.'
  | 'A published event cannot be reset.'
  | 'A race that processes passings cannot be deleted. Close it first.'
  | 'A simulation is already running.'
  | 'A simulation of so many readings is not possible.'
  | 'A start that was read counts in place of this one. Invalidate that one first.'
  | 'A value of the type "{{name}}" is missing.'
  | 'An action needs its identifier.'
  | 'An age group needs a code.'
  | 'An exported event is a file whose name ends in ".tar.gz".'
  | 'An import never deletes participants.'
  | 'CheckpointIsProcessingPassings'
  | 'CheckpointNotFound'
  | 'CloudEventNotReadyForDeviceBinding'
  | 'CloudOnly'
  | 'CloudUnavailable'
  | 'DeviceInUseInAnotherEvent'
  | 'DeviceInUseInCurrentEvent'
  | 'DeviceNotFound'
  | 'DeviceReservedForShare'
  | 'DeviceSharedWithAnotherAccount'
  | 'Event name is required'
  | 'EventNotFound'
  | 'EventNotPublished'
  | 'Every age group needs a code.'
  | 'ExistingCheckeredReviewRequired'
  | 'FailedToAddDevice'
  | 'FailedToBindDevice'
  | 'GroupMembershipsMustBeRemovedBeforeDeletion'
  | 'No participant has this bib.'
  | 'NoParticipantsToPublish'
  | 'NoProgressToPublish'
  | 'NoResultsToPublish'
  | 'NotAuthorized'
  | 'Only a laps race has a checkered flag.'
  | 'Only VALIDATED_BY_USER and INVALIDATED_BY_USER can be set by hand.'
  | 'ParticipantNotFound'
  | 'ParticipantsNotFound'
  | 'PrimaryGroupMustBeMember'
  | 'PrimaryGroupRequired'
  | 'Race cannot be deleted. A published event needs at least one race'
  | 'RaceNotFound'
  | 'SegmentNotFound'
  | 'Select at least one race for this cup'
  | 'Team cup name is required'
  | 'The age group "{{name}}" already exists.'
  | 'The age group "{{name}}" stands in the list twice.'
  | 'The age group list "{{name}}" already exists.'
  | 'The checkpoint was not found.'
  | 'The custom field "{{name}}" already exists.'
  | 'The device does not know this command.'
  | 'The device is already in the event.'
  | 'The disk is full.'
  | 'The event cannot be published: this computer is not connected to the cloud service.'
  | 'The file could not be used ("{{name}}").'
  | 'The file may not be opened.'
  | 'The file or folder was not found.'
  | 'The group "{{name}}" already exists.'
  | 'The group "{{name}}" already has its own race order segment.'
  | 'The notice cannot be read.'
  | 'The participant is not in this race.'
  | 'The passing belongs to another participant.'
  | 'The passing was not found.'
  | 'The passings of the participant give another status.'
  | 'The pause was not found.'
  | 'The race "{{name}}" uses this checkpoint.'
  | 'The race has a checkpoint that the event no longer has.'
  | 'The race has no checkered flag yet.'
  | 'The race is not paused.'
  | 'The race is paused already.'
  | 'The race was not found.'
  | 'The reader is not connected.'
  | 'The start time cannot be read.'
  | 'The team cup was not found.'
  | 'The time "{{name}}" cannot be read.'
  | 'The timing backend could not do this.'
  | 'The value of "{{name}}" is out of range.'
  | 'There is no age group "{{name}}".'
  | 'There is no group "{{name}}".'
  | 'There is no passing.'
  | 'There is no such status.'
  | 'There is no upload mode "{{name}}".'
  | 'This file is not an exported event.'
  | 'This race already has a race order segment.';

/** Codes that the screen which asked puts into words of its own. */
type RefusalCode =
  | 'ACCOUNT_PROFILE_UNAVAILABLE'
  | 'DuplicateBib'
  | 'DuplicateChip'
  | 'NO_ELIGIBLE_RACES'
  | 'Participant1NotFound'
  | 'Participant2NotFound'
  | 'ParticipantsNotSameRace'
  | 'SameParticipant'
  | 'UserNotFound';

/** An operation that answers its refusal in place of throwing it checks the text with `satisfies RefusalReason`. */
export type RefusalReason = WordedRefusal | RefusalCode;

type NameIn<Reason> = Reason extends `${string}{{name}}${string}` ? [name: unknown] : [];

/** Thrown in a resolver, it is the operation's answer. A reason with "{{name}}" takes what it speaks of. */
export class Refusal<Reason extends RefusalReason = RefusalReason> extends GraphQLError {
  constructor(reason: Reason, ...[name]: NameIn<Reason>) {
    super(reason.replace('{{name}}', () => String(name)));
  }
}
