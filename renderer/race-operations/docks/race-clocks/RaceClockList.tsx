import Box from '@mui/material/Box';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import type { Race } from '../../../domain/generated/records';
import { QuickPassingEntry } from '../../../passings/quick-entry/QuickPassingEntry';
import { useClockNow } from '../../race-clock/useClockNow';
import { RaceClockTile } from './RaceClockTile';

interface RaceClockListProps {
  eventToken: string;
  races: readonly Race[];
  loading: boolean;
  ambient: boolean;
}

export function RaceClockList({ eventToken, races, loading, ambient }: RaceClockListProps) {
  const { t } = useTranslation();
  const now = useClockNow();
  return (
    <>
      <Box
        sx={{
          m: 1,
          mt: 0.5,
          borderRadius: 1,
          bgcolor: 'custom.modalBackground',
          '& .MuiInputBase-root': { px: 0.5, fontSize: 14 },
        }}
      >
        <QuickPassingEntry event_token={eventToken} size="small" layoutVariant="dock" />
      </Box>
      {races.length === 0 && !loading && (
        <Typography variant="body2" sx={{ px: 1, color: 'text.secondary' }}>
          {t('No races processing passings')}
        </Typography>
      )}
      <Stack
        component="ul"
        spacing={0.75}
        sx={{ m: 0, p: 1, pt: 0, listStyle: 'none', overflow: 'hidden auto' }}
      >
        {races.map((race, index) => (
          <RaceClockTile key={race.race_token} race={race} now={now} ambient={ambient} index={index} />
        ))}
      </Stack>
    </>
  );
}
