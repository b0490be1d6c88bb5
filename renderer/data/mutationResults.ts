import { parseJsonText } from '../domain/formats/parseJsonText';
import { showErrorToast } from '../ui/toasts/toasts';

/*
 * Helpers for the results of mutations. Use `succeeds` if only success or failure matters: it shows every error to the
 * operator. Use `mutationResult` if a screen handles some errors differently, and check the result with
 * `isMutationSuccess` or `isSaved`.
 */

/**
 * Whether a mutation that returns a plain text has succeeded. Any text other than "SUCCESS" is an error code or
 * message.
 */
export function isMutationSuccess(answer: unknown): boolean {
  return answer === 'SUCCESS';
}

/** Like `isMutationSuccess`, but a save also succeeds if there was nothing to save. */
export function isSaved(answer: unknown): boolean {
  return isMutationSuccess(answer) || answer === 'NothingToSave';
}

/**
 * Like `isMutationSuccess`, but also accepts a positive number of changed participants, which some mutations return.
 */
export function isSuccessfulMutationResult(answer: unknown): boolean {
  if (isMutationSuccess(answer)) return true;
  const isNumeral = typeof answer === 'number' || (typeof answer === 'string' && answer.trim() !== '');
  return isNumeral && Number(answer) > 0 && Number.isFinite(Number(answer));
}

/**
 * Returns the record or list in a JSON result, which may be text or already decoded. Returns null for any other value.
 */
export function parseJsonObject<T extends object>(value: unknown): T | null {
  const decoded = parseJsonText(value);
  return typeof decoded === 'object' ? (decoded as T | null) : null;
}

/**
 * Returns the text result of a mutation. Undefined means that the request failed and the operator has seen the error.
 */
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

/**
 * Returns whether the mutation succeeded. If not, shows the operator its error, or the fallback text if there is none.
 */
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
