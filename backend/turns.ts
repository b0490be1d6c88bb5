/** For long work in steps: new readings get their turn in between. */
export const letReadingsIn = (): Promise<void> => new Promise((resolve) => setImmediate(resolve));
