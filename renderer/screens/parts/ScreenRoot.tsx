import type { ComponentProps } from 'react';
import type { ScreenEntryProps } from '../screenEntry';
import { GenderMappingContext } from './genderMappingContext';
import './parts.css';

export interface ScreenRootProps extends ComponentProps<'main'> {
  entry: Pick<ScreenEntryProps, 'eventToken' | 'screenSlug' | 'snapshotEvent'>;
  /** Identifies the screen if the page has no screen token. */
  name: string;
}

/** Provides the event's gender mapping, which determines the colours of names. */
export function ScreenRoot({ entry, name, ...main }: ScreenRootProps) {
  return (
    <GenderMappingContext value={entry.snapshotEvent?.gender_mapping}>
      <main data-event={entry.eventToken || 'demo-event'} data-screen={entry.screenSlug || name} {...main} />
    </GenderMappingContext>
  );
}
