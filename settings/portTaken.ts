/** Windows denies the ports that it keeps for other programs, as if they needed a right. */
export const isPortTaken = (error: unknown): boolean =>
  ['EADDRINUSE', 'EACCES'].includes((error as NodeJS.ErrnoException).code ?? '');
