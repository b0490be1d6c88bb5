import { parseJsonText } from '../domain/formats/parseJsonText';
import { showErrorToast } from '../ui/toasts/toasts';

/*
 * Reading what a mutation answers. Use `succeeds` where done or not done is all that matters: it tells the operator
 * of every refusal. Use `answerOf` where a screen treats some refusals in a way of its own, and judge its answer
 * with `isMutationSuccess` or `isSaved`.
 */

/** A mutation without a selection is done only when it answers this text; anything else is an error code or message. */
export function isMutationSuccess(answer: unknown): boolean {
  return answer === 'SUCCESS';
}

/** A save is done too when there was nothing to save. */
export function isSaved(answer: unknown): boolean {
  return isMutationSuccess(answer) || answer === 'NothingToSave';
}

/** Changes of several participants may also answer how many there were. */
export function isSuccessfulMutationResult(answer: unknown): boolean {
  if (isMutationSuccess(answer)) return true;
  const isNumeral = typeof answer === 'number' || (typeof answer === 'string' && answer.trim() !== '');
  return isNumeral && Number(answer) > 0 && Number.isFinite(Number(answer));
}

/** A JSON answer arrives as text or already decoded; whatever is neither a record nor a list is no data. */
export function parseJsonAnswer<T extends object>(value: unknown): T | null {
  const decoded = parseJsonText(value);
  return typeof decoded === 'object' ? (decoded as T | null) : null;
}

/** Waits for a mutation's text answer. Undefined: the request failed, and the operator has been told why. */
export async function answerOf<Data, Field extends keyof Data>(
  request: Promise<{ data?: Data | null }>,
  field: Field,
): Promise<Data[Field] | null | undefined> {
  try {
    const { data } = await request;
    return data?.[field] ?? null;
  } catch (error) {
    showErrorToast(error);
    return undefined;
  }
}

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
