/*
 * Holds the state of one designer tab and hands it out together with `apply`, which takes steps
 * from the state module. The state starts from the first race, and `load` replaces it when another
 * race is chosen. Refetched checkpoints are merged into the draft by an effect, and a second
 * effect reports unsaved changes to the tab bar's store.
 */
import { useEffect, useMemo, useRef, useState, type Dispatch } from 'react';
import type { Checkpoint, Race } from '../../domain/generated/records';
import { uiOperations, useUiState } from '../../tabs/uiState';
import { buildCourseCheckpointDrafts } from './courseDraft';
import { followCheckpoints, loadCourseDraft, type DesignerState, type Step } from './designerState';

export interface CourseDesignerProps {
  event_token: string;
  tabId: string;
  /** Contains at least one race. */
  races: readonly Race[];
  checkpoints: readonly Checkpoint[];
}

export interface Designer extends CourseDesignerProps {
  race: Race;
  state: DesignerState;
  apply: Dispatch<Step>;
  load: (raceToken: string) => void;
  isActive: boolean;
}

/** The operator's edits are kept when the lists are refetched. */
export function useCourseDesigner(props: CourseDesignerProps): Designer {
  const { tabId, races, checkpoints } = props;
  const [state, apply] = useState(() => loadCourseDraft(races[0], checkpoints, true));
  const raceOf = (raceToken: string) => races.find((race) => race.race_token === raceToken);
  const race = raceOf(state.raceToken);
  // Runs when the selected race has disappeared from the list. Setting state during rendering
  // makes React render again at once, and the first race's token is then found, which ends the
  // repetition. Edits to the missing race are dropped.
  if (!race) apply(loadCourseDraft(races[0], checkpoints, true));

  const stored = useMemo(
    () => (race ? buildCourseCheckpointDrafts(race, checkpoints) : []),
    [race, checkpoints],
  );
  // Keeps the previous stored list, which `followCheckpoints` needs to tell the operator's edits
  // from outside changes. The step receives the old list before the ref is advanced, so this order
  // matters.
  const followed = useRef(stored);
  useEffect(() => {
    apply(followCheckpoints(followed.current, stored));
    followed.current = stored;
  }, [stored]);

  const { dirty } = state;
  useEffect(() => {
    uiOperations.setActiveTabsData({ tabId, values: { hasUnsavedChanges: dirty } });
  }, [tabId, dirty]);

  const isActive = useUiState(({ activeTabs, activeTabIndex }) =>
    activeTabs.some((tab) => tab.tabId === tabId && tab.tabIndex === activeTabIndex),
  );
  // Replaces the whole state, including unsaved edits, and keeps only whether the panel is open.
  // No fit is requested here, unlike at the first load.
  const load = (raceToken: string) =>
    apply(({ isPanelOpen }) => ({ ...loadCourseDraft(raceOf(raceToken), checkpoints), isPanelOpen }));
  return { ...props, race: race ?? races[0]!, state, apply, load, isActive };
}
