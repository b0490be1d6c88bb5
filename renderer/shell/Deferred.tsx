import { Suspense, useEffect, useState, type ReactNode } from 'react';
import { afterFirstScreen } from '../ui/afterFirstScreen';
import { WithTexts } from './i18n/WithTexts';

let isFirstScreenShown = false;

/** Delays a lazily loaded component until the first screen is visible. */
export function Deferred({ placeholder = null, children }: { placeholder?: ReactNode; children: ReactNode }) {
  const [isDue, setDue] = useState(isFirstScreenShown);
  useEffect(() => {
    if (isDue) return;
    afterFirstScreen(() => {
      isFirstScreenShown = true;
      setDue(true);
    });
  }, [isDue]);
  if (!isDue) return placeholder;
  return (
    <Suspense fallback={placeholder}>
      <WithTexts>{children}</WithTexts>
    </Suspense>
  );
}
