import type { TFunction } from 'i18next';

export type GuideTone = 'done' | 'ready' | 'recommended' | 'blocked';

interface GuideStatus {
  label: string;
  tone: GuideTone;
}

export interface GuideCardContent {
  title: string;
  description: string;
  /** The path on the help site. */
  helpPage: string;
  status: GuideStatus;
  /** Shown above the buttons, for example why a button is disabled. */
  hint?: string | false;
}

export function readyOrBlocked(isReady: boolean, t: TFunction): GuideStatus {
  return isReady ? { label: t('Ready'), tone: 'ready' } : { label: t('Blocked'), tone: 'blocked' };
}

export function percentOf(count: number, total: number): number {
  return Math.round((100 * count) / total);
}
