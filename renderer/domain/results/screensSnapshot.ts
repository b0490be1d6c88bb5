import type { EventScreen, GenderMapping, Participant, Race } from '../generated/records';
import type { ScreenView, SnapshotEvent } from './screenViews';

export const SCREENS_SNAPSHOT_SCHEMA = 'tvk-screens-gzip-v1';
export const SCREENS_SNAPSHOT_ENCODING = 'gzip-base64';
export const SCREENS_SNAPSHOT_MAX_DATA_CHARS = 3_584_000;
export const SCREENS_SNAPSHOT_MAX_BYTES = 67_108_864;

/** Size and digest refer to the uncompressed text. */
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
  /** Null if the bib is not registered. */
  participant?: Participant | null;
  /** All participants that the kiosk finds for the bib: see `withKioskBib`. Older versions do not send this field. */
  alike?: readonly Participant[];
  races?: readonly Pick<Race, 'race_token' | 'name'>[] | null;
  gender_mapping?: GenderMapping | null;
}

/** What the cloud stores for a bib-check kiosk. A kiosk request returns only one registration. */
export interface RegistrationsView extends Omit<BibRegistration, 'participant' | 'alike'> {
  participants?: Participant[];
}
