/** Windows reports a port that it reserves for other programs as a missing permission. */
export const isPortTaken = (error: unknown): boolean =>
  ['EADDRINUSE', 'EACCES'].includes((error as NodeJS.ErrnoException).code ?? '');
