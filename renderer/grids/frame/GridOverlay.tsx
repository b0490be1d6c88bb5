/*
 * Picks at most one message to lay over the grid, in a fixed order: error, loading, no rows, no
 * matching rows. An error therefore stays visible even during loading.
 */
import { Alert, Box, Button, CircularProgress } from '@mui/material';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { useGrid } from '../state/GridContext';

interface GridOverlayProps {
  rows: readonly unknown[];
  loading?: boolean;
  error?: string | null;
  onRetry?: () => void;
  noRowsLabel?: string;
  noResultsLabel?: string;
}

/** Replaces the rows while they load, after an error, or if there are no rows. */
export function GridOverlay({
  rows,
  loading,
  error,
  onRetry,
  noRowsLabel,
  noResultsLabel,
}: GridOverlayProps) {
  const { t } = useTranslation();
  const { texts, filteredRows } = useGrid();
  if (error) {
    // Without `onRetry` this is undefined, and the alert has no button.
    const retry = onRetry && (
      <Button color="inherit" size="small" onClick={onRetry}>
        {t('Retry')}
      </Button>
    );
    return (
      <Cover>
        <Alert severity="error" action={retry}>
          {error}
        </Alert>
      </Cover>
    );
  }
  if (loading) {
    return (
      <Cover>
        <CircularProgress size={32} />
      </Cover>
    );
  }
  // Must precede the next check: `rows` is what the caller passed in, so this tells a list without
  // data from one whose filters match nothing.
  if (rows.length === 0) return <Cover>{noRowsLabel ?? texts.noRowsLabel}</Cover>;
  if (filteredRows.length === 0) return <Cover>{noResultsLabel ?? texts.noResultsOverlayLabel}</Cover>;
  return null;
}

/**
 * Mouse events pass through the empty area to the grid below, while child elements such as the
 * retry button still receive them. The top 36 pixels stay uncovered.
 */
function Cover({ children }: { children: ReactNode }) {
  return (
    <Box
      sx={{
        position: 'absolute',
        inset: '36px 0 0',
        display: 'grid',
        placeItems: 'center',
        pointerEvents: 'none',
        color: 'text.secondary',
        '& > *': { pointerEvents: 'auto' },
      }}
    >
      {children}
    </Box>
  );
}
