import { useState } from 'react';
import { notifyVistrelAssignmentChanged } from './useCameraPolling';

/** Tracks a mutation of the camera service. `change` returns whether it succeeded. */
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
      // Also needed after a refusal, which usually means that the shown camera is outdated.
      notifyVistrelAssignmentChanged();
    }
  }

  return { ...state, change };
}
