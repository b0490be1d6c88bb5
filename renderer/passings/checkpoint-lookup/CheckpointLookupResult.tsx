/*
 * Shows the outcome of a lookup: a message, a progress indicator, or the counts with one chip per
 * participant. It holds no state of its own and reads everything from the `lookup` object of
 * `useCheckpointLookup`. The checks run in a fixed order: failure, first load, missing data, then
 * the list. Clicking a chip opens the participant and closes the dialog, while the pager sends
 * page changes back through `lookup.change`.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Chip from '@mui/material/Chip';
import CircularProgress from '@mui/material/CircularProgress';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import type { CheckpointCrossingEntry } from '../../domain/results/checkpointProgress';
import { openParticipant } from '../../participants/openParticipant';
import { pageRange, type LookupResult } from './checkpointLookupModel';
import { CrossingEntryChip } from './CrossingEntryChip';
import type { useCheckpointLookup } from './useCheckpointLookup';

interface CheckpointLookupResultProps {
  lookup: ReturnType<typeof useCheckpointLookup>;
  onClose: () => void;
}

export function CheckpointLookupResult({ lookup, onClose }: CheckpointLookupResultProps) {
  const { t } = useTranslation();
  const { rows, result, isLoading, hasFailed, isSearching, isServerMode } = lookup;
  const entries = result?.entries ?? [];
  // Read once per render, so that all chips measure "time ago" from the same moment.
  const now = Date.now();

  // Must come first. After a failure `result` is null, so the later check would report missing
  // split data instead.
  if (hasFailed) return <Message>{t('Could not refresh results')}</Message>;
  // The large indicator appears only if there is nothing to list. During a reload with entries
  // present, the list stays and a small "Updating lookup" chip is added.
  if (isLoading && entries.length === 0) {
    return (
      <Box sx={{ display: 'grid', justifyItems: 'center', gap: 1, py: 4 }}>
        <CircularProgress color="inherit" size={28} />
        <Typography>{t('Loading participant crossings')}</Typography>
        <Typography variant="body2" sx={{ color: 'text.secondary' }}>
          {t('Preparing checkpoint lookup')}
        </Typography>
      </Box>
    );
  }
  if (rows.length === 0 || !result) return <Message>{t('No split data available')}</Message>;

  // Passed to each chip, which calls it only for entries that have a participant token.
  const open = ({ participantToken, bib, participantName }: CheckpointCrossingEntry) => {
    openParticipant({ participant_token: participantToken, bib, name: participantName });
    onClose();
  };
  return (
    <>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 1, mb: 1.5 }}>
        <Chip size="small" color="success" label={t('Crossed {{count}}', { count: result.crossed })} />
        <Chip size="small" color="error" label={t('Pending {{count}}', { count: result.pending })} />
        {isSearching && (
          <Chip size="small" color="info" label={t('Matches {{count}}', { count: result.total })} />
        )}
        {result.hidden > 0 && (
          <Chip size="small" label={t('{{count}} more hidden until search', { count: result.hidden })} />
        )}
        {isLoading && (
          <Chip
            size="small"
            icon={<CircularProgress size={12} color="inherit" />}
            label={t('Updating lookup')}
          />
        )}
        {isServerMode && <Pager lookup={lookup} result={result} />}
      </Box>
      {entries.length === 0 ? (
        <Message>
          {t(
            isSearching
              ? 'No participants match this search'
              : 'No participant data is available for this split.',
          )}
        </Message>
      ) : (
        <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 0.75, maxHeight: '48vh', overflow: 'auto' }}>
          {entries.map((entry) => (
            <CrossingEntryChip key={entry.id} entry={entry} now={now} onOpen={open} />
          ))}
        </Box>
      )}
    </>
  );
}

function Message({ children }: { children: string }) {
  return <Typography sx={{ color: 'text.secondary', py: 2 }}>{children}</Typography>;
}

/**
 * Shown only in server mode, because a local lookup has no pages and reports the rest as `hidden`.
 * `page` changes at once, but `total` may still come from the previous answer, so both buttons are
 * disabled while loading.
 */
function Pager({ lookup, result }: Pick<CheckpointLookupResultProps, 'lookup'> & { result: LookupResult }) {
  const { t } = useTranslation();
  const { page, isLoading, change } = lookup;
  const { total } = result;
  // With 250 participants, the second page gives 101-200 and "Next" is enabled. The third gives
  // 201-250, where `end` reaches `total` and "Next" is disabled.
  const { start, end } = pageRange(page, total);
  return (
    <Box sx={{ ml: 'auto', display: 'flex', alignItems: 'center', gap: 0.5 }}>
      <Typography variant="body2" sx={{ fontVariantNumeric: 'tabular-nums' }}>
        {t('{{start}}-{{end}} of {{total}}', { start, end, total })}
      </Typography>
      <Button size="small" disabled={page === 0 || isLoading} onClick={() => change({ page: page - 1 })}>
        {t('Previous')}
      </Button>
      <Button size="small" disabled={end >= total || isLoading} onClick={() => change({ page: page + 1 })}>
        {t('Next')}
      </Button>
    </Box>
  );
}
