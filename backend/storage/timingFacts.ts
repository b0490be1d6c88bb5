/**
 * What timing stores with a record in addition to the fields of the schema. Everything else about a reading is
 * recomputed from these facts: see `classifyParticipant`.
 */
export interface PassingFacts {
  /** The checkpoints where the reading may count if its checkpoint is unknown. Empty means any checkpoint. */
  checkpoint_choice?: readonly string[];
  /** Tokens of the device, checkpoints and race that were closed to this reading when it was stored. */
  closed_gates?: readonly string[];
  /**
   * The reading was accepted by a race that the participant has since left. The closed gate of their new race does not
   * refuse it.
   */
  was_let_in?: boolean;
  /**
   * The lap that the operator gave to a passing added by hand. In a laps race, the time of the passing decides instead.
   */
  lap_by_hand?: LapByHand;
  /** The chip has not left the mat since the previous reading. */
  is_staying?: boolean;
  /**
   * Set when the operator invalidated the passing. Contains the token of the newest passing at that time. Other
   * readings of the same crossing do not count either, except passings that the operator adds by hand.
   */
  crossing_refused_at?: string;
  /**
   * Set when the operator validated the passing. The numbers rise for each participant, so the greatest one is the
   * latest.
   */
  validation?: number;
  /** When the operator last validated it, by the local wall clock. */
  validated_at?: string;
  /**
   * For a reading that was processed again: its first record. The reading keeps the position of that record in the
   * order of time.
   */
  copy_of?: string;
  /** For a reading that was processed again: its first record that no gate refused, if there is one. */
  counted_as?: string;
  /**
   * The operator validated this reading instead of another one of the same crossing. If they undo this, the other one
   * counts again.
   */
  stands_for_other?: boolean;
  /** The token of the passing in the service that sent it. */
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
  /**
   * When the operator last set or cleared the status, by the local wall clock. Earlier reports of judges are ignored.
   */
  status_decided_at?: string;
  /**
   * Penalties that the operator entered, oldest first. A judge may have announced them by radio, and their report may
   * still arrive.
   */
  typed_penalties?: readonly TypedPenalty[];
  /**
   * The `chipKey` of the participant's chip in the chip-to-bib table, if the operator has entered another chip for
   * them.
   */
  given_up_chip?: string;
  /**
   * The bib that had the chip in the chip-to-bib table when the operator entered it for this participant, or null. The
   * chip is theirs until the table names another bib. Undefined if the chip came from a list.
   */
  chip_taken_from?: string | null;
}

export interface TypedPenalty {
  /** The change of the total. */
  seconds: number;
  /** Local wall clock. */
  at: string;
}

/** Only exists for a chip that has changed hands. Any other chip has always had the same wearer. */
export interface ChipHistory {
  /** The chip's `chipKey`. */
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
  /** When the chip was given to another participant or taken away. */
  until: string;
  /**
   * The participant got another chip or swapped times. Readings until then stay theirs, no matter when the next wearers
   * started.
   */
  kept_until?: string;
  /**
   * A table gave the chip to another race. Readings that counted by then stay with the participant until they are
   * processed again.
   */
  counted_until?: string;
  /**
   * The chip that the participant got instead. From then on, the old chip is no longer theirs, even while they are on
   * the course.
   */
  replaced_by?: string;
  /** When the participant got the old chip back after using the other one. In between, nobody wore it. */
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
  /** The former places of its reader, oldest first. */
  stood?: readonly ReaderPlace[];
}

export interface ReaderPlace {
  /** Local wall clock. */
  until: string;
  /** If there are several, the participant's other passings decide. */
  checkpoints: readonly string[];
}

/** The operator's last decision about the winner of a laps race. */
export interface WinnerWord {
  /** IS_OVER ends the race before the winner has completed all laps. The others say whether the participant has won. */
  says: 'IS_OVER' | 'HAS_WON' | 'HAS_NOT_WON';
  participant_token: string;
  /** When the operator decided, by the clocks of the readers. */
  at: string;
  /** The winners before this decision. The flag may have been shown to one of them. */
  former_tokens?: readonly string[];
}

/** The flag itself is in fields of the schema. It is computed again each time, from the laps and these facts. */
export interface RaceFacts extends SwitchFacts {
  /** When the operator ended the laps race: readings after it no longer count. */
  finished_at?: string | null;
  /** If missing, the flag is set automatically. */
  winner_word?: WinnerWord | null;
  /**
   * Only for a flag that was set automatically: the participants who were out of the race by then. The laps of
   * participants who leave the race later still count when the flag is computed again.
   */
  flag_found_without?: readonly string[] | null;
  /**
   * The first position of the flag, before a correction or another reader moved it. Participants who stopped at this
   * position have finished.
   */
  flag_moved_from?: string | null;
}
