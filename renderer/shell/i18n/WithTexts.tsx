import { use, type ReactNode } from 'react';
import { loadScreenTexts } from './startTranslations';

export function WithTexts({ children }: { children: ReactNode }) {
  use(loadScreenTexts());
  return children;
}
