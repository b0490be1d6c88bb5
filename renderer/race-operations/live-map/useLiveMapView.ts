/*
 * Keeps the live map's settings in the values of a tab and hands them out together with the parsed
 * bibs and a function to change them.
 */
import { useMemo } from 'react';
import { useTabValues } from '../../tabs/useTabValues';
import { DISPLAY_MODE_LABELS, parseExtraBibs, type LiveMapDisplayMode } from './liveMapModel';

interface RaceDashboardTabState {
  isLiveMapView: boolean;
  liveMapDisplayMode: LiveMapDisplayMode;
  liveMapSpecificParticipantsInput: string;
}

export type LiveMapView = ReturnType<typeof useLiveMapView>;

/**
 * Kept values may be incomplete or hold an unknown mode, so each one has a fallback. Object.hasOwn
 * accepts just the table's own keys, not inherited names such as toString.
 */
function readRaceDashboardTabState(kept: Partial<RaceDashboardTabState> | undefined): RaceDashboardTabState {
  const { liveMapDisplayMode: mode, liveMapSpecificParticipantsInput: text } = kept ?? {};
  return {
    isLiveMapView: Boolean(kept?.isLiveMapView),
    liveMapDisplayMode: mode && Object.hasOwn(DISPLAY_MODE_LABELS, mode) ? mode : 'head_overall',
    liveMapSpecificParticipantsInput: typeof text === 'string' ? text : '',
  };
}

export function useLiveMapView(tabId: string) {
  const [kept, keep] = useTabValues<{ raceDashboardState: RaceDashboardTabState }>(tabId);
  const state = readRaceDashboardTabState(kept.raceDashboardState);
  const specificParticipantsInput = state.liveMapSpecificParticipantsInput;
  const bibs = useMemo(() => parseExtraBibs(specificParticipantsInput), [specificParticipantsInput]);
  // Writes the whole state, built on the values of this render. Put changes that belong together
  // into one call, because a second call from the same render starts from the same old values.
  const change = (changes: Partial<RaceDashboardTabState>) =>
    keep({ raceDashboardState: { ...state, ...changes } });
  return { ...state, bibs, change };
}
