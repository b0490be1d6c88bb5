import TrophyIcon from '@mui/icons-material/EmojiEvents';
import FinishIcon from '@mui/icons-material/SportsScore';
import List from '@mui/material/List';
import { useTranslation } from 'react-i18next';
import { GetRacesListDocument } from '../../data/generated/graphql';
import { pageLocale } from '../../domain/formats/pageLocale';
import { useEventRaces } from '../../domain/stores/useEventData';
import { openRaceResults } from '../../tabs/openTabs';
import { MenuFailure } from '../../ui/menus/MenuFailure';
import { MenuHint } from '../../ui/menus/MenuHint';
import { MenuLoadingPlaceholder } from '../../ui/menus/MenuLoadingPlaceholder';
import { RaceRow } from '../../ui/menus/RaceRow';
import { useFirstLoading } from '../../ui/menus/useFirstLoading';
import { useFinishersCounts } from './useFinishersCounts';

export function ResultsMenu({ event_token }: { event_token: string }) {
  const { t } = useTranslation();
  const { races: allRaces, loading, error } = useEventRaces(event_token);
  const races = allRaces.filter((race) => race.race_token !== 'all');
  const finishersOf = useFinishersCounts(event_token);
  const isLoading = useFirstLoading(races.length === 0 && loading);

  if (isLoading) return <MenuLoadingPlaceholder />;
  if (races.length === 0 && error) return <MenuFailure queries={[GetRacesListDocument]} />;
  if (races.length === 0) {
    return (
      <MenuHint
        icon={TrophyIcon}
        text={t('No races to show results. Create a race first')}
        helpPage="create-races"
      />
    );
  }
  return (
    <List disablePadding sx={{ maxWidth: 360 }}>
      {races.map((race) => (
        <RaceRow
          key={race.race_token}
          race={race}
          secondLine={
            <>
              <FinishIcon sx={{ fontSize: 16 }} titleAccess={t('Finishers')} />
              <strong>{finishersOf(race.race_token).toLocaleString(pageLocale())}</strong>
            </>
          }
          onOpen={() => openRaceResults(race)}
        />
      ))}
    </List>
  );
}
