/*
 * Takes its whole state from `useCloudScreen` and chooses between a notice that cloud access is
 * off, the lock form and the screen itself. The frame receives the lock form and the content
 * together, so unlocking only removes the form. The content needs a screen record and usually a
 * view; without them it gives way to an explanation.
 */
import { useTranslation } from 'react-i18next';
import { isShownInCloud } from '../../domain/contracts/screenOptions';
import { lazyComponent } from '../../ui/lazyComponent';
import { ConnectionNotice } from '../page/ConnectionNotice';
import { ScreenLockOverlay } from '../page/ScreenLockOverlay';
import { ScreenMessage, ScreenPageFrame } from '../page/ScreenPageFrame';
import { screenComponentOf } from '../screenComponents';
import { useCloudScreen } from './useCloudScreen';
import { UNABLE_TO_LOAD } from './useCloudSnapshot';

const CloudLastArrivalsBoard = lazyComponent(
  () => import('./CloudLastArrivalsBoard'),
  'CloudLastArrivalsBoard',
);

interface CloudScreenPageProps {
  eventToken: string;
  screenToken: string;
}

type ContentProps = CloudScreenPageProps & { cloud: ReturnType<typeof useCloudScreen> };

/** Shows a screen or kiosk on the public website, with data that the race laptop sends to the cloud. */
export function CloudScreenPage(tokens: CloudScreenPageProps) {
  const cloud = useCloudScreen(tokens.eventToken, tokens.screenToken);
  const { listed, screen, lock } = cloud;
  // Checked before the lock, so nobody is asked for a code that opens nothing. The public list
  // entry is enough for this, and while the list is loading the page goes on to the lock form.
  if (listed && !isShownInCloud(listed)) {
    return <ScreenMessage>Cloud access is disabled for this kiosk.</ScreenMessage>;
  }

  // During the search only the button text reports progress. Once the search has ended without a
  // screen, the form stays disabled and contains the reason, with a retry button after a failure.
  const lockForm = lock.isLocked && (
    <ScreenLockOverlay
      screenType={screen?.screen_type}
      screenToken={tokens.screenToken}
      error={lock.error}
      isDisabled={!screen}
      buttonText={!screen && cloud.isLookingUp ? 'Loading screen...' : undefined}
      onSubmit={lock.submit}
      onType={lock.clearError}
    >
      {!screen && !cloud.isLookingUp && <MissingContent cloud={cloud} />}
    </ScreenLockOverlay>
  );
  return (
    <ScreenPageFrame lock={lockForm}>
      <Content {...tokens} cloud={cloud} />
    </ScreenPageFrame>
  );
}

function Content({ eventToken, screenToken, cloud }: ContentProps) {
  const { screen, view, isBibCheck } = cloud;
  // A bib-check kiosk has no view, because it looks up one participant at a time, so its record
  // alone is enough.
  if (!screen || !(view || isBibCheck)) {
    return (
      <ScreenMessage>{screen || cloud.isPending ? <MissingContent cloud={cloud} /> : null}</ScreenMessage>
    );
  }
  if (screen.screen_type === 'race-progress') {
    return <ScreenMessage>Race progress screens are not enabled.</ScreenMessage>;
  }
  const Screen = screenComponentOf(screen) ?? CloudLastArrivalsBoard;
  return (
    <>
      <Screen
        cloudMode
        eventToken={eventToken}
        screenSlug={screenToken}
        screenConfig={screen}
        snapshotView={view}
        snapshotEvent={cloud.event}
        lookupRegistration={cloud.lookupRegistration}
      />
      {cloud.isDisconnected && <ConnectionNotice since={cloud.staleSince ?? undefined} />}
    </>
  );
}

/** If the screen does not exist, the lock form covers the page, so the lock form contains the explanation too. */
function MissingContent({ cloud }: Pick<ContentProps, 'cloud'>) {
  const { t } = useTranslation();
  // Pending comes before the failure, so a repeated list request replaces the error and its button
  // with the loading text until the answer arrives.
  if (cloud.isPending) return <p>{t('Loading screen...')}</p>;
  // Without a failure, a known screen lacks only its view, while an unknown one was absent from
  // the list.
  if (!cloud.hasFailed) {
    const waiting = t('Waiting for the screen snapshot. Keep TVK open and connected.');
    return <p>{cloud.screen ? waiting : t('Screen not found')}</p>;
  }
  return (
    <>
      <p>{t(UNABLE_TO_LOAD)}</p>
      <button type="button" className="big-button" onClick={cloud.retry}>
        {t('Retry')}
      </button>
    </>
  );
}
