import type { Participant, Passing } from '../generated/records';
import type { EventForRace } from '../results/builderPrimitives';
import { overlayParticipantStatusFields } from '../results/resultRows';
import { measured } from './rendererPerformance';

/** What a race's results are built from; replaced as a whole when any part of it is. */
export type RaceRecords = {
  event: EventForRace | null;
  race_token: string | null;
  passings: readonly Passing[];
  participants: readonly Participant[];
  participantsByToken: ReadonlyMap<string, Participant>;
};

type ResultRow = { participant_token?: string | null };
export const NO_ROWS: never[] = [];

/** One kind of result rows, built when asked for and kept until the records are replaced. */
export class DerivedRows<Row extends ResultRow> {
  #records: RaceRecords | null = null;
  #rows: Row[] = NO_ROWS;
  /** Built rows with their participant's status details. A builder replaces the row when it gets another record. */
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
