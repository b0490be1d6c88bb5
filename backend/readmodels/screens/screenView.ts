import type { EventScreen } from '../../../renderer/domain/generated/records';
import type { ScreenView, SnapshotEvent } from '../../../renderer/domain/results/screenViews';
import { hasScreenView } from '../../../renderer/domain/rules/screenOptions';
import type { EventModel } from '../eventModel';
import { lastArrivalsView, showcaseView } from './arrivalViews';
import { checkpointInfoView } from './checkpointView';
import { podiumsView } from './podiumsView';
import { raceCheckView } from './raceCheckView';

interface ScreenViewOptions {
  screen: EventScreen;
  /** By their codes. */
  ageGroupNames: (readonly [string, string])[];
}

interface KeptView {
  /** Differs when anything does that the view was built from. */
  source: string;
  text: string;
  askedAt: number;
}

/** The view of a screen that no display shows any more is dropped. */
const UNASKED_MS = 60_000;

const keptViews = new WeakMap<EventModel, Map<unknown, KeptView>>();

/** A screen's view with its event, as JSON text. It is built once for each change, however many displays ask. */
export function screenView(model: EventModel, options: ScreenViewOptions): string {
  const views = keptViews.get(model) ?? new Map<unknown, KeptView>();
  keptViews.set(model, views);

  const event = eventBlockOf(model);
  const source = JSON.stringify([options, event, model.races.map(({ token, version }) => [token, version])]);
  const known = views.get(options.screen.screen_token);
  const text =
    known?.source === source ? known.text : JSON.stringify({ view: buildView(model, options), event });

  const now = performance.now();
  views.set(options.screen.screen_token, { source, text, askedAt: now });
  for (const [token, { askedAt }] of views) if (now - askedAt > UNASKED_MS) views.delete(token);
  return text;
}

function eventBlockOf({ data }: EventModel): SnapshotEvent {
  const { event_token, gender_mapping, name, edition, location, start_date, timekeeping } = data.event;
  return { event_token, gender_mapping, name, edition, location, start_date, timekeeping };
}

function buildView(model: EventModel, { screen, ageGroupNames }: ScreenViewOptions): ScreenView {
  if (!hasScreenView(screen.screen_type)) return {};
  const tokens = new Set(screen.race_tokens?.filter(Boolean));
  const races = tokens.size > 0 ? [...tokens].flatMap((token) => model.race(token) ?? []) : model.races;

  switch (screen.screen_type) {
    case 'podiums':
      return podiumsView(model, screen, new Map(ageGroupNames));
    case 'checkpoint-info':
      return checkpointInfoView(model, screen);
    case 'event-showcase':
      return showcaseView(races);
    case 'race-check':
      return raceCheckView(races);
    default:
      return lastArrivalsView(races);
  }
}
