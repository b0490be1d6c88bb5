import { useState } from 'react';

/** Whether data is being loaded for the first time. During later refetches, the old data stays visible. */
export function useFirstLoading(isLoading: boolean): boolean {
  const [wasLoaded, setWasLoaded] = useState(!isLoading);
  if (!isLoading && !wasLoaded) setWasLoaded(true);
  return isLoading && !wasLoaded;
}
