import { showErrorToast } from '../ui/toasts/toasts';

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
