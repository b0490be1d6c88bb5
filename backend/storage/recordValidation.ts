import {
  buildASTSchema,
  getNullableType,
  isEnumType,
  isListType,
  isNonNullType,
  isObjectType,
  parse,
  type GraphQLObjectType,
  type GraphQLOutputType,
  type GraphQLSchema,
} from 'graphql';
import { isRecord } from '../../renderer/domain/formats/isRecord';
import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { MAX_HISTORY, MAX_WEARERS, rangeProblem } from './ranges';
import { RECORD_KEYS, type RecordKind } from './records';
import { schemaText } from './schemaText';
import type {
  ChipHistory,
  FormerWearer,
  LapByHand,
  ParticipantFacts,
  PassingFacts,
  RaceFacts,
  Switch,
  SwitchFacts,
  TypedPenalty,
  WinnerWord,
} from './timingFacts';

const TYPE_OF_KIND: Record<RecordKind, string> = {
  races: 'Race',
  checkpoints: 'Checkpoint',
  segments: 'Segment',
  groups: 'Group',
  ageGroups: 'AgeGroup',
  participants: 'Participant',
  devices: 'Device',
  formerDevices: 'Device',
  screens: 'EventScreen',
  teamCups: 'TeamCup',
  chipReferences: 'ChipBibReference',
  chipHistories: 'ChipHistory',
  pexlaActions: 'PexlaAction',
  passings: 'Passing',
};

type Facts<Of> = Record<keyof Of, string>;

/** Fields that the timing code adds to those of the schema. See `timingFacts.ts`. */
const FACTS = {
  Race: {
    switches: '[Switch!]',
    finished_at: 'String',
    winner_word: 'WinnerWord',
    flag_found_without: '[String!]',
    flag_moved_from: 'String',
  } satisfies Facts<RaceFacts>,
  Checkpoint: { switches: '[Switch!]' } satisfies Facts<SwitchFacts>,
  Participant: {
    not_started_since: 'String',
    status_decided_at: 'String',
    typed_penalties: '[TypedPenalty!]',
    given_up_chip: 'String',
    chip_taken_from: 'String',
  } satisfies Facts<ParticipantFacts>,
  Passing: {
    checkpoint_choice: '[String!]',
    closed_gates: '[String!]',
    was_let_in: 'Boolean',
    lap_by_hand: 'LapByHand',
    is_staying: 'Boolean',
    crossing_refused_at: 'String',
    validation: 'Int',
    validated_at: 'String',
    copy_of: 'String',
    counted_as: 'String',
    stands_for_other: 'Boolean',
    source_token: 'String',
    // Previous versions stored this field. It is still read when their events are opened.
    owner_fixed_at: 'String',
  } satisfies Facts<PassingFacts & { owner_fixed_at: string }>,
};
const PARTS_OF_FACTS = {
  Switch: { at: 'String!', is_open: 'Boolean!' } satisfies Facts<Switch>,
  ChipHistory: { chip: 'String!', wearers: '[FormerWearer!]!' } satisfies Facts<ChipHistory>,
  FormerWearer: {
    participant_token: 'String!',
    until: 'String!',
    kept_until: 'String',
    counted_until: 'String',
    left_to_list: 'Boolean',
    replaced_by: 'String',
    back_at: 'String',
  } satisfies Facts<FormerWearer>,
  LapByHand: {
    lap_id: 'Int',
    lap_no: 'Int',
    virtual_lap: 'Int',
    closes_lap: 'Boolean',
  } satisfies Facts<LapByHand>,
  WinnerWord: {
    says: 'WinnerSaying!',
    participant_token: 'String!',
    at: 'String!',
    former_tokens: '[String!]',
  } satisfies Facts<WinnerWord>,
  TypedPenalty: { seconds: 'Float!', at: 'String!' } satisfies Facts<TypedPenalty>,
};
const WINNER_SAYING = 'enum WinnerSaying { IS_OVER HAS_WON HAS_NOT_WON }';

type Fields = Record<string, unknown>;

