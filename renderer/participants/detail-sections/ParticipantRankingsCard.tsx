/*
 * Lists the rankings of a participant in a card that scrolls when the list gets long. While data
 * loads, it draws placeholder lines. After that, `rankingsOfParticipant` returns either rows,
 * drawn one line each, or a translated reason, shown as centred text.
 */
import TrophyIcon from '@mui/icons-material/EmojiEvents';
import FlagIcon from '@mui/icons-material/FlagOutlined';
import { Box, Chip, Skeleton, Tooltip, Typography } from '@mui/material';
import { useTranslation } from 'react-i18next';
import { rankingsOfParticipant, type RankingRow, type RankingSource } from './rankingRows';
import { SectionCard } from './SectionCard';

interface ParticipantRankingsCardProps extends RankingSource {
  /**
   * Must be true until the data is there. Otherwise a participant who has not arrived yet would be
   * reported as not found in the results.
   */
  loading?: boolean;
  width?: number | string;
}

export function ParticipantRankingsCard(props: ParticipantRankingsCardProps) {
  // What remains after `loading` and `width` is the ranking source, which is passed on unchanged.
  const { loading = false, width = '30%', ...source } = props;
  const { t } = useTranslation();
  return (
    <SectionCard title={t('Rankings')} width={width}>
      <Box sx={{ maxHeight: 272, overflowY: 'auto', pr: 1 }}>
        {loading ? <LoadingLines /> : <Rankings {...source} />}
      </Box>
    </SectionCard>
  );
}

/**
 * The circles have the same 36 pixels and the lines the same spacing as in `RankingLine`, so the
 * card moves little when the rankings replace them.
 */
function LoadingLines() {
  return [1, 2, 3, 4].map((line) => (
    <Box key={line} sx={{ display: 'flex', alignItems: 'center', gap: 1.5, py: 0.75 }}>
      <Skeleton variant="circular" width={36} height={36} />
      <Box sx={{ flex: 1 }}>
        <Skeleton variant="text" width="45%" />
        <Skeleton variant="text" width="35%" />
      </Box>
    </Box>
  ));
}

function Rankings(source: RankingSource) {
  const { t } = useTranslation();
  const rankings = rankingsOfParticipant(source, t);
  // The result is either an array or a text, and the type check tells them apart. Row ids serve as
  // React keys and so must be unique within the list.
  if (typeof rankings !== 'string') return rankings.map((row) => <RankingLine key={row.id} row={row} />);
  return <Typography sx={{ py: 4, textAlign: 'center', color: 'text.secondary' }}>{rankings}</Typography>;
}

/**
 * Theme palette paths, indexed by place minus one.
 */
const trophyColors = ['rankColors.first', 'rankColors.second', 'rankColors.third'];

/**
 * Draws the badge, the label with its details, and the place out of the total. The value is left
 * out if it equals the label, as it would repeat the same text. The chip appears if a segment
 * determines the ranking of this group.
 */
function RankingLine({ row }: { row: RankingRow }) {
  const { t } = useTranslation();
  const { place, total, label, value, raceOrderOverrideLabel, raceOrderOverrideTooltip } = row;
  // Place 1 reads index 0 and gets the first colour. Place 4 reads index 3, finds nothing and
  // shows the number in the badge. Place 0 reads index -1, also finds nothing and shows a dash.
  const trophyColor = trophyColors[place - 1];
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: 1.5, py: 0.75 }}>
      <Box
        sx={{
          display: 'grid',
          placeItems: 'center',
          flexShrink: 0,
          width: 36,
          height: 36,
          borderRadius: 2,
          bgcolor: 'action.selected',
          fontWeight: 700,
        }}
      >
        {trophyColor ? <TrophyIcon sx={{ color: trophyColor }} /> : place || '—'}
      </Box>
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <Typography noWrap>{t(label)}</Typography>
        <Box sx={{ display: 'flex', alignItems: 'center', flexWrap: 'wrap', gap: 0.75 }}>
          {value !== label && (
            <Typography variant="body2" noWrap sx={{ color: 'text.secondary' }}>
              • {String(value)}
            </Typography>
          )}
          {raceOrderOverrideLabel && (
            <Tooltip title={raceOrderOverrideTooltip}>
              <Chip size="small" variant="outlined" icon={<FlagIcon />} label={raceOrderOverrideLabel} />
            </Tooltip>
          )}
        </Box>
      </Box>
      <Typography component="span" sx={{ fontSize: '1.5rem', fontWeight: 700 }}>
        {place > 0 ? place : '—'}
      </Typography>
      <Typography component="span" variant="body2" sx={{ color: 'text.secondary' }}>
        / {total}
      </Typography>
    </Box>
  );
}
