/*
 * Connects the open event to the follower that suits the build, and renders nothing. Reports from
 * screens arrive as window events and go to the follower, which publishes notices. A change of
 * client or event replaces the follower and its notices together.
 */
import { useApolloClient } from '@apollo/client/react';
import i18next from 'i18next';
import { useLayoutEffect } from 'react';
import { isDesktopApp } from '../../runMode';
import {
  LOCAL_STATUS_EVENT,
  sendWaitingReport,
  type EventDataPreparationLocalStatus,
} from '../eventDataPreparation';
import { CloudPreparation } from './CloudPreparation';
import { LocalPreparation } from './LocalPreparation';
import { PreparationNotices } from './PreparationNotices';

export function EventDataPreparationWatcher({ eventToken = null }: { eventToken?: string | null }) {
  const client = useApolloClient();

  // A layout effect runs before the effects of the screens, which may report work immediately.
  useLayoutEffect(() => {
    if (!eventToken) return;
    const notices = new PreparationNotices(eventToken);
    const follower = new (isDesktopApp ? LocalPreparation : CloudPreparation)(client, notices);
    // Kept in a constant because i18next.off needs the same function that was registered.
    const republish = () => follower.republish();
    const takeReport = (event: Event) => {
      const { detail } = event as CustomEvent<EventDataPreparationLocalStatus>;
      // The window event is shared, so reports about other events have to be filtered out.
      if (detail.eventToken === eventToken) follower.handleLocalReport(detail.status);
    };

    window.addEventListener(LOCAL_STATUS_EVENT, takeReport);
    i18next.on('languageChanged', republish);
    // Comes after addEventListener, since a window event does not reach listeners that are added
    // later.
    sendWaitingReport(eventToken);
    return () => {
      window.removeEventListener(LOCAL_STATUS_EVENT, takeReport);
      i18next.off('languageChanged', republish);
      follower.stop();
      notices.stop();
    };
  }, [client, eventToken]);

  return null;
}
