import type { TFunction } from 'i18next';

export type GuideTone = 'done' | 'ready' | 'recommended' | 'blocked';

interface GuideStatus {
  label: string;
  tone: GuideTone;
}

/** What a card of the guide says, translated. */
export interface GuideCardContent {
  title: string;
  description: string;
  /** Below the address of the help site. */
  helpPage: string;
  status: GuideStatus;
  /** Under the buttons: why one is disabled, or what is worth knowing. */
  hint?: string | false;
}

export function readyOrBlocked(isReady: boolean, t: TFunction): GuideStatus {
  return isReady ? { label: t('Ready'), tone: 'ready' } : { label: t('Blocked'), tone: 'blocked' };
}

export function percentOf(count: number, total: number): number {
  return Math.round((100 * count) / total);
}
