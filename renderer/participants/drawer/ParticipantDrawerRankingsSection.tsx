/*
 * Lists a participant's rankings as a grid of tiles, under a title with a refresh button. The rows
 * come ready from the parent and keep their order; nothing is ranked or sorted here. While
 * loading, the button is disabled and shows a spinner, but rows that are already there stay
 * visible.
 */
import TrophyIcon from '@mui/icons-material/EmojiEventsRounded';
import RefreshIcon from '@mui/icons-material/RefreshRounded';
import { Box, CircularProgress, IconButton, Tooltip, Typography } from '@mui/material';
import { useTranslation } from 'react-i18next';
import type { ParticipantRankingEntry } from '../../domain/results/rankingEngine';
import { SectionCard } from '../detail-sections/SectionCard';

interface ParticipantDrawerRankingsSectionProps {
  /**
   * Each `id` must be unique, since it is the tile's React key. An empty list shows a text that
   * depends on `loading`.
   */
  rows: readonly ParticipantRankingEntry[];
  loading: boolean;
  onRefresh: () => void;
}

/**
 * The button sits in a span because a disabled button fires no pointer events, and the tooltip
 * would then not appear while loading.
 */
export function ParticipantDrawerRankingsSection(props: ParticipantDrawerRankingsSectionProps) {
  const { rows, loading, onRefresh } = props;
  const { t } = useTranslation();
  return (
    <SectionCard
      outlined
      title={t('Rankings')}
      titleContent={
        <>
          <TrophyIcon fontSize="small" color="warning" />
          <Tooltip title={t('Refresh')}>
            <Box component="span" sx={{ ml: 'auto' }}>
              <IconButton size="small" aria-label={t('Refresh')} disabled={loading} onClick={onRefresh}>
                {loading ? <CircularProgress size={18} color="inherit" /> : <RefreshIcon fontSize="small" />}
              </IconButton>
            </Box>
          </Tooltip>
        </>
      }
    >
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
            <RankingTile key={row.id} row={row} />
          ))}
        </Box>
      ) : (
        <Typography variant="body2" sx={{ color: 'text.secondary' }}>
          {t(loading ? 'Loading rankings…' : 'No rankings available')}
        </Typography>
      )}
    </SectionCard>
  );
}

/**
 * A label "Category" with value "M40", place 3 and total 25 reads "Category · M40" above "#3 /
 * 25". If the value equals the label or is empty, the label stands alone. A place of 0 gives a
 * dash, and a total of 0 leaves out the slash and the number.
 */
function RankingTile({ row }: { row: ParticipantRankingEntry }) {
  const { t } = useTranslation();
  const { label, value, place, total } = row;
  return (
    <Box component="li" sx={{ p: 1, border: 1, borderColor: 'divider', borderRadius: 1, minWidth: 0 }}>
      <Typography variant="caption" noWrap component="div" sx={{ color: 'text.secondary' }}>
        {[t(label), value !== label && value].filter(Boolean).join(' · ')}
      </Typography>
      <Typography component="span" sx={{ fontWeight: 700 }}>
        {place > 0 ? `#${place}` : '—'}
      </Typography>
      {total > 0 && (
        <Typography variant="caption" component="span" sx={{ ml: 0.5, color: 'text.secondary' }}>
          / {total}
        </Typography>
      )}
    </Box>
  );
}
