/*
 * Lists an event's screens and kiosks as links, sorted by `newestScreensFirst`. The screens are
 * loaded first and the races second, since the races only add to the headlines.
 */
import { skipToken, useQuery } from '@apollo/client/react';
import TouchAppRounded from '@mui/icons-material/TouchAppRounded';
import TvRounded from '@mui/icons-material/TvRounded';
import { useTranslation } from 'react-i18next';
import { GetRacesListDocument } from '../../data/generated/graphql';
import { isKioskScreenType } from '../../domain/contracts/screenOptions';
import { newestScreensFirst, screenHeadline } from '../screenNames';
import { screenPath } from '../screenPaths';
import { ScreenMessage } from './ScreenPageFrame';
import { useEventScreens } from './useLocalScreen';

export function ScreensIndex({ eventToken }: { eventToken: string }) {
  const { t } = useTranslation();
  const { screens, loading } = useEventScreens(eventToken);
  // Skipped until the screens are there. The links do not wait for this query: until it answers,
  // the headlines are built with an empty list of races.
  const { data } = useQuery(
    GetRacesListDocument,
    screens ? { variables: { event_token: eventToken, include_all: true } } : skipToken,
  );
  // Missing screens mean loading or failure, whereas an empty list is a valid answer and gets its
  // own text below.
  if (!screens) return <ScreenMessage>{t(loading ? 'Loading...' : 'Not available')}</ScreenMessage>;

  return (
    <main className="screens-index">
      <h1 className="figures">{t('Screens & kiosks')}</h1>
      {screens.length === 0 && <p>{t('No screens or kiosks launched for this event yet.')}</p>}
      {newestScreensFirst(screens).map((screen) => (
        <a key={screen.screen_token} className="panel" href={screenPath(eventToken, screen.screen_token)}>
          {isKioskScreenType(screen.screen_type) ? <TouchAppRounded /> : <TvRounded />}
          {screenHeadline(screen, data?.getRacesList ?? [], t)}
        </a>
      ))}
    </main>
  );
}
