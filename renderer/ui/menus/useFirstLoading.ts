import { useState } from 'react';

/** Whether something is loading for the first time: later renewals leave what is shown in place. */
export function useFirstLoading(isLoading: boolean): boolean {
  const [wasLoaded, setWasLoaded] = useState(!isLoading);
  if (!isLoading && !wasLoaded) setWasLoaded(true);
  return isLoading && !wasLoaded;
}
