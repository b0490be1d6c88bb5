/*
 * Bundles what has to happen when an event is opened: outdated tabs are dropped, the visit is
 * recorded, the backend is asked to prepare the dashboards, and the welcome guide may open. It
 * also leaves the event when a deletion turns out to concern it. The parts share no local state
 * and meet only in the UI state. The cleanup effect is declared first, so it runs before the guide
 * looks for an open tab.
 */
import { useApolloClient } from '@apollo/client/react';
import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration, type EventConfig } from '../../data/AppConfigurationProvider';
import {
  GetCompanyEventsDocument,
  PrewarmEventCompactStateDocument,
  WatchEventDocument,
} from '../../data/generated/graphql';
import { useEventListChanges } from '../../data/live/useEventListChanges';
import { credentialsVar, uiStateVar } from '../../data/reactiveVars';
import { isDesktopApp } from '../../data/runMode';
import { accessMetadata } from '../../data/session/accessMetadata';
import { switchToEvent } from '../../event-design/danger-zone/switchToEvent';
import { openWelcomeGuide } from '../../tabs/openTabs';
import { TAB_TYPE } from '../../tabs/tabTypes';
import { showInfoToast } from '../../ui/toasts/toasts';
import { withoutRetiredTabs } from './retiredTabs';

/**
 * In milliseconds. An event that is left sooner causes no preparation request.
 */
const PREWARM_DELAY = 250;

export function useEventOpening(eventToken: string, event: EventConfig | null): void {
  useEffect(() => {
    const state = uiStateVar();
    const cleaned = withoutRetiredTabs(state);
    // `withoutRetiredTabs` returns the same object if nothing was removed, so the state is written
    // only after a real change.
    if (cleaned !== state) uiStateVar(cleaned);
  }, [eventToken]);

  useVisitRecord(eventToken);
  usePrewarm(event?.event_token);
  useWelcomeGuide(event);
  useLeavingWhenDeleted(eventToken);
}

function useLeavingWhenDeleted(eventToken: string): void {
  const client = useApolloClient();
  // The change notice does not tell which event was deleted, so the list is loaded again, past the
  // cache, and searched for the open one.
  async function leaveIfDeleted(): Promise<void> {
    const variables = { company_api_token: credentialsVar().companyApiToken };
    const { data } = await client.query({
      query: GetCompanyEventsDocument,
      variables,
      fetchPolicy: 'no-cache',
    });
    // Only a loaded list without the event counts as a deletion. If the list is missing, the
    // expression is undefined and the operator stays. An empty list gives `false` and leads to
    // leaving.
    if (data?.getCompanyEvents?.some((event) => event.event_token === eventToken) !== false) return;
    showInfoToast('Event deleted!');
    await switchToEvent(null);
  }
  useEventListChanges((action) => {
    if (action === 'delete') leaveIfDeleted().catch(() => {});
  });
}

function useVisitRecord(event_token: string): void {
  const client = useApolloClient();
  const { appVersion } = useAppConfiguration();
  useEffect(() => {
    // The version may still be empty at the first render. The effect runs again once it is there.
    if (!event_token || !appVersion) return;
    const variables = { event_token, metadata: accessMetadata(appVersion) };
    // A failed record is ignored, because the operator can work without it.
    client.mutate({ mutation: WatchEventDocument, variables }).catch(() => {});
  }, [client, event_token, appVersion]);
}

/** Lets the backend prepare the event's dashboards before the operator opens one. */
function usePrewarm(event_token: string | null | undefined): void {
  const client = useApolloClient();
  // Remembers the last event a preparation was scheduled for, so that a later run of the effect
  // with the same token does not schedule another.
  const prewarmedEvent = useRef<string>(undefined);
  useEffect(() => {
    if (!isDesktopApp || !event_token || prewarmedEvent.current === event_token) return;
    prewarmedEvent.current = event_token;
    const timer = setTimeout(() => {
      client
        .query({
          query: PrewarmEventCompactStateDocument,
          variables: { event_token, wait: false },
          fetchPolicy: 'network-only',
        })
        .catch((error: unknown) => {
          console.error('[MainSection] Failed to prewarm event compact state', error);
        });
    }, PREWARM_DELAY);
    // Runs on unmount and before another event is handled, so a pending request for the previous
    // event is not sent.
    return () => clearTimeout(timer);
  }, [client, event_token]);
}

/** Opens the guide automatically until the operator has closed it for this event. */
function useWelcomeGuide(event: EventConfig | null): void {
  const { t } = useTranslation();
  // Compared with `false` on purpose: a missing event, a missing guide record and `null` all mean
  // that the guide stays closed.
  const isGuideWanted = event?.welcome_guide?.dismissed === false;
  useEffect(() => {
    // The effect also runs for a new event object or another language, when the guide may already
    // be open.
    const isOpen = uiStateVar().activeTabs.some((tab) => tab.tabType === TAB_TYPE.WELCOME_GUIDE);
    if (!isGuideWanted || isOpen) return;
    openWelcomeGuide(t);
  }, [isGuideWanted, event, t]);
}
