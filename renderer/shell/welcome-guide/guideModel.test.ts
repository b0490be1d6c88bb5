/*
 * Runs the guide's pure functions on small made-up events and checks the text and tones that the
 * cards would show. Fixtures are partial sources laid over an empty event; they pass through
 * `deriveGuideFacts`, and the resulting facts go to the step and tool models. No component is
 * rendered and no query is sent, so a failing row points at the derivation or at a model.
 */
import i18next from 'i18next';
import { beforeAll, expect, it } from 'vitest';
import type { Race } from '../../domain/generated/records';
import { deriveGuideFacts, type GuideSources } from './guideFacts';
import { describeSteps, highlightedStep, nextBestAction } from './setupStepsModel';
import { describeLiveTools, describeSetupTools } from './toolsModel';

/**
 * The keys are whole English sentences. With the separators switched off, the full stops and
 * colons in them do not split a key into a path or a namespace.
 */
const translations = i18next.createInstance({
  keySeparator: false,
  nsSeparator: false,
  showSupportNotice: false,
});
const t = translations.t.bind(translations);
// No translations are loaded, so `t` returns the key itself with its placeholders filled in. That
// is why the tests can compare against plain English text.
beforeAll(() => translations.init({ lng: 'en' }));

const checkpoints = [{ checkpoint_token: 'F', lap_id: 9999 }];
const road: Race = { race_token: 'R', name: '10K', timing_format: 'CLASSICAL', checkpoints };
const gunTime = { race_token: 'R', checkpoint_from: 'GUNSHOT', checkpoint_to: 'F', lap_to: 9999 };
/**
 * A time trial without checkpoints or segments, used where the classical race `road` would behave
 * differently.
 */
const laps: Race = { race_token: 'L', name: 'Laps', timing_format: 'TIME_TRIAL' };
const counts = (...values: string[]) => values.map((value) => ({ value, count: 2 }));
/**
 * The total is 2 even when `races` is empty, which gives an event that has participants but nobody
 * assigned to a race.
 */
const registered = (races: string[], statuses: string[] = []) => ({
  summary: {
    total_participants: counts('total'),
    races_summary: counts(...races),
    status_summary: counts(...statuses),
  },
});

/**
 * Blocks every step that depends on another one. `factsOf` replaces whole top-level fields of this
 * object, so a row must pass the complete new value of a field.
 */
const empty: GuideSources = {
  checkpoints: [],
  races: [],
  trackableRaces: [],
  segments: [],
  summary: null,
  passingsByStatus: undefined,
  deviceCount: 0,
  openTabs: [],
  isPublished: false,
  isStartTimeReached: false,
  isSimulatorAvailable: true,
};
/**
 * From here each fixture adds one setup stage to the one before, ending with `complete`, where
 * only the dashboard tab is still closed.
 */
const withCheckpoint = { checkpoints: [{ checkpoint_token: 'F', name: 'Finish' }] };
const withRace = { ...withCheckpoint, races: [road] };
const withSegment = { ...withRace, segments: [{ ...gunTime, race_order_segment: true }] };
const complete = { ...withSegment, ...registered(['R']), deviceCount: 1 };
const factsOf = (sources: Partial<GuideSources>) => deriveGuideFacts({ ...empty, ...sources });
const openTab = (tabId: string) => ({ openTabs: [{ tabId, tabType: 'race-dashboard' }] });

// Each row holds the sources, the six tones in the order checkpoints, races, segments,
// participants, devices, run, then the highlighted step and the advice title. The last two may
// differ: with participants registered only in the race 'gone', the participants step stays
// highlighted while the advice moves on to devices. An event with only time trials counts its
// segments step as done without any segment.
it.each([
  [{}, 'ready blocked blocked recommended blocked blocked', 'checkpoints', 'Create your first checkpoint'],
  [withCheckpoint, 'done ready blocked recommended ready blocked', 'races', 'Create your first race'],
  [withRace, 'done done ready ready ready blocked', 'segments', 'Create your first segment'],
  [withSegment, 'done done done ready ready blocked', 'participants', 'Add participants'],
  [
    { ...withCheckpoint, races: [laps] },
    'done done done ready ready blocked',
    'participants',
    'Add participants',
  ],
  [
    { ...withSegment, ...registered(['gone']) },
    'done done done done ready blocked',
    'participants',
    'Assign your first timing device',
  ],
  [
    { ...complete, ...registered([]) },
    'done done done done done blocked',
    'participants',
    'Register at least one participant in a race',
  ],
  [
    { ...complete, deviceCount: 0 },
    'done done done done ready ready',
    'devices',
    'Assign your first timing device',
  ],
  [{ ...complete, ...openTab('gone') }, 'done done done done done ready', 'run', 'Open the race dashboard'],
  [{ ...complete, ...openTab('R') }, 'done done done done done done', 'run', 'Open the race dashboard'],
])('highlights the next setup step (%#)', (sources, tones, step, advice) => {
  const facts = factsOf(sources);
  // `Object.values` follows the order in which `describeSteps` writes its keys, so reordering that
  // literal breaks these rows.
  expect(Object.values(describeSteps(facts, t)).map(({ status }) => status.tone)).toEqual(tones.split(' '));
  expect(highlightedStep(facts)).toBe(step);
  expect(nextBestAction(facts, t).title).toBe(advice);
});

