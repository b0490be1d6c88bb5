import type { EventScreen, GenderMapping, Participant, Race } from '../generated/records';
import type { ScreenView, SnapshotEvent } from './screenViews';

// How a screen travels from the race laptop through the cloud to a browser far away.

export const SCREENS_SNAPSHOT_SCHEMA = 'tvk-screens-gzip-v1';
export const SCREENS_SNAPSHOT_ENCODING = 'gzip-base64';
export const SCREENS_SNAPSHOT_MAX_DATA_CHARS = 3_584_000;
export const SCREENS_SNAPSHOT_MAX_BYTES = 67_108_864;

/** A payload's JSON text, packed; the size and the digest are those of the text. */
export interface ScreensSnapshotEnvelope {
  schema: string;
  encoding: string;
  data: string;
  uncompressed_bytes: number;
  sha256: string;
}

export interface ScreensSnapshotPayload<View = ScreenView> {
  event?: SnapshotEvent | null;
  screens?: (EventScreen & { view_key?: string })[];
  views?: Record<string, View>;
}

export interface BibRegistration {
  /** Null when the bib has no registration. */
  participant?: Participant | null;
  /** Everybody whom the kiosk finds for the bib: `withKioskBib`. Older versions leave it out. */
  alike?: readonly Participant[];
  races?: readonly Pick<Race, 'race_token' | 'name'>[] | null;
  gender_mapping?: GenderMapping | null;
}

/** What the cloud keeps for a bib-check kiosk. It hands out one registration at a time. */
export interface RegistrationsView extends Omit<BibRegistration, 'participant' | 'alike'> {
  participants?: Participant[];
}