const declarations = (keyword: string, types: Record<string, Record<string, string>>) =>
  Object.entries(types).map(([type, facts]) => {
    const fields = Object.entries(facts).map(([name, declared]) => `${name}: ${declared}`);
    return `${keyword} ${type} { ${fields.join(' ')} }`;
  });

let builtSchema: GraphQLSchema | undefined;

function typeNamed(name: string): GraphQLObjectType {
  if (!builtSchema) {
    const facts = [...declarations('type', PARTS_OF_FACTS), ...declarations('extend type', FACTS)];
    const text = [schemaText, WINNER_SAYING, ...facts].join('\n');
    builtSchema = buildASTSchema(parse(text, { noLocation: true }), { assumeValidSDL: true });
  }
  return builtSchema.getType(name) as GraphQLObjectType;
}

/** For data from outside, which must not break storing, timing or sending. */
export function isValidEvent(content: unknown): boolean {
  if (!isRecord(content) || !isRecord(content.lists)) return false;
  const { event, lists } = content;
  // Timing recomputes the laps of passings. `isReading` checks the laps that the operator set.
  if (rangeProblem([event, { ...lists, passings: null }])) return false;
  return (
    isValidRecord(event, 'EventConfiguration', 'event_token') &&
    (Object.keys(RECORD_KEYS) as RecordKind[]).every((kind) => isValidList(kind, lists[kind] ?? []))
  );
}

export const areValidPassings = (content: unknown): boolean => isValidList('passings', content);

const isValidRecord = (record: unknown, typeName: string, key: string): record is Fields =>
  isRecord(record) && typeof record[key] === 'string' && hasValidFields(record, typeNamed(typeName));

const isValidList = (kind: RecordKind, records: unknown) =>
  Array.isArray(records) &&
  records.every(
    (record) =>
      isValidRecord(record, TYPE_OF_KIND[kind], RECORD_KEYS[kind]) &&
      // Each reading would have to search all former places of its reader.
      !('stood' in record) &&
      (kind === 'passings' ? isReading(record) : hasShortHistory(record)) &&
      (kind !== 'chipHistories' || isHistory(record)),
  );

const hasShortHistory = ({ switches, typed_penalties, winner_word }: Fields) =>
  [switches, typed_penalties, (winner_word as WinnerWord | null | undefined)?.former_tokens].every(
    (past) => !Array.isArray(past) || past.length <= MAX_HISTORY,
  );

const isHistory = ({ wearers }: Fields) =>
  (wearers as FormerWearer[]).length <= MAX_WEARERS &&
  (wearers as FormerWearer[]).every(({ until, kept_until, counted_until, back_at }) =>
    [until, kept_until ?? until, counted_until ?? until, back_at ?? until].every(
      (time) => wallClockMillis(time) !== null,
    ),
  );

const isReading = ({ timestamp, status, type, lap_by_hand }: Fields) =>
  wallClockMillis(timestamp) !== null &&
  typeof status === 'string' &&
  typeof type === 'string' &&
  !rangeProblem(lap_by_hand);

function hasValidFields(record: Fields, type: GraphQLObjectType): boolean {
  const fields = type.getFields();
  for (const name in record) {
    const field = fields[name];
    if (field && !isValidValue(record[name], field.type)) return false;
  }
  return true;
}

function isValidValue(value: unknown, declared: GraphQLOutputType): boolean {
  if (value == null) return !isNonNullType(declared);
  const type = getNullableType(declared);
  if (isListType(type)) return Array.isArray(value) && value.every((item) => isValidValue(item, type.ofType));
  if (isEnumType(type)) return typeof value === 'string' && type.getValue(value) != null;
  if (isObjectType(type)) {
    return (
      isRecord(value) &&
      Object.values(type.getFields()).every((field) => isValidValue(value[field.name], field.type))
    );
  }
  if (type.name === 'Json') return true;
  if (type.name === 'Int') return value === (Number(value) | 0);
  if (type.name === 'Float') return Number.isFinite(value);
  return typeof value === (type.name === 'Boolean' ? 'boolean' : 'string');
}
