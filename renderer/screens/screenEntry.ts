import type { EventScreen } from '../domain/generated/records';
import type { BibRegistration } from '../domain/results/screensSnapshot';
import type { ScreenView, SnapshotEvent } from '../domain/results/screenViews';

/** What a screen page hands to the screen that it shows, whichever type that is. */
export interface ScreenEntryProps<View = ScreenView> {
  eventToken?: string;
  /** The screen's token. */
  screenSlug?: string;
  screenConfig: EventScreen;
  snapshotView?: View | null;
  snapshotEvent?: SnapshotEvent | null;
  cloudMode?: boolean;
  /** For the bib-check kiosk in the cloud. The kiosk clears itself when it gets another function. */
  lookupRegistration?: (bib: string) => Promise<BibRegistration | null | undefined>;
}

/** A list of a view; whatever is no list is empty. */
export function listOf<Item>(list: readonly Item[] | null | undefined): readonly Item[] {
  return Array.isArray(list) ? (list as readonly Item[]) : [];
}

export function tokensOf(tokens: readonly (string | null | undefined)[] | null | undefined): string[] {
  return listOf(tokens).flatMap((token) => token || []);
}
