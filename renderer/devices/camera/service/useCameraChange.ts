import { useState } from 'react';
import { notifyVistrelAssignmentChanged } from './useCameraPolling';

/**
 * Runs changes that are sent to the camera service, and tracks their progress. `change` returns whether the change
 * succeeded.
 */
export function useCameraChange(onFailure?: (error: unknown) => void) {
  const [state, setState] = useState<{ isBusy: boolean; error?: unknown }>({ isBusy: false });

  async function change(request: Promise<unknown>): Promise<boolean> {
    setState({ isBusy: true });
    try {
      await request;
      setState({ isBusy: false });
      return true;
    } catch (error) {
      setState({ isBusy: false, error });
      onFailure?.(error);
      return false;
    } finally {
      // Reloads the cameras after a refusal too, because a refusal usually means that the shown camera is outdated.
      notifyVistrelAssignmentChanged();
    }
  }

  return { ...state, change };
}
