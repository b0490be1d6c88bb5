import { use, type ReactNode } from 'react';
import { addTextsOfScreens } from './startTranslations';

/** Suspends until the texts of everything behind the first screen are there. */
export function WithTexts({ children }: { children: ReactNode }) {
  use(addTextsOfScreens());
  return children;
}
