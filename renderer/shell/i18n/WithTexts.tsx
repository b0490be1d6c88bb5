import { use, type ReactNode } from 'react';
import { loadScreenTexts } from './startTranslations';

/** Suspends until the texts of all screens have loaded. */
export function WithTexts({ children }: { children: ReactNode }) {
  use(loadScreenTexts());
  return children;
}
