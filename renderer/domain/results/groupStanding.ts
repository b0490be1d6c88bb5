import type { Group, GroupRank } from '../generated/records';
import {
  getParticipantGroupIds,
  isParticipantGroupRankable,
  type GroupMember,
} from '../rules/participantGroupRules';
import { PartitionNumbers, Standing } from './standing';

export interface GroupRanks {
  group_rank: number | null;
  /** Set only if entries are ranked in all their groups, not just in the primary group. */
  group_ranks?: GroupRank[];
}

interface Membership {
  /** The number of this membership in `standing`. */
  member: number;
  group: number;
  group_id: string;
  isPrimary: boolean;
}

const NO_MEMBERSHIPS: readonly Membership[] = [];

/** Ranks entries within their groups: either only in the primary group, or in every rankable group. */
export class GroupStanding {
  private readonly standing = new Standing();
  private readonly groupNumbers = new PartitionNumbers();
  private readonly memberships: (readonly Membership[] | undefined)[] = [];
  /** By membership number: the entry to which the membership belongs. */
  private readonly owners: number[] = [];
  private readonly freeNumbers: number[] = [];
  /**
   * Group numbers in the order in which the groups first appear in the rows. `group_ranks` is sorted in the same order.
   */
  private groupOrder: number[] = [];

  constructor(
    private readonly definitions: readonly Group[],
    private readonly ranksAllGroups: boolean,
  ) {}

  /** `timeIn(true)` returns the time for the primary group, and `timeIn(false)` the time for all other groups. */
  place(entry: number, row: GroupMember, timeIn: (isPrimary: boolean) => number | null | undefined): void {
    if (!this.ranksAllGroups) {
      this.standing.place(entry, timeOrNull(timeIn(true)), [this.groupNumbers.of(row.group_id)]);
      return;
    }

    this.remove(entry);
    const primary = row.group_id?.trim();
    this.memberships[entry] = getParticipantGroupIds(row).flatMap((group_id) => {
      const isPrimary = group_id === primary;
      const time = timeOrNull(timeIn(isPrimary));
      if (time === null || !isParticipantGroupRankable(row, group_id, this.definitions)) return [];

      const group = this.groupNumbers.of(group_id);
      const member = this.freeNumbers.pop() ?? this.owners.length;
      this.owners[member] = entry;
      this.standing.place(member, time, [group]);
      return { member, group, group_id, isPrimary };
    });
  }

  remove(entry: number): void {
    if (!this.ranksAllGroups) return this.standing.place(entry, null);
    for (const { member } of this.membershipsOf(entry)) {
      this.standing.place(member, null);
      this.freeNumbers.push(member);
    }
    this.memberships[entry] = undefined;
  }

  /** `inOrder` contains the entries in the order of the rows. */
  update(inOrder: readonly number[], onChange?: (entry: number) => void): void {
    if (!this.ranksAllGroups) return this.standing.update(onChange);
    this.standing.update((member) => onChange?.(this.owners[member]!));

    const groupOrder = this.groupsInOrder(inOrder);
    if (groupOrder.join() === this.groupOrder.join()) return;
    this.groupOrder = groupOrder;
    for (const entry of inOrder) if (this.membershipsOf(entry).length > 1) onChange?.(entry);
  }

  ranksOf(entry: number): GroupRanks {
    if (!this.ranksAllGroups) return { group_rank: this.standing.rankOf(entry) };
    const memberships = this.membershipsOf(entry);
    const primary = memberships.find((membership) => membership.isPrimary);
    return {
      group_rank: primary ? this.standing.rankOf(primary.member) : null,
      group_ranks: memberships
        .toSorted((a, b) => this.groupOrder.indexOf(a.group) - this.groupOrder.indexOf(b.group))
        .map(({ group_id, member }) => ({ group_id, rank: this.standing.rankOf(member) })),
    };
  }

  private membershipsOf(entry: number): readonly Membership[] {
    return this.memberships[entry] ?? NO_MEMBERSHIPS;
  }

  private groupsInOrder(entries: readonly number[]): number[] {
    const groups = new Set<number>();
    for (const entry of entries) {
      for (const { group } of this.membershipsOf(entry)) groups.add(group);
      if (groups.size === this.groupNumbers.count) break;
    }
    return [...groups];
  }
}

function timeOrNull(value: number | null | undefined): number | null {
  return value != null && Number.isFinite(value) && value > 0 ? value : null;
}
