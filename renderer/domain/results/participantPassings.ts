import type { Passing } from '../generated/records';
import { isValidPassingStatus } from '../rules/statuses';
import { isSameList, type Contenders } from './contenders';
import { differenceBetween } from './listDifference';

/**
 * The valid passings of each participant. Participants whose passings did not change keep the same array. If passings
 * were only added at one end of the list, only the added passings are processed.
 */
export class ParticipantPassings {
  /** By contender number: the participant's passings, in the order of the full list. */
  readonly lists: (Passing[] | undefined)[] = [];
  /** By contender number: a sort key for the position of the participant's first passing in the full list. */
  readonly places: number[] = [];
  private known: readonly Passing[] = [];
  private firstPlace = 0;
  private lastPlace = 0;

  constructor(
    private readonly contenders: Contenders,
    private readonly isUsed: (passing: Passing) => boolean = () => true,
  ) {}

  /** Returns the contenders whose passings changed. */
  update(passings: readonly Passing[]): Set<number> {
    const { removed, added, isAtStart, isAtEnd } = differenceBetween(this.known, passings);
    // A copy, because the caller may add to its list later.
    this.known = [...passings];
    this.makeRoom();
    if (removed.length === 0 && isAtEnd) return this.append(added);
    if (removed.length === 0 && isAtStart) return this.prepend(added);
    return this.regroup();
  }

  /** Sets the full length of the arrays first. Otherwise, filling them in random order is slow. */
  private makeRoom(): void {
    while (this.lists.length < this.contenders.count) {
      this.lists.push(undefined);
      this.places.push(0);
    }
  }

  private append(passings: readonly Passing[]): Set<number> {
    const changed = new Set<number>();
    for (const passing of passings) {
      const contender = this.contenderOf(passing);
      if (contender === undefined) continue;
      const list = this.lists[contender];
      if (!list) this.places[contender] = this.lastPlace += 1;
      if (list && changed.has(contender)) list.push(passing);
      else this.lists[contender] = list ? [...list, passing] : [passing];
      changed.add(contender);
    }
    return changed;
  }

  private prepend(passings: readonly Passing[]): Set<number> {
    const changed = new Set<number>();
    for (const passing of passings.toReversed()) {
      const contender = this.contenderOf(passing);
      if (contender === undefined) continue;
      this.lists[contender] = [passing, ...(this.lists[contender] ?? [])];
      this.places[contender] = this.firstPlace -= 1;
      changed.add(contender);
    }
    return changed;
  }

  private regroup(): Set<number> {
    const before = [...this.lists];
    this.lists.fill(undefined);
    const changed = this.append(this.known);
    before.forEach((list, contender) => {
      const regrouped = this.lists[contender];
      if (!list || !regrouped) return void (list && changed.add(contender));
      if (!isSameList(list, regrouped)) return;
      this.lists[contender] = list;
      changed.delete(contender);
    });
    return changed;
  }

  private contenderOf(passing: Passing | null | undefined): number | undefined {
    if (!passing?.participant_token || !isValidPassingStatus(passing.status)) return undefined;
    if (!this.isUsed(passing)) return undefined;
    return this.contenders.numberOf(passing.participant_token);
  }
}
