/**
 * Ranks many entries in several scopes at once. Equal values share a rank, and the following ranks are skipped (1, 1,
 * 3). The caller numbers the entries.
 *
 * A live race ranks tens of thousands of entries several times a second. The standing therefore stays sorted between
 * updates, and an update moves only the changed entries. All values are stored in typed arrays, which are faster.
 */
export class Standing {
  /** NaN for entries that are not ranked. */
  private values = new Float64Array();
  private readonly scopes: ScopeColumns[];
  private ordered: number[] = [];
  private partitionCount = 0;
  private moved: number[] = [];
  private isMoved = new Uint8Array();

  constructor(scopeCount = 1) {
    this.scopes = Array.from({ length: scopeCount }, () => ({
      partitions: new Int32Array(),
      ranks: new Int32Array(),
    }));
  }

  /** An entry without a value is not ranked. */
  place(entry: number, value: number | null, partitions: readonly number[] = ONE_PARTITION): void {
    if (entry >= this.values.length) this.makeRoom(Math.max(64, entry * 2));
    if (this.isInPlace(entry, value ?? NaN, partitions)) return;
    this.values[entry] = value ?? NaN;
    for (let index = 0; index < this.scopes.length; index += 1) {
      const scope = this.scopes[index]!;
      const partition = partitions[index] ?? 0;
      if (partition >= this.partitionCount) this.partitionCount = partition + 1;
      scope.partitions[entry] = partition;
      scope.ranks[entry] = 0;
    }
    if (!this.isMoved[entry]) this.moved.push(entry);
    this.isMoved[entry] = 1;
  }

  private isInPlace(entry: number, value: number, partitions: readonly number[]): boolean {
    if (!Object.is(this.values[entry], value)) return false;
    return (
      Number.isNaN(value) ||
      this.scopes.every((scope, index) => scope.partitions[entry] === partitions[index])
    );
  }

  /** Calls `onChange` for each entry whose rank changed only because other entries moved. */
  update(onChange?: (entry: number) => void): void {
    if (this.moved.length === 0) return;
    this.reorder();
    for (const scope of this.scopes) this.rankScope(scope, onChange);
    for (const entry of this.moved) this.isMoved[entry] = 0;
    this.moved = [];
  }

  has(entry: number): boolean {
    const value = this.values[entry];
    return value !== undefined && !Number.isNaN(value);
  }

  /** All entry numbers are smaller than this. */
  get size(): number {
    return this.values.length;
  }

  valueOf(entry: number): number {
    return this.values[entry]!;
  }

  rankOf(entry: number, scope = 0): number | null {
    return this.scopes[scope]!.ranks[entry] || null;
  }

  /** `compareTies` decides the order of entries with equal values. */
  inOrder(compareTies: (a: number, b: number) => number): number[] {
    const { values } = this;
    return [...this.ordered].sort((a, b) => values[a]! - values[b]! || compareTies(a, b));
  }

  /** Callers that know the number of entries in advance call this first, so that the arrays grow only once. */
  makeRoom(room: number): void {
    const { length } = this.values;
    if (room <= length) return;
    this.values = longer(this.values, room).fill(NaN, length);
    this.isMoved = longer(this.isMoved, room);
    for (const scope of this.scopes) {
      scope.partitions = longer(scope.partitions, room);
      scope.ranks = longer(scope.ranks, room);
    }
  }

  private reorder(): void {
    const { values, isMoved } = this;
    const coming = sortByValue(
      this.moved.filter((entry) => this.has(entry)),
      values,
    );
    const ordered: number[] = [];
    let next = 0;
    for (const entry of this.ordered) {
      if (isMoved[entry]) continue;
      for (; next < coming.length && values[coming[next]!]! < values[entry]!; next += 1) {
        ordered.push(coming[next]!);
      }
      ordered.push(entry);
    }
    this.ordered = ordered.concat(coming.slice(next));
  }

  private rankScope({ partitions, ranks }: ScopeColumns, onChange?: (entry: number) => void): void {
    const { values, isMoved } = this;
    const taken = new Int32Array(this.partitionCount);
    const lastValue = new Float64Array(this.partitionCount);
    const lastRank = new Int32Array(this.partitionCount);
    for (const entry of this.ordered) {
      const partition = partitions[entry]!;
      if (partition === 0) continue;

      const value = values[entry]!;
      const place = taken[partition]! + 1;
      const rank = place > 1 && value === lastValue[partition] ? lastRank[partition]! : place;
      taken[partition] = place;
      lastValue[partition] = value;
      lastRank[partition] = rank;
      if (ranks[entry] === rank) continue;
      ranks[entry] = rank;
      if (!isMoved[entry]) onChange?.(entry);
    }
  }
}

interface ScopeColumns {
  /** The partition in which each entry competes. 0 means that the entry is in no partition. */
  partitions: Int32Array;
  ranks: Int32Array;
}

function longer<Column extends Uint8Array | Int32Array | Float64Array>(
  column: Column,
  length: number,
): Column {
  const copy = new (column.constructor as new (length: number) => Column)(length);
  copy.set(column);
  return copy;
}

const ONE_PARTITION: readonly number[] = [1];

/**
 * Sorts entries by value. Each value and its entry number are combined into one number where this is exact, because
 * sorting plain numbers is several times faster than sorting with a comparison function.
 */
function sortByValue(entries: readonly number[], values: Float64Array): number[] {
  const factor = 2 ** Math.ceil(Math.log2(values.length + 1));
  const joined = new Float64Array(entries.length);
  for (let place = 0; place < entries.length; place += 1) {
    const entry = entries[place]!;
    const value = values[entry]!;
    joined[place] = value * factor + entry;
    if (!Number.isInteger(value) || Math.abs(joined[place]!) > Number.MAX_SAFE_INTEGER) {
      return [...entries].sort((a, b) => values[a]! - values[b]!);
    }
  }
  joined.sort();
  return entries.map((_, place) => joined[place]! - Math.floor(joined[place]! / factor) * factor);
}

/** A blank name gets 0, which means no partition. */
export class PartitionNumbers {
  private readonly numbers = new Map<unknown, number>();
  count = 0;

  of(name: unknown): number {
    const known = this.numbers.get(name);
    if (known !== undefined) return known;
    const text = name == null ? '' : String(name).trim();
    const number = text === '' ? 0 : (this.numbers.get(text) ?? (this.count += 1));
    this.numbers.set(text, number).set(name, number);
    return number;
  }
}
