import type { Participant, Passing } from '../generated/records';
import type { EventForRace } from '../results/builderPrimitives';
import { overlayParticipantStatusFields } from '../results/resultRows';
import { measured } from './rendererPerformance';

/** If any part changes, the whole record is replaced. */
export type RaceRecords = {
  event: EventForRace | null;
  race_token: string | null;
  passings: readonly Passing[];
  participants: readonly Participant[];
  participantsByToken: ReadonlyMap<string, Participant>;
};

type ResultRow = { participant_token?: string | null };
export const NO_ROWS: never[] = [];

/** Rows are built on request, and cached until the race's records are replaced. */
export class DerivedRows<Row extends ResultRow> {
  #records: RaceRecords | null = null;
  #rows: Row[] = NO_ROWS;
  /**
   * Contains, for each row, a copy with the participant's status details. The copies never become outdated, because a
   * changed participant gets a new row.
   */
  readonly #detailed = new WeakMap<Row, Row>();

  constructor(
    readonly metricKey: string,
    readonly build: (records: RaceRecords) => Row[],
  ) {}

  rowsOf(records: RaceRecords): Row[] {
    if (!records.event || !records.race_token) return NO_ROWS;
    if (records !== this.#records) {
      this.#rows = this.#measuredBuild(records);
      this.#records = records;
    }
    return this.#rows;
  }

  #measuredBuild(records: RaceRecords): Row[] {
    return measured(
      {
        group: 'raceResults',
        key: this.metricKey,
        inputSize: records.passings.length,
        outputSize: (rows) => rows.length,
      },
      () => this.build(records).map((row) => this.#withStatusDetails(row, records.participantsByToken)),
    );
  }

  #withStatusDetails(row: Row, participants: ReadonlyMap<string, Participant>): Row {
    const known = this.#detailed.get(row);
    if (known) return known;
    const [detailed = row] = overlayParticipantStatusFields([row], participants);
    this.#detailed.set(row, detailed);
    return detailed;
  }
}
