/** Call this between the steps of long work, so that new readings are not delayed. */
export const yieldToReadings = (): Promise<void> => new Promise((resolve) => setImmediate(resolve));
