/*
 * Turns the facts about an event into the setup part of the guide: a card for each step, the step
 * to highlight and a single piece of advice. All functions are pure, so the same facts and
 * language give the same result. Cards show each step's state independently, while the highlight
 * and the advice walk through `SETUP_AREAS` and stop at the first unfinished entry. The order of
 * that list therefore decides what the operator is told to do next.
 */
import type { TFunction } from 'i18next';
import { readyOrBlocked, type GuideCardContent } from './guideCardModel';
import type { GuideFacts } from './guideFacts';

/** In the order in which the operator sets up an event. */
export const SETUP_AREAS = ['checkpoints', 'races', 'segments', 'participants', 'devices'] as const;
/**
 * `run` is kept apart because it has no records to count; it is what remains once the areas are
 * finished.
 */
export const SETUP_STEPS = [...SETUP_AREAS, 'run'] as const;

type SetupArea = (typeof SETUP_AREAS)[number];
export type SetupStep = (typeof SETUP_STEPS)[number];

export interface StepContent extends GuideCardContent {
  /** A one-line summary of what the event already has. */
  meta: string;
}

const NAMES_SHOWN = 2;

/**
 * The participants and devices arrive as ready-made numbers, while the other areas are counted
 * from their lists.
 */
export function areaCounts(facts: GuideFacts): Record<SetupArea, number> {
  return {
    checkpoints: facts.checkpoints.length,
    races: facts.races.length,
    segments: facts.segments.length,
    participants: facts.participantCount,
    devices: facts.deviceCount,
  };
}

/**
 * Builds a card for every step, whatever its state. A step that is done stays done even if
 * something it depends on is missing, since `status` tests `isDone` first. Hints are written as
 * `!condition && text`, so `false` means that there is no hint. The segments card has two possible
 * hints: the missing race comes first, and the time trial notice appears only when races exist but
 * none is classical.
 */
export function describeSteps(facts: GuideFacts, t: TFunction): Record<SetupStep, StepContent> {
  const { has, hasAssignedParticipants } = facts;
  const counts = areaCounts(facts);
  const status = (isDone: boolean, isReady: boolean): StepContent['status'] =>
    isDone ? { label: t('Done'), tone: 'done' } : readyOrBlocked(isReady, t);

  // The order of these keys matches `SETUP_STEPS`, and callers that take `Object.values` depend on
  // it. Participants are never blocked: without races the card only recommends waiting.
  return {
    checkpoints: {
      title: t('Checkpoints'),
      description: t(
        'Checkpoints are the foundation of the event. Devices attach to checkpoints, races use them, and segments are built from them.',
      ),
      helpPage: 'checkpoints/understanding-checkpoints',
      status: status(has.checkpoints, true),
      meta: summarizeNames(facts.checkpoints, t) || t('No checkpoints created yet'),
    },
    races: {
      title: t('Races'),
      description: t('Races combine checkpoints into the participant journeys you will time and rank.'),
      helpPage: 'races/creating-races',
      status: status(has.races, has.checkpoints),
      meta: summarizeNames(facts.races, t) || t('No races created yet'),
      hint: !has.checkpoints && t('You need at least one checkpoint before creating races.'),
    },
    segments: {
      title: t('Segments'),
      description: t(
        'Segments calculate time differences between checkpoints and make rankings, splits, and analysis possible.',
      ),
      helpPage: 'segments/creating-segments',
      status: status(has.segments, has.races && has.checkpoints),
      meta: t('Current: {{count}}', { count: counts.segments }),
      hint: has.races
        ? !facts.hasClassicalRace && t('segmentFilters.ttNotice')
        : t('You need at least one race before creating segments.'),
    },
    participants: {
      title: t('Participants'),
      description: t(
        'Participants can be added at any time, but it is usually easier once races already exist so assignments are clearer.',
      ),
      helpPage: 'participant-management/manually-adding-participants',
      status:
        has.participants || has.races
          ? status(has.participants, true)
          : { label: t('Recommended after races'), tone: 'recommended' },
      meta: t('Current: {{count}}', { count: counts.participants }),
    },
    devices: {
      title: t('Devices'),
      description: t(
        'Before timing starts, connect devices to the event and assign them to the checkpoints they will listen to.',
      ),
      helpPage: 'timing-devices-integration/introduction-to-timing-devices',
      status: status(has.devices, has.checkpoints),
      meta: t('Current: {{count}}', { count: counts.devices }),
      hint: !has.checkpoints && t('You need at least one checkpoint before assigning devices.'),
    },
    run: {
      title: t('Run the race'),
      description: t(
        'Open a race dashboard to monitor live timing, process race-day actions, and keep the key controls close while the event is running.',
      ),
      helpPage: 'races/classical-race-dashboard',
      status: status(facts.hasOpenDashboard, hasAssignedParticipants),
      meta: t('Available races: {{count}}', { count: counts.races }),
      hint: has.races
        ? !hasAssignedParticipants &&
          t('You need at least one participant assigned to a race before opening the dashboard.')
        : t('You need at least one race before opening the dashboard.'),
    },
  };
}

/** The participants step is finished only when at least one participant is assigned to a race. */
export function highlightedStep({ has, hasAssignedParticipants }: GuideFacts): SetupStep {
  // Participants who are in no race of the event do not complete the step here, although its card
  // already shows them as done. An event with two unassigned participants therefore keeps this
  // step highlighted.
  const isDone = { ...has, participants: has.participants && hasAssignedParticipants };
  // `find` returns undefined when every area is done, which leaves `run`.
  return SETUP_AREAS.find((area) => !isDone[area]) ?? 'run';
}

/** Areas that are still empty come first. */
export function nextBestAction(facts: GuideFacts, t: TFunction): { title: string; description: string } {
  // This tests for existence only, unlike `highlightedStep`. With participants but no assignment
  // and no devices, the advice is to assign a device; the missing assignment is mentioned only
  // after all areas have something in them.
  const step = SETUP_AREAS.find((area) => !facts.has[area]) ?? 'run';
  // The dashboard step is blocked without an assigned participant, so advising the operator to
  // open it would lead nowhere.
  if (step === 'run' && !facts.hasAssignedParticipants) {
    return {
      title: t('Register at least one participant in a race'),
      description: t(
        'Before opening the race dashboard, make sure at least one participant is assigned to one of the event races so timing can start with real race data.',
      ),
    };
  }
  const titles = {
    checkpoints: t('Create your first checkpoint'),
    races: t('Create your first race'),
    segments: t('Create your first segment'),
    participants: t('Add participants'),
    devices: t('Assign your first timing device'),
    run: t('Open the race dashboard'),
  };
  // The description is taken from the step's own card, so the advice and the card cannot drift
  // apart.
  return { title: titles[step], description: describeSteps(facts, t)[step].description };
}

/** Returns, for example, "A, B +1 more". */
function summarizeNames(items: readonly { name?: string | null }[], t: TFunction): string {
  // Missing names and names made only of spaces are dropped before counting, so they neither leave
  // gaps between the commas nor add to the remainder.
  const names = items.map(({ name }) => name?.trim()).filter(Boolean);
  const shown = names.slice(0, NAMES_SHOWN).join(', ');
  // Three usable names give 3 - 2 = 1 and the ending "+1 more". One name gives -1, so no ending is
  // added. With no names the result is an empty string, which lets the caller's `||` put in its
  // own text.
  const count = names.length - NAMES_SHOWN;
  return count > 0 ? `${shown} ${t('+{{count}} more', { count })}` : shown;
}