// Names are trimmed, blank ones are not counted, and the remainder after two names is given as a
// number.
it.each([
  [[' A ', 'B'], 'A, B'],
  [['A', '', 'B', 'C'], 'A, B +1 more'],
  [[' '], 'No checkpoints created yet'],
])('summarizes the names of the checkpoints %j', (names, meta) => {
  const facts = factsOf({ checkpoints: names.map((name) => ({ checkpoint_token: name, name })) });
  expect(describeSteps(facts, t).checkpoints.meta).toBe(meta);
});

// These rows override a complete event, so each shows a single reason for refusing. Orphan
// passings do not prevent a simulation, but passings validated by a user do. The last two rows
// share a label and a hint and differ only in tone.
it.each([
  [{ passingsByStatus: counts('ORPHAN') }, 'Ready', 'ready', undefined],
  [{ isPublished: true }, 'Unavailable', 'blocked', 'still in draft'],
  [{ passingsByStatus: counts('VALIDATED_BY_USER') }, 'Unavailable', 'blocked', 'before valid passings'],
  [{ isSimulatorAvailable: false }, 'Recommended', 'recommended', 'You need races'],
  [{ segments: [] }, 'Recommended', 'blocked', 'You need races'],
])('shows whether a simulation is possible (%j): %s', (sources, label, tone, reason) => {
  const { status, hint } = describeSetupTools(factsOf({ ...complete, ...sources }), t).simulation;
  expect(status).toEqual({ label, tone });
  // A row without a reason expects the hint to be undefined; the others need only contain the
  // given words.
  expect(hint).toEqual(reason && expect.stringContaining(reason));
});

// The tones stand for screens, analysis, tracking and results, in that order. Either a reached
// start time or a valid passing is enough to unlock analysis and results.
it.each([
  [{}, 'blocked blocked blocked blocked'],
  [withRace, 'recommended blocked blocked blocked'],
  [{ ...complete, trackableRaces: [road] }, 'ready blocked ready blocked'],
  [{ ...complete, isStartTimeReached: true }, 'ready ready blocked ready'],
  [{ ...complete, passingsByStatus: counts('VALID') }, 'ready ready blocked ready'],
])('shows which live tools can be used (%#)', (sources, tones) => {
  const tools = Object.values(describeLiveTools(factsOf(sources), t));
  expect(tools.map(({ status }) => status.tone)).toEqual(tones.split(' '));
});

// A race is expected only if it has participants and at least one status shows that someone has
// started. The status ' finish ' must match despite its spaces and lower case. A classical race
// also needs a race order segment whose start it still passes, whereas the time trial is returned
// without one.
it.each([
  ['no participant has started', registered(['R', 'L'], ['NOT_STARTED', 'DNS']), []],
  ['both races have results', registered(['R', 'L'], [' finish ']), [road, laps]],
  ['one race has no participants', registered(['R'], ['IN_RACE']), [road]],
  [
    'no segment ranks the classical race',
    { ...registered(['R', 'L'], ['DNF']), segments: [gunTime] },
    [laps],
  ],
  [
    'the classical race no longer passes the start of its race order segment',
    {
      ...registered(['R', 'L'], ['DNF']),
      segments: [{ ...gunTime, checkpoint_from: 'S', race_order_segment: true }],
    },
    [laps],
  ],
])('returns only races whose results can be published: %s', (_case, sources, races) => {
  expect(factsOf({ ...complete, races: [road, laps], ...sources }).publishableRaces).toEqual(races);
});
