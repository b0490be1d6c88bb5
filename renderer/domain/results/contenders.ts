import type { ResultParticipant } from './builderPrimitives';

type ListedParticipant = ResultParticipant | null | undefined;

/** Gives each participant a number that never changes. Builders use it as an index into arrays. */
export class Contenders {
  /** By contender number. Undefined for participants who are not in the current list. */
  readonly records: (ResultParticipant | undefined)[] = [];
  /** By contender number: the participant's index in the current list. */
  readonly places: number[] = [];
  listed: readonly number[] = [];
  private readonly numbers = new Map<unknown, number>();
  private known: readonly ListedParticipant[] = [];

  get count(): number {
    return this.numbers.size;
  }

  /** A new token gets a number even if it is not in the list. */
  numberOf(token: unknown): number {
    let number = this.numbers.get(token);
    if (number === undefined) {
      number = this.numbers.size;
      this.numbers.set(token, number);
    }
    return number;
  }

  /** Returns the contenders who were added, removed or replaced. */
  update(participants: readonly ListedParticipant[]): number[] {
    const replaced = this.findReplaced(participants);
    if (replaced?.length === 0) return replaced;
    // A copy, because the caller may change its list later.
    this.known = [...participants];
    return replaced ?? this.findChanged(participants);
  }

  /** Handles the usual case: the list has the same participants in the same order. Returns null in all other cases. */
  private findReplaced(participants: readonly ListedParticipant[]): number[] | null {
    if (participants.length !== this.listed.length || participants.length !== this.known.length) return null;
    const replaced: number[] = [];
    for (let place = 0; place < participants.length; place += 1) {
      const participant = participants[place];
      const known = this.known[place];
      if (participant === known) continue;
      if (!participant?.participant_token || participant.participant_token !== known?.participant_token)
        return null;
      replaced.push(this.listed[place]!);
    }
    for (const number of replaced) this.records[number] = participants[this.places[number]!]!;
    return replaced;
  }

  private findChanged(participants: readonly ListedParticipant[]): number[] {
    const { records, places } = this;
    const before = [...records];
    records.fill(undefined);
    const listed: number[] = [];
    for (const participant of participants) {
      if (!participant) continue;
      const number = this.numberOf(participant.participant_token ?? participant);
      if (!records[number]) {
        places[number] = listed.length;
        listed.push(number);
      }
      // If a participant has two records, the last one is used.
      records[number] = participant;
    }
    this.listed = listed;
    return [...records.keys()].filter((number) => records[number] !== before[number]);
  }
}

export function isSameList(a: readonly unknown[], b: readonly unknown[]): boolean {
  return a.length === b.length && a.every((entry, index) => entry === b[index]);
}
