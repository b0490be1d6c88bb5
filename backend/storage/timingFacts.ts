/**
 * What timing stores with a passing. Everything else about a passing is recomputed from these facts: see
 * `classifyParticipant`.
 */
export interface PassingFacts {
  /** Where the reading may count if its checkpoint is unknown. Empty means any checkpoint. */
  checkpoint_choice?: readonly string[];
  /** Tokens of the device, checkpoints and race that were closed to readings when this reading was stored. */
  closed_gates?: readonly string[];
  /**
   * Whether the reading was accepted by a race that the participant has since left. The reading then counts even if
   * their new race was closed to readings.
   */
  was_let_in?: boolean;
  /**
   * Set by the operator for a passing added by hand. Ignored in a laps race, where the time of the passing determines
   * the lap.
   */
  lap_by_hand?: LapByHand;
  /** Whether the chip has stayed on the mat since its previous reading. */
  is_staying?: boolean;
  /**
   * Set if the operator invalidated the whole crossing, not only this passing. Other readings of the same crossing do not
   * count either, except for passings that the operator added or validated. The value itself has no meaning.
   */
  crossing_refused_at?: string;
  /** Set when the operator validated the passing. The highest number of a participant is the latest validation. */
  validation?: number;
  /** By the local wall clock. */
  validated_at?: string;
  /**
   * If a reading was processed again: the token of its first record, whose position it keeps when passings are sorted
   * by time.
   */
  copy_of?: string;
  /**
   * If a reading was processed again: the token of its first record that no closed race, checkpoint or device refused.
   * Missing if all its records were refused.
   */
  counted_as?: string;
  /**
   * Whether the operator validated this reading instead of another reading of the same crossing. If they undo this, the
   * other reading counts again.
   */
  stands_for_other?: boolean;
  /** The passing's token in the service that sent it. */
  source_token?: string;
}

export interface LapByHand {
  lap_id?: number | null;
  lap_no?: number | null;
  virtual_lap?: number | null;
  closes_lap?: boolean | null;
}

export interface ParticipantFacts {
  /**
   * The newest passing when the operator set the status to NOT_STARTED. A later passing that counts ends this status.
   */
  not_started_since?: string | null;
  /** When the operator last set or cleared the status, by the local wall clock. Earlier judges' reports are ignored. */
  status_decided_at?: string;
  /**
   * Penalties that the operator entered, oldest first. A judge may have announced a penalty by radio, and their own
   * report of it may still arrive.
   */
  typed_penalties?: readonly TypedPenalty[];
  /** The `chipKey` of the chip from the chip-to-bib table that the operator has replaced. */
  given_up_chip?: string;
  /**
   * Set when the operator enters a chip for this participant: the bib that had the chip in the chip-to-bib table, or
   * null. The participant keeps the chip until the table assigns it to a different bib. Undefined if the chip came from
   * an imported list.
   */
  chip_taken_from?: string | null;
}

export interface TypedPenalty {
  seconds: number;
  /** Local wall clock. */
  at: string;
}

/** Exists only for a chip that has changed hands. */
export interface ChipHistory {
  chip: string;
  /** The wearers before the current one, oldest first. */
  wearers: readonly FormerWearer[];
}

/**
 * All times are by the local wall clock. The optional fields show why the participant no longer wears the chip: see the
 * table in `readingOwner.ts`.
 */
export interface FormerWearer {
  participant_token: string;
  /** When the chip was given to another participant or taken away from this one. */
  until: string;
  /**
   * Set if the participant got another chip or swapped times. Readings until this time stay with the participant, no
   * matter when the next wearers started.
   */
  kept_until?: string;
  /**
   * Set if an uploaded table gave the chip to a participant in another race. Readings that already counted stay with
   * the participant until they are processed again.
   */
  counted_until?: string;
  /**
   * Set if a new table assigned the chip to nobody, so that it went to the participant who has it in an imported list.
   * The list may contain last year's chips. Removed once the table assigns the chip to this participant.
   */
  left_to_list?: boolean;
  /** The chip that replaced this one. From then on, readings of the old chip no longer belong to the participant. */
  replaced_by?: string;
  /**
   * When the participant went back from the replacement chip to this one. Between the two changes, nobody wore this
   * chip.
   */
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
  /** Oldest first. */
  stood?: readonly ReaderPlace[];
}

export interface ReaderPlace {
  /** By the local wall clock. */
  until: string;
  /** If there are several, the participant's other passings determine where a reading counts. */
  checkpoints: readonly string[];
}

/** The operator's last decision about the winner of a laps race. */
export interface WinnerWord {
  /**
   * IS_OVER ends the race before the winner has completed all laps. HAS_WON and HAS_NOT_WON say whether the participant
   * has won.
   */
  says: 'IS_OVER' | 'HAS_WON' | 'HAS_NOT_WON';
  participant_token: string;
  /** By the clocks of the readers. */
  at: string;
  /** The winners before this decision. The finish flag may already have been shown to one of them. */
  former_tokens?: readonly string[];
}

/** What timing stores with a race. The finish flag itself is always recomputed from the laps and these facts. */
export interface RaceFacts extends SwitchFacts {
  /** When the operator ended the laps race. Later readings do not count. */
  finished_at?: string | null;
  /** If this is missing, the flag is set automatically. */
  winner_word?: WinnerWord | null;
  /**
   * Only for a flag that was set automatically: the participants who were already out of the race. If others leave the
   * race later, their laps still count when the flag is recomputed.
   */
  flag_found_without?: readonly string[] | null;
  /**
   * The first position of the flag, before a correction or another reader moved it. Participants who stopped there
   * count as finishers.
   */
  flag_moved_from?: string | null;
}
