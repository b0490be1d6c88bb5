import { parseJsonText } from '../domain/formats/parseJsonText';
import { showErrorToast } from '../ui/toasts/toasts';

/*
 * Helpers for the results of mutations. Use `succeeds` if only success or failure matters. Use `mutationResult` with
 * `isMutationSuccess` or `isSaved` if a screen handles some errors differently.
 */

/** Any string other than "SUCCESS" is an error code or message. */
export function isMutationSuccess(answer: unknown): boolean {
  return answer === 'SUCCESS';
}

/** Also true if there was nothing to save. */
export function isSaved(answer: unknown): boolean {
  return isMutationSuccess(answer) || answer === 'NothingToSave';
}

/** Also accepts a positive number of changed participants, which some mutations return. */
export function isSuccessfulMutationResult(answer: unknown): boolean {
  if (isMutationSuccess(answer)) return true;
  const isNumeral = typeof answer === 'number' || (typeof answer === 'string' && answer.trim() !== '');
  return isNumeral && Number(answer) > 0 && Number.isFinite(Number(answer));
}

/** The value may be a JSON string or already decoded. Returns null if it is not an object or a list. */
export function parseJsonObject<T extends object>(value: unknown): T | null {
  const decoded = parseJsonText(value);
  return typeof decoded === 'object' ? (decoded as T | null) : null;
}

/** Undefined means that the request failed and the operator has seen the error. */
export async function mutationResult<Data, Field extends keyof Data>(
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

/** If the mutation fails, shows the operator its error, or the fallback message if there is none. */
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
