interface ErrorLike {
  errors?: readonly { message?: string }[];
  message?: unknown;
}

/** Returns the message of an error or response unchanged, because callers look for error codes in it. */
export function errorMessage(error: unknown): string {
  if (typeof error === 'string') return error;
  const { errors, message } = (error ?? {}) as ErrorLike;
  return String(errors?.[0]?.message ?? message ?? '');
}
