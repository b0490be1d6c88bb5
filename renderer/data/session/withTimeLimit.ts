/** Rejects after the time limit. The work itself continues. */
export async function withTimeLimit<T>(
  work: Promise<T>,
  milliseconds: number,
  message = 'No answer in time',
): Promise<T> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const limit = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error(message)), milliseconds);
  });
  try {
    return await Promise.race([work, limit]);
  } finally {
    clearTimeout(timer);
  }
}
