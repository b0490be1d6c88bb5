import { useState } from 'react';
import { notifyVistrelAssignmentChanged } from './useCameraPolling';

/** Follows a mutation of the camera service. `change` answers whether it was done. */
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
      // Also after a refusal: it mostly means that the camera is no longer as it is shown.
      notifyVistrelAssignmentChanged();
    }
  }

  return { ...state, change };
}
