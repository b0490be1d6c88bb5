import { useState } from 'react';

/** Whether data is loading for the first time. Later refetches keep the shown data in place. */
export function useFirstLoading(isLoading: boolean): boolean {
  const [wasLoaded, setWasLoaded] = useState(!isLoading);
  if (!isLoading && !wasLoaded) setWasLoaded(true);
  return isLoading && !wasLoaded;
}
