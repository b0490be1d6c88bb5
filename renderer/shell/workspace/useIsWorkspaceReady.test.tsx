/*
 * Checks that signing out, shown here as an empty event token, hides the workspace but keeps its
 * tabs, and that opening another event clears them.
 */
import { cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, it } from 'vitest';
import { uiStateVar } from '../../data/reactiveVars';
import { uiOperations } from '../../tabs/uiState';
import { useIsWorkspaceReady } from './useIsWorkspaceReady';

afterEach(cleanup);

it('keeps the tabs of an event until another event is opened', () => {
  const openTabs = () => uiStateVar().activeTabs.map((tab) => tab.tabId);
  const { rerender, result } = renderHook(({ event }) => useIsWorkspaceReady(event), {
    initialProps: { event: 'A' },
  });
  expect(result.current).toBe(true);
  uiOperations.createNewTab({ tabId: 'groups', tabLabel: 'Groups', tabType: 'groups' });

  // The empty token must not replace the remembered event, or the return to 'A' would clear the
  // tabs.
  rerender({ event: '' });
  expect(result.current).toBe(false);
  rerender({ event: 'A' });
  expect(openTabs()).toEqual(['groups']);

  rerender({ event: 'B' });
  expect(result.current).toBe(true);
  expect(openTabs()).toEqual([]);
});
