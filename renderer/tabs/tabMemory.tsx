import { createContext, useContext, useEffect, useState, type ReactNode, type RefObject } from 'react';

/** What the screen of a tab knew when another tab was shown. */
type TabMemory = Map<string, unknown>;

const TabMemoryContext = createContext<TabMemory | null>(null);

/** Stays on the page as long as its tab is open; the screen below it comes and goes. */
export function TabMemoryProvider({ children }: { children: ReactNode }) {
  const [memory] = useState<TabMemory>(() => new Map());
  return <TabMemoryContext value={memory}>{children}</TabMemoryContext>;
}

/** State that the operator finds again on coming back to the tab. Outside of tabs it is plain state. */
export function useTabState<T>(name: string, initial: T) {
  const memory = useContext(TabMemoryContext);
  const [value, setValue] = useState(() => (memory?.has(name) ? (memory.get(name) as T) : initial));
  useEffect(() => void memory?.set(name, value), [memory, name, value]);
  return [value, setValue] as const;
}

/** The same for what no part of the screen is drawn from. */
export function useTabRef<T>(name: string, initial: T): RefObject<T> {
  const memory = useContext(TabMemoryContext);
  const [ref] = useState(() => (memory?.get(name) as RefObject<T> | undefined) ?? { current: initial });
  useEffect(() => void memory?.set(name, ref), [memory, name, ref]);
  return ref;
}
