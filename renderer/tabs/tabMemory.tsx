import { createContext, useContext, useEffect, useState, type ReactNode, type RefObject } from 'react';

/** State that a tab's screen keeps while another tab is shown. */
type TabMemory = Map<string, unknown>;

const TabMemoryContext = createContext<TabMemory | null>(null);

/** Stays mounted while its tab is open. The screen inside it is unmounted whenever another tab is shown. */
export function TabMemoryProvider({ children }: { children: ReactNode }) {
  const [memory] = useState<TabMemory>(() => new Map());
  return <TabMemoryContext value={memory}>{children}</TabMemoryContext>;
}

/** Like `useState`, but keeps its value while another tab is shown. Outside of tabs it is plain state. */
export function useTabState<T>(name: string, initial: T) {
  const memory = useContext(TabMemoryContext);
  const [value, setValue] = useState(() => (memory?.has(name) ? (memory.get(name) as T) : initial));
  useEffect(() => void memory?.set(name, value), [memory, name, value]);
  return [value, setValue] as const;
}

/** Like `useTabState`, for a value that does not affect what is rendered. */
export function useTabRef<T>(name: string, initial: T): RefObject<T> {
  const memory = useContext(TabMemoryContext);
  const [ref] = useState(() => (memory?.get(name) as RefObject<T> | undefined) ?? { current: initial });
  useEffect(() => void memory?.set(name, ref), [memory, name, ref]);
  return ref;
}
