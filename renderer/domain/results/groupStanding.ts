import type { Group, GroupRank } from '../generated/records';
import {
  getParticipantGroupIds,
  isParticipantGroupRankable,
  type GroupMember,
} from '../rules/participantGroupRules';
import { PartitionNumbers, Standing } from './standing';

export interface GroupRanks {
  group_rank: number | null;
  /** Only where entries are ranked in all their groups. */
  group_ranks?: GroupRank[];
}

interface Membership {
  /** Number in the standing. */
  member: number;
  group: number;
  group_id: string;
  isPrimary: boolean;
}

/** Ranks entries within their groups: in the primary one, or in every group that ranks them. */
export class GroupStanding {
  private readonly standing = new Standing();
  private readonly groupNumbers = new PartitionNumbers();
  private readonly memberships: Membership[][] = [];
  /** By number in the standing: the entry it belongs to. */
  private readonly owners: number[] = [];
  private readonly freeNumbers: number[] = [];
  /** Group numbers in the order in which the entries name them; that is the order of `group_ranks`. */
  private groupOrder: number[] = [];

  constructor(
    private readonly definitions: readonly Group[],
    private readonly ranksAllGroups: boolean,
  ) {}

  /** Puts an entry in its place in its groups; `timeIn` tells what it is ranked by there. */
  place(entry: number, row: GroupMember, timeIn: (isPrimary: boolean) => number | null | undefined): void {
    this.remove(entry);
    const primary = row.group_id?.trim() ?? '';
    const groupIds = this.ranksAllGroups ? getParticipantGroupIds(row) : [primary];
    this.memberships[entry] = groupIds.flatMap((group_id) => {
      const isPrimary = group_id === primary;
      const time = timeIn(isPrimary);
      if (group_id === '' || !isTime(time) || !this.isRankable(row, group_id)) return [];

      const group = this.groupNumbers.of(group_id);
      const member = this.freeNumbers.pop() ?? this.owners.length;
      this.owners[member] = entry;
      this.standing.place(member, time, [group]);
      return { member, group, group_id, isPrimary };
    });
  }

  remove(entry: number): void {
    for (const { member } of this.memberships[entry] ?? []) {
      this.standing.place(member, null);
      this.freeNumbers.push(member);
    }
    this.memberships[entry] = [];
  }

  /** Ranks anew; `inOrder` are the entries in the order of their rows. */
  update(inOrder: readonly number[], onChange?: (entry: number) => void): void {
    this.standing.update((member) => onChange?.(this.owners[member]!));
    if (!this.ranksAllGroups) return;

    const groupOrder = this.groupsInOrder(inOrder);
    if (groupOrder.join() === this.groupOrder.join()) return;
    this.groupOrder = groupOrder;
    for (const entry of inOrder) if (this.memberships[entry]!.length > 1) onChange?.(entry);
  }

  ranksOf(entry: number): GroupRanks {
    const memberships = this.memberships[entry] ?? [];
    const primary = memberships.find((membership) => membership.isPrimary);
    const group_rank = primary ? this.standing.rankOf(primary.member) : null;
    if (!this.ranksAllGroups) return { group_rank };

    const group_ranks = [...memberships]
      .sort((a, b) => this.groupOrder.indexOf(a.group) - this.groupOrder.indexOf(b.group))
      .map(({ group_id, member }) => ({ group_id, rank: this.standing.rankOf(member) }));
    return { group_rank, group_ranks };
  }

  private groupsInOrder(entries: readonly number[]): number[] {
    const groups = new Set<number>();
    for (const entry of entries) {
      for (const { group } of this.memberships[entry]!) groups.add(group);
      if (groups.size === this.groupNumbers.count) break;
    }
    return [...groups];
  }

  private isRankable(row: GroupMember, groupId: string): boolean {
    return !this.ranksAllGroups || isParticipantGroupRankable(row, groupId, this.definitions);
  }
}

function isTime(value: number | null | undefined): value is number {
  return value != null && Number.isFinite(value) && value > 0;
}
