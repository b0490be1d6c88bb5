import { useState } from 'react';
import { notifyVistrelAssignmentChanged } from './useCameraPolling';

/** `change` returns whether the change succeeded. */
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
      // A refusal usually means that the shown camera is outdated, so the cameras are reloaded too.
      notifyVistrelAssignmentChanged();
    }
  }

  return { ...state, change };
}
