import type { ComponentProps } from 'react';
import type { ScreenEntryProps } from '../screenEntry';
import { GenderMappingContext } from './genderMappingContext';
import './parts.css';

export interface ScreenRootProps extends ComponentProps<'main'> {
  entry: Pick<ScreenEntryProps, 'eventToken' | 'screenSlug' | 'snapshotEvent'>;
  /** Stands for the screen's token where the page has none. */
  name: string;
}

/** The outermost element of a screen. The names in it take their colours from the event's gender mapping. */
export function ScreenRoot({ entry, name, ...main }: ScreenRootProps) {
  return (
    <GenderMappingContext value={entry.snapshotEvent?.gender_mapping}>
      <main data-event={entry.eventToken || 'demo-event'} data-screen={entry.screenSlug || name} {...main} />
    </GenderMappingContext>
  );
}
