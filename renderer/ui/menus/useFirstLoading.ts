import { useState } from 'react';

/** False during later refetches, because the old data stays visible. */
export function useFirstLoading(isLoading: boolean): boolean {
  const [wasLoaded, setWasLoaded] = useState(!isLoading);
  if (!isLoading && !wasLoaded) setWasLoaded(true);
  return isLoading && !wasLoaded;
}
