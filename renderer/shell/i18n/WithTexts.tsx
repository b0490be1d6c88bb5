import { use, type ReactNode } from 'react';
import { addTextsOfScreens } from './startTranslations';

/** Suspends until the texts of all screens have loaded. */
export function WithTexts({ children }: { children: ReactNode }) {
  use(addTextsOfScreens());
  return children;
}
