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
  if (typeof value !== 'string') return isObject(value) ? (value as T) : null;
  try {
    const decoded: unknown = JSON.parse(value);
    return isObject(decoded) ? (decoded as T) : null;
  } catch {
    return null;
  }
}

function isObject(value: unknown): value is object {
  return typeof value === 'object' && value !== null;
}
