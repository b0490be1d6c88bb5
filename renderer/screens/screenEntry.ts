import type { EventScreen } from '../domain/generated/records';
import type { BibRegistration } from '../domain/results/screensSnapshot';
import type { ScreenView, SnapshotEvent } from '../domain/results/screenViews';

export interface ScreenEntryProps<View = ScreenView> {
  eventToken?: string;
  screenSlug?: string;
  screenConfig: EventScreen;
  snapshotView?: View | null;
  snapshotEvent?: SnapshotEvent | null;
  cloudMode?: boolean;
  /** Only the bib-check kiosk in the cloud needs this function. The kiosk clears itself when the function changes. */
  lookupRegistration?: (bib: string) => Promise<BibRegistration | null | undefined>;
}

export function listOf<Item>(list: readonly Item[] | null | undefined): readonly Item[] {
  return Array.isArray(list) ? (list as readonly Item[]) : [];
}

export function tokensOf(tokens: readonly (string | null | undefined)[] | null | undefined): string[] {
  return listOf(tokens).flatMap((token) => token || []);
}
