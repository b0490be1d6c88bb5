/*
 * Holds the automatic publication settings shown by the switches and saves changes to them. A
 * change is displayed first, then saved, and afterwards either refetched or rolled back to the
 * stored value.
 */
import { useState } from 'react';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import {
  hasAnyPublication,
  readAutoPublication,
  type PublicationAutoUpdate,
  type StoredAutoUpdate,
} from '../../data/publication/publication';
import { useSaveEventConfiguration } from '../../data/useSaveEventConfiguration';

export function useAutoPublish(eventToken: string, stored: StoredAutoUpdate) {
  const { refetchEventConfig } = useAppConfiguration();
  const { save, saving } = useSaveEventConfiguration();
  const [working, setWorking] = useState({ stored, settings: readAutoPublication(stored) });
  // Setting state during render makes React render again before anything is shown. The comparison
  // is by reference, so a new `stored` object replaces the working copy.
  if (working.stored !== stored) setWorking({ stored, settings: readAutoPublication(stored) });

  /** The switches change at once, and are reset if saving fails. */
  async function change(settings: PublicationAutoUpdate): Promise<void> {
    setWorking({ stored, settings });
    const saved = await save(
      eventToken,
      { publication_auto_update: settings },
      'Unable to update auto publish',
    );
    // The save has already succeeded, so a failed refetch is ignored and the new settings stay on
    // display.
    if (saved) await refetchEventConfig().catch(() => {});
    else setWorking({ stored, settings: readAutoPublication(stored) });
  }

  const { settings } = working;
  // Being enabled is not enough: with no kind of publication selected, `active` is false.
  return { settings, active: settings.enabled && hasAnyPublication(settings), saving, change };
}
