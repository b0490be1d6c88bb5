/** Always in English, like the public page and the live screens. */
export const lapsText = (laps: number | string): string => `${laps} ${Number(laps) === 1 ? 'lap' : 'laps'}`;
