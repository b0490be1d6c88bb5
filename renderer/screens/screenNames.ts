import type { EventScreen, Race } from '../domain/generated/records';
import type { ScreenType } from '../domain/contracts/screenOptions';
import { listOf, tokensOf } from './screenEntry';

export type Translate = (key: string, values?: Record<string, unknown>) => string;
export type NamedRace = Pick<Race, 'race_token' | 'name'>;

/** The labels are translation keys. */
export const SCREEN_TYPE_LABELS: Readonly<Record<ScreenType, string>> = {
  'last-arrivals': 'Screen - Last arrivals',
  podiums: 'Screen - Podiums',
  'checkpoint-info': 'Screen - Checkpoint info',
  'event-showcase': 'Screen - Event showcase',
  'bib-check': 'Kiosk - Bib check',
  'race-check': 'Kiosk - Race check',
};

export function screenName({ screen_type }: EventScreen, t: Translate): string {
  const [, label = 'Screen'] =
    Object.entries(SCREEN_TYPE_LABELS).find(([type]) => type === screen_type) ?? [];
  return t(label);
}

export function raceName(token: string, races: readonly NamedRace[] | null | undefined): string {
  return listOf(races).find(({ race_token }) => race_token === token)?.name || token;
}

/** For example "Screen - Podiums - 10K, 5K - Low-res". */
export function screenHeadline(screen: EventScreen, races: readonly NamedRace[], t: Translate): string {
  const names = tokensOf(screen.race_tokens).map((token) => raceName(token, races));
  const parts = [screenName(screen, t), names.join(', ') || t('All races')];
  return [...parts, ...(screen.low_res ? [t('Low-res')] : [])].join(' - ');
}

export function newestScreensFirst(screens: readonly EventScreen[] | null | undefined) {
  const timeOf = ({ created_at }: EventScreen) => Date.parse(created_at ?? '') || 0;
  return listOf(screens)
    .filter((screen): screen is EventScreen & { screen_token: string } => Boolean(screen.screen_token))
    .sort((a, b) => timeOf(b) - timeOf(a));
}
