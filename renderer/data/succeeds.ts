import { isMutationSuccess } from './mutationAnswers';
import { showErrorToast } from '../ui/toasts/toasts';

/** Waits for a mutation. False: it was not done, and the operator has been told why, or else the fallback. */
export async function succeeds<Data>(
  request: Promise<{ data?: Data | null }>,
  field: keyof Data,
  isDone: (answer: unknown) => boolean = isMutationSuccess,
  fallbackKey?: string,
): Promise<boolean> {
  try {
    const answer = (await request).data?.[field];
    if (isDone(answer)) return true;
    showErrorToast(answer || fallbackKey);
  } catch (error) {
    showErrorToast(error);
  }
  return false;
}
