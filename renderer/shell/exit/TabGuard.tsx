/*
 * Asks the operator before a tab with unsaved work is closed or an unsaved course is left. Each
 * operation reads the current tab state, wraps the real action in a `proceed` callback, and either
 * runs it at once or stores it with a question. Accepting a dialog runs the callback, and
 * declining drops it. `closeUnsavedTabs` is also registered with the operator exit guard, so
 * closing the window leads through the same questions.
 */
import { createContext, useContext, useEffect, useMemo, useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { uiStateVar, type WorkspaceTab } from '../../data/reactiveVars';
import { useSaveEventConfiguration } from '../../data/useSaveEventConfiguration';
import { closeParticipantDrawer } from '../../tabs/participantDrawerSlots';
import { TAB_TYPE } from '../../tabs/tabTypes';
import { uiOperations } from '../../tabs/uiState';
import { participantGuardId, useUnsavedParticipantChanges } from '../../tabs/unsavedParticipantChanges';
import { ConfirmationDialog } from '../../ui/dialogs/ConfirmationDialog';
import { useOperatorExitGuard } from './OperatorExitGuard';
import { firstUnsavedTab, hasUnsavedCourse, hasUnsavedParticipant } from './tabGuardModel';

interface TabGuard {
  /** Closes a tab, and asks first if it has unsaved work. `onClosed` is called only if the tab was closed. */
  closeTab: (tab: WorkspaceTab, onClosed?: () => void) => void;
  /** Shows another tab, and asks first if the current tab has an unsaved course. */
  switchTab: (tabIndex: string) => void;
  /**
   * Asks about each tab with unsaved work, and closes it. If the operator keeps a tab open, `onClosed` is not called.
   */
  closeUnsavedTabs: (onClosed: () => void) => void;
  /** The tab whose course the operator has just discarded. Its screen must unmount. */
  discardedTab: WorkspaceTab | null;
}

interface Question {
  tab: WorkspaceTab;
  /**
   * Carries out the postponed action. It is dropped, not called, if the operator declines.
   */
  proceed: () => void;
}

const TabGuardContext = createContext<TabGuard | null>(null);

export function useTabGuard(): TabGuard {
  const guard = useContext(TabGuardContext);
  if (!guard) throw new Error('useTabGuard must be used within a TabGuardProvider');
  return guard;
}

export function TabGuardProvider({ event_token, children }: { event_token: string; children: ReactNode }) {
  const participantChanges = useUnsavedParticipantChanges();
  const [guideQuestion, setGuideQuestion] = useState<Question | null>(null);
  const [courseQuestion, setCourseQuestion] = useState<Question | null>(null);
  const [discardedTab, setDiscardedTab] = useState<WorkspaceTab | null>(null);

  // The flag for unsaved changes is cleared only after the course designer has unmounted. Until then, the course
  // designer would set it again.
  useEffect(() => {
    if (!discardedTab) return;
    uiOperations.setActiveTabsData({ tabId: discardedTab.tabId, values: { hasUnsavedChanges: false } });
    setDiscardedTab(null);
  }, [discardedTab]);

  const guard = useMemo(() => {
    // The checks run in order: the guide asks even without unsaved work, then an unsaved course
    // asks, and then participant tabs are handed to `participantChanges`. All other tabs close at
    // once.
    function closeTab(tab: WorkspaceTab, onClosed?: () => void): void {
      const proceed = () => {
        uiOperations.closeTab(tab.tabIndex);
        onClosed?.();
      };
      if (tab.tabType === TAB_TYPE.WELCOME_GUIDE) return setGuideQuestion({ tab, proceed });
      if (hasUnsavedCourse(uiStateVar(), tab)) return setCourseQuestion({ tab, proceed });
      if (tab.tabType !== TAB_TYPE.EDIT_PARTICIPANT || !participantChanges) return proceed();

      const dirty = hasUnsavedParticipant(uiStateVar(), tab);
      // Brings the unsaved participant to the front, so that the operator sees the tab in
      // question.
      if (dirty) uiOperations.changeActiveTabIndex(tab.tabIndex);
      participantChanges.requestClose(participantGuardId(event_token, tab.tabId), proceed, dirty);
    }

    function switchTab(tabIndex: string): void {
      const { activeTabs, activeTabIndex } = uiStateVar();
      if (tabIndex === activeTabIndex) return;

      const shown = activeTabs.find((tab) => tab.tabIndex === activeTabIndex);
      const proceed = () => uiOperations.changeActiveTabIndex(tabIndex);
      // Only an unsaved course makes switching ask. Unsaved participant changes do not hold the
      // operator on the tab.
      if (!shown || !hasUnsavedCourse(uiStateVar(), shown)) return proceed();

      setCourseQuestion({
        tab: shown,
        proceed: () => {
          // The tab stays in the workspace here, so its unsaved flag must be cleared separately.
          // `discardedTab` makes its screen unmount, and the effect above then resets the flag.
          setDiscardedTab(shown);
          proceed();
        },
      });
    }

    // Works through the tabs one at a time, reading the state afresh on each pass. With unsaved
    // tabs A and B, closing A calls this function again, which finds B; the pass after B finds
    // none and closes the participant drawer, which receives `onClosed`. If the operator keeps A,
    // its `proceed` does not run and the chain ends there. A closed tab must no longer count as
    // unsaved, or the chain would not end.
    function closeUnsavedTabs(onClosed: () => void): void {
      const unsaved = firstUnsavedTab(uiStateVar());
      if (!unsaved) return closeParticipantDrawer(onClosed);
      closeTab(unsaved, () => closeUnsavedTabs(onClosed));
    }

    return { closeTab, switchTab, closeUnsavedTabs };
  }, [event_token, participantChanges]);

  const { guardUnsavedWork } = useOperatorExitGuard();
  // Returns the cleanup function of `guardUnsavedWork`, so after unmounting, a close request no
  // longer waits for tabs that are gone.
  useEffect(() => guardUnsavedWork(guard.closeUnsavedTabs), [guardUnsavedWork, guard]);

  // `discardedTab` is added outside the `guard` memo, so that a change to it does not register the
  // unsaved-work question again.
  const value = useMemo(() => ({ ...guard, discardedTab }), [guard, discardedTab]);
  return (
    <TabGuardContext value={value}>
      {children}
      <GuideQuestion
        event_token={event_token}
        question={guideQuestion}
        onAnswered={() => setGuideQuestion(null)}
      />
      <CourseQuestion question={courseQuestion} onAnswered={() => setCourseQuestion(null)} />
    </TabGuardContext>
  );
}

interface QuestionProps {
  question: Question | null;
  onAnswered: () => void;
}

function CourseQuestion({ question, onAnswered }: QuestionProps) {
  const { t } = useTranslation();
  return (
    <ConfirmationDialog
      open={question !== null}
      title={question?.tab.tabLabel || t('Course Designer')}
      description={t(
        'This course has unsaved changes. If you continue, your draft route and checkpoint placement updates will be discarded.',
      )}
      acceptLabel="Discard changes"
      cancelLabel="Keep editing"
      handleClose={onAnswered}
      handleAccept={() => {
        // The question must be cleared before `proceed` runs. While several tabs are being closed,
        // `proceed` can store the next course question in the same state, and clearing afterwards
        // would wipe it out.
        onAnswered();
        question?.proceed();
      }}
    />
  );
}

/** After the operator has closed the guide, it no longer opens automatically for this event. */
function GuideQuestion({ event_token, question, onAnswered }: QuestionProps & { event_token: string }) {
  const { t } = useTranslation();
  const { save, saving } = useSaveEventConfiguration();

  async function dismissGuide(): Promise<void> {
    // If the save does not succeed, the tab and the question both stay open, so the operator can
    // try again or cancel.
    if (event_token && !(await save(event_token, { welcome_guide: { dismissed: true } }))) return;
    question?.proceed();
    onAnswered();
  }

  return (
    <ConfirmationDialog
      open={question !== null}
      isLoading={saving}
      title={question?.tab.tabLabel || t('Welcome Guide')}
      description={t(
        'If you close this guide, it will stop opening for this event. You can keep it open as a reference until the setup is ready.',
      )}
      acceptLabel="Close guide, I'm experienced"
      cancelLabel="Keep it open"
      handleClose={onAnswered}
      handleAccept={() => void dismissGuide()}
    />
  );
}
