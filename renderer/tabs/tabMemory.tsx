import { createContext, useContext, useEffect, useState, type ReactNode, type RefObject } from 'react';

type TabMemory = Map<string, unknown>;

const TabMemoryContext = createContext<TabMemory | null>(null);

/** Stays mounted until the tab is closed, but the screen inside it is unmounted whenever another tab is shown. */
export function TabMemoryProvider({ children }: { children: ReactNode }) {
  const [memory] = useState<TabMemory>(() => new Map());
  return <TabMemoryContext value={memory}>{children}</TabMemoryContext>;
}

/** Works like `useState`, but the value is kept while another tab is shown. */
export function useTabState<T>(name: string, initial: T) {
  const memory = useContext(TabMemoryContext);
  const [value, setValue] = useState(() => (memory?.has(name) ? (memory.get(name) as T) : initial));
  useEffect(() => void memory?.set(name, value), [memory, name, value]);
  return [value, setValue] as const;
}

/** Works like `useTabState`, but changing the value does not render the component again. */
export function useTabRef<T>(name: string, initial: T): RefObject<T> {
  const memory = useContext(TabMemoryContext);
  const [ref] = useState(() => (memory?.get(name) as RefObject<T> | undefined) ?? { current: initial });
  useEffect(() => void memory?.set(name, ref), [memory, name, ref]);
  return ref;
}
