/**
 * What timing has to remember with a record beside the fields that the page sees.
 * Everything else about a reading is decided anew from these facts: see `classifyParticipant`.
 */
export interface PassingFacts {
  /** Where the reading may count when its checkpoint is not given: the reader's checkpoints, or any when empty. */
  checkpoint_choice?: readonly string[];
  /** Tokens of the device, checkpoints and race that were closed to this reading when it was stored. */
  closed_gates?: readonly string[];
  /** A race let this reading in that it has left since: it is not tested against the gate of another one. */
  was_let_in?: boolean;
  /** The lap that the operator gave a passing added by hand. In a laps race its time decides instead. */
  lap_by_hand?: LapByHand;
  /** The reader has seen the chip without a break since a reading before this one. */
  is_staying?: boolean;
  /**
   * The operator invalidated the passing, and with it its whole crossing, when this was the newest one: what other readers
   * have of it does not count either, but what he types does.
   */
  crossing_refused_at?: string;
  /** The operator's word that the passing counts, numbered for his participant: the greatest is the latest. */
  validation?: number;
  /** When he last said so, by the local wall clock. */
  validated_at?: string;
  /** Of a reading that was processed again: its first record, whose place among the others of that time it takes. */
  copy_of?: string;
  /** Of a reading that was processed again: its first record that no gate refused, if one was. */
  counted_as?: string;
  /** The operator validated it where another reading of its crossing counted: that one returns when this is taken back. */
  stands_for_other?: boolean;
  /** Token of a passing in the service that sent it. */
  source_token?: string;
}

export interface LapByHand {
  lap_id?: number | null;
  lap_no?: number | null;
  virtual_lap?: number | null;
  closes_lap?: boolean | null;
}

export interface ParticipantFacts {
  /** Set to NOT_STARTED by hand when this was the newest passing; a later one that counts ends it. */
  not_started_since?: string | null;
  /** When the operator last set or lifted the status, by the local wall clock: what a judge wrote before comes too late. */
  status_decided_at?: string;
  /** What the operator gave himself, the oldest first. The report of a judge who told him by radio may still come. */
  typed_penalties?: readonly TypedPenalty[];
  /** `chipKey` of the one that the chip-to-bib table had for him when the operator wrote another beside him. */
  given_up_chip?: string;
  /**
   * The bib that the table had for his chip when the operator wrote it beside him, or null: until it names another, the chip
   * is his. Without it, a list said so.
   */
  chip_taken_from?: string | null;
}

export interface TypedPenalty {
  /** By which he changed the sum. */
  seconds: number;
  /** Local wall clock. */
  at: string;
}

/** Only a chip that has changed hands has one: whoever else wears a chip has always worn it. */
export interface ChipHistory {
  /** Its `chipKey`. */
  chip: string;
  /** Those before the present one, the first one first. */
  wearers: readonly FormerWearer[];
}

/**
 * All times are of the local wall clock. The optional fields tell why the participant no longer wears the chip: see the table
 * in `readingOwner.ts`.
 */
export interface FormerWearer {
  participant_token: string;
  /** When the chip was given to another, or taken from him. */
  until: string;
  /**
   * What it read until then is his, whenever others of his race have started: he went on with another, or has swapped times.
   */
  kept_until?: string;
  /** A table has given the chip to another race. What had counted by then stays his, until it is processed again. */
  counted_until?: string;
  /** The chip with which he went on: from then on this one is his no more, though he is on his way. */
  replaced_by?: string;
  /** When he got this one back after he had run with the other: in between it lay somewhere. */
  back_at?: string;
}

/** When a race, checkpoint or device was opened or closed to readings. */
export interface SwitchFacts {
  switches?: readonly Switch[];
}

export interface Switch {
  /** Local wall clock. */
  at: string;
  is_open: boolean;
}

export interface DeviceFacts extends SwitchFacts {
  /** Where its reader stood before, the oldest stay first. */
  stood?: readonly Stay[];
}

export interface Stay {
  /** Local wall clock. */
  until: string;
  /** Of several the participant's way decides. */
  checkpoints: readonly string[];
}

/** What the operator has last said about the winner of a laps race. */
export interface WinnerWord {
  /** That the race is over, though the winner had not ended it; or that he has won, or has not. */
  says: 'IS_OVER' | 'HAS_WON' | 'HAS_NOT_WON';
  participant_token: string;
  /** When he said so, by the clocks of the readers. */
  at: string;
  /** Who was the winner until then: the flag may have been shown to one of them. */
  former_tokens?: readonly string[];
}

/** The flag itself stands in fields that the page sees. It follows from the laps and from these, each time anew. */
export interface RaceFacts extends SwitchFacts {
  /** When the operator ended the laps race: readings after it no longer count. */
  finished_at?: string | null;
  /** Without it the flag goes up by itself. */
  winner_word?: WinnerWord | null;
  /**
   * Only with a flag that went up by itself: who was out of the race by then. Whoever is taken out later has been in
   * the race that the others rode, so his laps still count when the flag is looked for again.
   */
  flag_found_without?: readonly string[] | null;
  /** The flag first stood here, before a correction or another reader moved it: who stopped under it has finished. */
  flag_moved_from?: string | null;
}
