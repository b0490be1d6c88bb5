import { sanitizeConsumerName } from '../results/resultRows';

const FRAMES_OF_LIBRARIES = ['useMemo', 'mountMemo', 'updateMemo', 'renderWithHooks', 'Object.', 'Module.'];

/** Finds the name of the component that called a hook, from the call stack. */
export function inferHookConsumerName(hookName: string): string {
  const skipped = [hookName, 'inferHookConsumerName', ...FRAMES_OF_LIBRARIES];
  const frames = new Error().stack?.split('\n').slice(1) ?? [];
  const caller = frames.find((frame) => !skipped.some((text) => frame.includes(text)));
  return sanitizeConsumerName(/at (\S+) \(/.exec(caller ?? '')?.[1]);
}
