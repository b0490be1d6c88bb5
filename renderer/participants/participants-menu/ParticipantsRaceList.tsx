/*
 * Lists the races as menu rows with their participant counts, and opens the matching participants
 * tab on a click. The entry whose token is ALL_RACES stands for the whole event and gets a plain
 * MenuRow, while real races get a RaceRow. Both are fed from the same row object.
 */
import GroupsIcon from '@mui/icons-material/GroupsOutlined';
import { List, useTheme } from '@mui/material';
import { useTranslation } from 'react-i18next';
import { pageLocale } from '../../domain/formats/pageLocale';
import type { ParticipantsRegistrationSummary, Race } from '../../domain/generated/records';
import { openAllParticipants, openRaceParticipants } from '../../tabs/openTabs';
import { MenuHint } from '../../ui/menus/MenuHint';
import { MenuRow } from '../../ui/menus/MenuRow';
import { raceIcon } from '../../ui/menus/raceIcon';
import { RaceRow } from '../../ui/menus/RaceRow';
import { ALL_RACES, participantsOfRace, participantsTotal } from './participantsMenuModel';

interface ParticipantsRaceListProps {
  racesList: readonly Race[];
  summaryData: ParticipantsRegistrationSummary | null;
}

export function ParticipantsRaceList({ racesList, summaryData }: ParticipantsRaceListProps) {
  const { t } = useTranslation();
  const theme = useTheme();

  // A null summary also totals 0, so the hint appears for an event without races, without
  // participants or without a summary.
  if (racesList.length === 0 || participantsTotal(summaryData) === 0) {
    return (
      <MenuHint
        icon={GroupsIcon}
        text={t('No participants defined. Import from file or add them manually')}
        helpPage="add-participants"
      />
    );
  }
  return (
    <List disablePadding>
      {racesList.map((race) => {
        const isAll = race.race_token === ALL_RACES;
        // The whole-event entry takes its label from the translations and not from race.name.
        const name = isAll ? t('All') : (race.name ?? '');
        const row = {
          name,
          secondLine: (
            <>
              {participantsOfRace(summaryData, race).toLocaleString(pageLocale())}
              <GroupsIcon sx={{ fontSize: 16 }} titleAccess={t('Participants')} />
            </>
          ),
          onOpen: () => (isAll ? openAllParticipants(t) : openRaceParticipants(race)),
        };
        // Real races leave here. What follows handles only the whole-event entry, which needs its
        // icon, colour and tooltip spelled out.
        if (!isAll) return <RaceRow key={race.race_token} race={race} {...row} />;
        return (
          <MenuRow
            key={race.race_token}
            icon={raceIcon(race.timing_format)}
            iconColor={theme.palette.raceStatusColors.default}
            iconTooltip={t('All races')}
            {...row}
          />
        );
      })}
    </List>
  );
}
