/** Await this between the steps of a long-running task, so that new readings are not delayed. */
export const yieldToReadings = (): Promise<void> => new Promise((resolve) => setImmediate(resolve));
