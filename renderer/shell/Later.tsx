import { Suspense, useEffect, useState, type ReactNode } from 'react';
import { afterFirstScreen } from '../ui/afterFirstScreen';
import { WithTexts } from './i18n/WithTexts';

let isFirstScreenShown = false;

/** Holds back a lazily loaded part of the first screen that nobody waits for, until the rest is on the screen. */
export function Later({ placeholder = null, children }: { placeholder?: ReactNode; children: ReactNode }) {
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
