/*
 * Describes the optional tools of the guide, split into those for preparing an event and those for
 * the time around the race. Fixed texts are combined with a status and, where something is
 * missing, a hint that explains it. Tools with more than two outcomes get both from a helper, so
 * that the hint always belongs to the status beside it. The functions only read the facts, and
 * they do not launch any tool.
 */
import type { TFunction } from 'i18next';
import { readyOrBlocked, type GuideCardContent } from './guideCardModel';
import type { GuideFacts } from './guideFacts';

export interface ToolContent extends GuideCardContent {
  /** The small line above the title. */
  eyebrow: string;
}

/**
 * The part of a card that varies with the event. The helpers return it whole, and it is spread
 * into the card's fixed texts.
 */
type State = Pick<GuideCardContent, 'status' | 'hint'>;

/**
 * Each tool has its own condition: groups are ready at any time, team cups need a race, the course
 * designer needs a classical race, and the simulation follows several rules of its own.
 */
export function describeSetupTools(facts: GuideFacts, t: TFunction) {
  // `satisfies` checks every entry but keeps the exact keys, so callers can read `.simulation`
  // without an undefined check. A `Record` return type would lose that.
  return {
    groups: {
      eyebrow: t('Optional setup'),
      title: t('Create age-groups & groups'),
      description: t(
        'Define classifications and participant grouping rules at any point in the setup, so assignments and category-based rankings stay organized from the start.',
      ),
      helpPage: 'groups-and-age-groups/age-groups',
      status: readyOrBlocked(true, t),
    },
    teamCups: {
      eyebrow: t('Optional scoring'),
      title: t('Team Cups'),
      description: t(
        'Add team-based competition rules on top of your races when you want club or team classifications to evolve alongside the event.',
      ),
      helpPage: 'team-cups/creating-a-team-cup',
      status: readyOrBlocked(facts.has.races, t),
    },
    course: {
      eyebrow: t('Optional map setup'),
      title: t('Course Designer'),
      description: t(
        'Draw or import race routes, place event checkpoints on the map, and prepare the course structure needed for live map features.',
      ),
      helpPage: 'races/course-designer',
      status: readyOrBlocked(facts.hasClassicalRace, t),
      hint:
        !facts.hasClassicalRace &&
        t('Course Designer becomes available once the event has at least one classical race.'),
    },
    simulation: {
      eyebrow: t('Optional testing'),
      title: t('Simulate'),
      description: t(
        'Launch simulated passings to validate your setup before live timing. This is available once races, segments, and participants exist, and before the event is published.',
      ),
      helpPage: 'collecting-and-managing-timing-data/race-simulation',
      ...simulationState(facts, t),
    },
  } satisfies Record<string, ToolContent>;
}

/**
 * The key order here is screens, analysis, tracking, results, and code that uses `Object.values`
 * sees the tools in that order.
 */
export function describeLiveTools(facts: GuideFacts, t: TFunction) {
  const { hasStarted } = facts;
  // One trackable race is enough, and tracking does not wait for the start, unlike analysis and
  // results.
  const isTrackable = facts.trackableRaces.length > 0;
  // Shared by analysis and results so that both unlock together. Before the start the label says
  // when they become usable instead of giving the general blocked text.
  const afterStart: State['status'] = hasStarted
    ? readyOrBlocked(true, t)
    : { label: t('After race start'), tone: 'blocked' };

  return {
    screens: {
      eyebrow: t('Live communication'),
      title: t('Screens & kiosks'),
      description: t('Launch and manage live screens and interactive kiosks for spectators and athletes.'),
      helpPage: 'collecting-and-managing-timing-data/screens',
      ...screensState(facts, t),
    },
    analysis: {
      eyebrow: t('Post-start tools'),
      title: t('Analyze'),
      description: t(
        'Inspect split evolution and time behavior once passings start arriving, using the event segment visualizations.',
      ),
      helpPage: 'segments/time-visualization',
      status: afterStart,
      hint:
        !hasStarted &&
        t('Analysis becomes most useful once the race has started or valid passings have been recorded.'),
    },
    tracking: {
      eyebrow: t('Live map'),
      title: t('Predictive Tracking'),
      description: t(
        'Follow the leaders on the course map using predictive tracking once at least one classical race has a trackable mapped route.',
      ),
      helpPage: 'races/classical-race-map-view-predictive-tracking',
      status: readyOrBlocked(isTrackable, t),
      hint:
        !isTrackable &&
        t(
          'Predictive Tracking becomes available once at least one classical race has a predictive-tracking-ready course.',
        ),
    },
    results: {
      eyebrow: t('Post-start tools'),
      title: t('Results & Podiums'),
      description: t(
        'Open the results panels to monitor classifications and podium-ready standings as the event progresses.',
      ),
      helpPage: 'classification-and-results-processing/viewing-race-results',
      status: afterStart,
      hint:
        !hasStarted &&
        t(
          'Results and podiums are intended for the moment the race is live or has already received passings.',
        ),
    },
  } satisfies Record<string, ToolContent>;
}

/**
 * The order of the checks decides which reason is shown when several apply. A published event with
 * valid passings gets the draft hint, because that check comes first.
 */
function simulationState(facts: GuideFacts, t: TFunction): State {
  // A ready simulation returns no hint at all, so the checks below only have to explain why it is
  // not ready.
  if (facts.isSimulationReady) return { status: readyOrBlocked(true, t) };
  // `as const` keeps the tone as the literal 'blocked'. Widened to a string, it would not fit the
  // status type.
  const unavailable = { label: t('Unavailable'), tone: 'blocked' } as const;
  if (facts.isPublished) {
    return {
      status: unavailable,
      hint: t('Simulation is available only while the event is still in draft.'),
    };
  }
  if (facts.hasValidPassings) {
    return {
      status: unavailable,
      hint: t('Simulation is available only before valid passings have been recorded.'),
    };
  }
  // Reached when neither publication nor passings stand in the way. The label and hint stay the
  // same, and only the tone varies: an event with races and participants but no segments is
  // 'blocked', while one with segments and participants is 'recommended'.
  return {
    status: {
      label: t('Recommended'),
      tone: facts.has.segments && facts.has.participants ? 'recommended' : 'blocked',
    },
    hint: t('You need races, segments, and participants before simulating the event.'),
  };
}

/**
 * Has three levels: no races blocks the tool, races alone recommend it, and races with
 * participants make it ready.
 */
function screensState({ has }: GuideFacts, t: TFunction): State {
  // Races are tested before participants, so an event with participants but no race is still
  // blocked.
  if (!has.races) {
    return {
      status: readyOrBlocked(false, t),
      hint: t('You need at least one race before creating screens or kiosks.'),
    };
  }
  if (has.participants) return { status: readyOrBlocked(true, t) };
  // Not blocked, because one kind of kiosk already works with races alone; the hint explains what
  // is gained by waiting.
  return {
    status: { label: t('Recommended'), tone: 'recommended' },
    hint: t(
      'Bib Check kiosks are already useful with races only. Result screens and race-check kiosks become more informative once participants and live results arrive.',
    ),
  };
}
