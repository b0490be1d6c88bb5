interface ErrorLike {
  errors?: readonly { message?: string }[];
  message?: unknown;
}

/** What an error or an answer says, as it came: codes are told by it. */
export function errorMessage(error: unknown): string {
  if (typeof error === 'string') return error;
  const { errors, message } = (error ?? {}) as ErrorLike;
  return String(errors?.[0]?.message ?? message ?? '');
}
