import TrophyIcon from '@mui/icons-material/EmojiEventsRounded';
import RefreshIcon from '@mui/icons-material/RefreshRounded';
import { Box, CircularProgress, IconButton, Tooltip, Typography } from '@mui/material';
import { useTranslation } from 'react-i18next';
import type { ParticipantRankingEntry } from '../../domain/results/rankingEngine';

interface ParticipantDrawerRankingsSectionProps {
  rows: readonly ParticipantRankingEntry[];
  loading: boolean;
  onRefresh: () => void;
}

/** The participant's place in each ranking. */
export function ParticipantDrawerRankingsSection(props: ParticipantDrawerRankingsSectionProps) {
  const { rows, loading, onRefresh } = props;
  const { t } = useTranslation();
  return (
    <Box component="section" sx={{ p: 1.5, border: 1, borderColor: 'divider', borderRadius: 2 }}>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 1, mb: 1 }}>
        <TrophyIcon fontSize="small" color="warning" />
        <Typography variant="subtitle2" component="h3" sx={{ flex: 1 }}>
          {t('Rankings')}
        </Typography>
        <Tooltip title={t('Refresh')}>
          <span>
            <IconButton size="small" aria-label={t('Refresh')} disabled={loading} onClick={onRefresh}>
              {loading ? <CircularProgress size={18} color="inherit" /> : <RefreshIcon fontSize="small" />}
            </IconButton>
          </span>
        </Tooltip>
      </Box>
      {rows.length > 0 ? (
        <Box
          component="ul"
          sx={{
            display: 'grid',
            gap: 1,
            gridTemplateColumns: 'repeat(auto-fill, minmax(138px, 1fr))',
            m: 0,
            p: 0,
            listStyle: 'none',
          }}
        >
          {rows.map((row) => (
            <RankingTile key={row.id || `${row.scope}:${row.value}:${row.label}`} row={row} />
          ))}
        </Box>
      ) : (
        <Typography variant="body2" sx={{ color: 'text.secondary' }}>
          {t(loading ? 'Loading rankings…' : 'No rankings available')}
        </Typography>
      )}
    </Box>
  );
}

function RankingTile({ row }: { row: ParticipantRankingEntry }) {
  const { t } = useTranslation();
  const { label, value, place, total } = row;
  return (
    <Box component="li" sx={{ p: 1, border: 1, borderColor: 'divider', borderRadius: 1, minWidth: 0 }}>
      <Typography variant="caption" noWrap component="div" sx={{ color: 'text.secondary' }}>
        {[t(label), value].filter(Boolean).join(' · ')}
      </Typography>
      <Typography component="span" sx={{ fontWeight: 700 }}>
        {place && place > 0 ? `#${place}` : '—'}
      </Typography>
      {total > 0 && (
        <Typography variant="caption" component="span" sx={{ ml: 0.5, color: 'text.secondary' }}>
          / {total}
        </Typography>
      )}
    </Box>
  );
}
