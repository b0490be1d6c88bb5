import type { EventScreen } from '../domain/generated/records';
import type { BibRegistration } from '../domain/results/screensSnapshot';
import type { ScreenView, SnapshotEvent } from '../domain/results/screenViews';

/** The props of every type of screen. */
export interface ScreenEntryProps<View = ScreenView> {
  eventToken?: string;
  /** The screen's token. */
  screenSlug?: string;
  screenConfig: EventScreen;
  snapshotView?: View | null;
  snapshotEvent?: SnapshotEvent | null;
  cloudMode?: boolean;
  /**
   * Looks up a registration in the cloud. Only the bib-check kiosk in the cloud needs this function. The kiosk clears
   * itself when the function changes.
   */
  lookupRegistration?: (bib: string) => Promise<BibRegistration | null | undefined>;
}

/** Returns an empty list if the input is not an array. */
export function listOf<Item>(list: readonly Item[] | null | undefined): readonly Item[] {
  return Array.isArray(list) ? (list as readonly Item[]) : [];
}

export function tokensOf(tokens: readonly (string | null | undefined)[] | null | undefined): string[] {
  return listOf(tokens).flatMap((token) => token || []);
}
