import type { ResultParticipant } from './builderPrimitives';

type ListedParticipant = ResultParticipant | null | undefined;

/**
 * The participants of a race, each with a number that stays the same from one build to the next. What builders
 * know of a participant stands in columns under that number.
 */
export class Contenders {
  /** By number; missing for those who are not in the list. */
  readonly records: (ResultParticipant | undefined)[] = [];
  /** By number: the place in the list. */
  readonly places: number[] = [];
  /** The numbers, in the order of the list. */
  listed: readonly number[] = [];
  private readonly numbers = new Map<unknown, number>();
  private known: readonly ListedParticipant[] = [];

  get count(): number {
    return this.numbers.size;
  }

  /** The number of a participant token; new ones are numbered, whether they are in the list or not. */
  numberOf(token: unknown): number {
    let number = this.numbers.get(token);
    if (number === undefined) {
      number = this.numbers.size;
      this.numbers.set(token, number);
    }
    return number;
  }

  /** Takes over the list of participants; tells whose record was replaced, came or went. */
  update(participants: readonly ListedParticipant[]): number[] {
    const replaced = this.findReplaced(participants);
    if (replaced?.length === 0) return replaced;
    // A copy, because the caller may go on changing its list.
    this.known = [...participants];
    return replaced ?? this.findChanged(participants);
  }

  /** Usually some records were replaced and everybody kept his place; null when there is more to it. */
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
      // Of two records of one participant the later one counts.
      records[number] = participant;
    }
    this.listed = listed;
    return [...records.keys()].filter((number) => records[number] !== before[number]);
  }
}

export function isSameList(a: readonly unknown[], b: readonly unknown[]): boolean {
  return a.length === b.length && a.every((entry, index) => entry === b[index]);
}
