import { createHash } from 'node:crypto';
import type { EventScreen } from '../../../renderer/domain/generated/records';
import {
  UNCHANGED,
  type ScreenView,
  type ScreenViewResponse,
  type SnapshotEvent,
} from '../../../renderer/domain/results/screenViews';
import { hasScreenView, type ViewedScreenType } from '../../../renderer/domain/contracts/screenOptions';
import type { EventModel } from '../eventModel';
import type { RaceModel } from '../raceModel';
import { lastArrivalsView, showcaseView } from './arrivalViews';
import { checkpointInfoView } from './checkpointView';
import { podiumsView } from './podiumsView';
import { raceCheckView } from './raceCheckView';

export interface ScreenViewOptions {
  screen: EventScreen;
  /** Pairs of code and name. */
  ageGroupNames: (readonly [string, string])[];
}

interface CachedView {
  source: string;
  design: string;
  /** A hash of the content, which stays the same after a restart. */
  version: string;
  text: string;
  requestedAt: number;
}

const MAX_IDLE_MS = 60_000;

const cachedViews = new WeakMap<EventModel, Map<unknown, CachedView>>();

/** The view is built once per change, however many displays request it. */
export function screenView(
  model: EventModel,
  { knownVersion, ...options }: ScreenViewOptions & { knownVersion?: string | null },
): string {
  const views = cachedViews.get(model) ?? new Map<unknown, CachedView>();
  cachedViews.set(model, views);

  const event = eventBlockOf(model);
  const design = JSON.stringify([options, event]);
  const source = JSON.stringify(model.races.map(({ token, version }) => [token, version]));
  const now = performance.now();
  let cached = views.get(options.screen.screen_token);
  if (cached?.design !== design || cached.source !== source) {
    const answer = { screen: withoutCode(options.screen), view: buildView(model, options), event };
    cached = { ...withVersion(answer), design, source, requestedAt: now };
    views.set(options.screen.screen_token, cached);
  }
  cached.requestedAt = now;
  for (const [token, { requestedAt }] of views) if (now - requestedAt > MAX_IDLE_MS) views.delete(token);
  return cached.version === knownVersion ? UNCHANGED : cached.text;
}

const withoutCode = (screen: EventScreen) => ({ ...screen, access_code: undefined });

function withVersion(answer: ScreenViewResponse) {
  const content = JSON.stringify(answer);
  const version = createHash('sha256').update(content).digest('hex');
  return { version, text: `{"version":"${version}",${content.slice(1)}` };
}

export function eventBlockOf({ data }: EventModel): SnapshotEvent {
  const { event_token, gender_mapping, name, edition, location, start_date, timekeeping } = data.event;
  return { event_token, gender_mapping, name, edition, location, start_date, timekeeping };
}

const VIEWS: Record<
  ViewedScreenType,
  (races: readonly RaceModel[], model: EventModel, options: ScreenViewOptions) => ScreenView
> = {
  'last-arrivals': (races) => lastArrivalsView(races),
  podiums: (_, model, { screen, ageGroupNames }) => podiumsView(model, screen, new Map(ageGroupNames)),
  'checkpoint-info': (_, model, { screen }) => checkpointInfoView(model, screen),
  'event-showcase': (races) => showcaseView(races),
  'race-check': (races) => raceCheckView(races),
};

export function buildView(model: EventModel, options: ScreenViewOptions): ScreenView {
  const { screen_type, race_tokens } = options.screen;
  if (!hasScreenView(screen_type)) return {};
  const tokens = new Set(race_tokens?.filter(Boolean));
  const races = tokens.size > 0 ? [...tokens].flatMap((token) => model.race(token) ?? []) : model.races;
  const isKnown = Object.hasOwn(VIEWS, screen_type ?? '');
  return VIEWS[isKnown ? (screen_type as ViewedScreenType) : 'last-arrivals'](races, model, options);
}
