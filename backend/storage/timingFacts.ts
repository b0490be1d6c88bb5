/**
 * What timing stores with a passing in addition to the fields of the schema. Everything else about a passing is
 * recomputed from these facts: see `classifyParticipant`.
 */
export interface PassingFacts {
  /** The checkpoints where the reading may count if its checkpoint is unknown. Empty means any checkpoint. */
  checkpoint_choice?: readonly string[];
  /** Tokens of the device, checkpoints and race that were closed to readings when this reading was stored. */
  closed_gates?: readonly string[];
  /**
   * Whether the reading was accepted by a race that the participant has since left. If so, it counts even if their new
   * race was closed to readings.
   */
  was_let_in?: boolean;
  /**
   * The lap that the operator gave to a passing added by hand. Ignored in a laps race, where the time of the passing
   * determines the lap.
   */
  lap_by_hand?: LapByHand;
  /** Whether the chip has stayed on the mat since its previous reading. */
  is_staying?: boolean;
  /**
   * Set when the operator invalidated the passing. Contains the token of the newest passing at that time. Other
   * readings of the same crossing do not count either, except for passings that the operator adds by hand.
   */
  crossing_refused_at?: string;
  /**
   * Set when the operator validated the passing. Each validation for a participant gets a higher number, so the highest
   * number is the latest validation.
   */
  validation?: number;
  /** When the operator last validated the passing, by the local wall clock. */
  validated_at?: string;
  /**
   * If a reading was processed again: the token of its first record. When passings are sorted by time, the reading
   * keeps the position of that first record.
   */
  copy_of?: string;
  /**
   * If a reading was processed again: the token of its first record that was not refused by a closed race, checkpoint
   * or device. Missing if all its records were refused.
   */
  counted_as?: string;
  /**
   * Whether the operator validated this reading instead of another reading of the same crossing. If the operator undoes
   * this, the other reading counts again.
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
   * The token of the newest passing when the operator set the status to NOT_STARTED. A later passing that counts ends
   * this status.
   */
  not_started_since?: string | null;
  /**
   * When the operator last set or cleared the status, by the local wall clock. Judges' reports from before this time
   * are ignored.
   */
  status_decided_at?: string;
  /**
   * Penalties that the operator entered, oldest first. They are kept because a judge may have announced a penalty by
   * radio, and the judge's own report of it may still arrive.
   */
  typed_penalties?: readonly TypedPenalty[];
  /**
   * Set if the operator has replaced the participant's chip from the chip-to-bib table. Contains the `chipKey` of the
   * replaced chip.
   */
  given_up_chip?: string;
  /**
   * Set when the operator enters a chip for this participant. Contains the bib that had the chip in the chip-to-bib
   * table at that time, or null if there was none. The participant keeps the chip until the table assigns it to a
   * different bib. Undefined if the chip came from an imported list.
   */
  chip_taken_from?: string | null;
}

export interface TypedPenalty {
  /** The seconds that were added to the total penalty. */
  seconds: number;
  /** Local wall clock. */
  at: string;
}

/** The former wearers of a chip. Exists only for a chip that has changed hands. */
export interface ChipHistory {
  /** The chip's `chipKey`. */
  chip: string;
  /** The wearers before the current one, oldest first. */
  wearers: readonly FormerWearer[];
}

/**
 * A participant who used to wear a chip. All times are by the local wall clock. The optional fields show why the
 * participant no longer wears the chip: see the table in `readingOwner.ts`.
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
   * Set if an uploaded table gave the chip to a participant in another race. Readings that already counted at this time
   * stay with the participant until the readings are processed again.
   */
  counted_until?: string;
  /**
   * The chip that replaced this one. From then on, readings of the old chip no longer belong to the participant, even
   * while the participant is still on the course.
   */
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
  /** Where the device's reader was before, oldest first. */
  stood?: readonly ReaderPlace[];
}

export interface ReaderPlace {
  /** When the reader left this place, by the local wall clock. */
  until: string;
  /**
   * The checkpoints at this place. If there are several, the participant's other passings determine where a reading
   * counts.
   */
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
  /** When the operator decided, by the clocks of the readers. */
  at: string;
  /** The winners before this decision. The finish flag may already have been shown to one of them. */
  former_tokens?: readonly string[];
}

/**
 * What timing stores with a race. The finish flag itself is in fields of the schema. It is always recomputed from the
 * laps and these facts.
 */
export interface RaceFacts extends SwitchFacts {
  /** When the operator ended the laps race. Later readings do not count. */
  finished_at?: string | null;
  /** If this is missing, the flag is set automatically. */
  winner_word?: WinnerWord | null;
  /**
   * Only for a flag that was set automatically: the participants who were already out of the race at that time. If
   * other participants leave the race later, their laps still count when the flag is recomputed.
   */
  flag_found_without?: readonly string[] | null;
  /**
   * The first position of the flag, before a correction or a reading from another reader moved it. Participants who
   * stopped at this first position count as finishers.
   */
  flag_moved_from?: string | null;
}
