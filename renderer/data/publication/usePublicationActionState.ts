/*
 * Combines two independent locks into the state of one button: a cooldown after a manual click,
 * and a publication that the backend runs by itself. The cooldown lives in React state and in
 * `localStorage`, so a remounted button picks it up again, while the automatic lock comes from a
 * query polled each second. When both apply, the reason shown is the automatic one, although the
 * cooldown label is still returned.
 */
import { skipToken, useQuery } from '@apollo/client/react';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../AppConfigurationProvider';
import { GetAutoPublicationStatusDocument } from '../generated/graphql';
import { isDesktopApp } from '../runMode';
import {
  cooldownKey,
  formatCooldown,
  readCooldownEnd,
  storeCooldown,
  type PublicationTarget,
} from './publicationCooldown';

/** The state of a manual "Publish" button: cooling down, locked by an automatic publication, or ready. */
export function usePublicationActionState(target: PublicationTarget) {
  const { t } = useTranslation();
  const { eventConfig } = useAppConfiguration();
  const automatic = eventConfig?.publication_auto_update;
  // Needs both the general switch and the switch for this domain. Without both, the status query
  // is skipped and only the cooldown can disable the button.
  const autoEnabled = isDesktopApp && automatic?.enabled === true && automatic[target.domain] === true;

  const isAutoPublishing = useIsAutoPublishing(target, autoEnabled);
  const { remaining, beginManualCooldown } = useCooldown(cooldownKey(target));
  const cooldownLabel = remaining > 0 ? formatCooldown(remaining) : null;

  let disabledReason: string | null = null;
  if (isAutoPublishing) disabledReason = t('Automatic publication in progress');
  else if (cooldownLabel)
    disabledReason = t('Publication button re-arming in {{time}}', { time: cooldownLabel });

  return {
    autoEnabled,
    compact: autoEnabled && cooldownLabel === null,
    disabled: isAutoPublishing || cooldownLabel !== null,
    disabledReason,
    cooldownLabel,
    beginManualCooldown,
  };
}

function useIsAutoPublishing({ eventToken, domain }: PublicationTarget, autoEnabled: boolean): boolean {
  const { data } = useQuery(
    GetAutoPublicationStatusDocument,
    autoEnabled && eventToken
      ? {
          variables: { event_token: eventToken },
          fetchPolicy: 'network-only',
          pollInterval: 1000,
          notifyOnNetworkStatusChange: false,
        }
      : skipToken,
  );
  const runtime = data?.getAutoPublicationStatus?.[domain];
  const source = runtime?.current_publish_source?.toUpperCase();
  // A running publication with any other source does not lock the button.
  return autoEnabled && runtime?.is_publishing === true && source === 'AUTO';
}

function useCooldown(key: string) {
  const [cooldown, setCooldown] = useState(() => cooldownOf(key));
  // Setting state during render makes React render again at once, so a changed target never shows
  // the cooldown of the previous one.
  if (cooldown.key !== key) setCooldown(cooldownOf(key));

  // `now` is the time of the last tick, not of this render. The remainder therefore moves only
  // when the interval, a click or a new key updates the state.
  const remaining = cooldown.end === null ? 0 : Math.max(0, cooldown.end - cooldown.now);
  const isRunning = remaining > 0;
  const isOver = cooldown.end !== null && !isRunning;

  // Depends on `isRunning` rather than on `remaining`, so one interval lasts for the whole
  // cooldown instead of being replaced at every tick.
  useEffect(() => {
    if (!isRunning) return;
    const timer = setInterval(() => setCooldown((last) => ({ ...last, now: Date.now() })), 1000);
    return () => clearInterval(timer);
  }, [isRunning]);

  // Also clears an end that had already passed when the button was mounted.
  useEffect(() => {
    if (isOver) localStorage.removeItem(key);
  }, [isOver, key]);

  function beginManualCooldown(): void {
    const now = Date.now();
    setCooldown({ key, now, end: storeCooldown(key, now) });
  }

  return { remaining, beginManualCooldown };
}

function cooldownOf(key: string) {
  return { key, now: Date.now(), end: readCooldownEnd(key) };
}
