import { Box, TablePagination, Tooltip } from '@mui/material';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { pageLocale } from '../../domain/formats/pageLocale';
import { useGrid } from '../state/GridContext';
import { RefreshingIndicator } from './RefreshingIndicator';

interface GridRefreshFooterProps {
  refreshActive?: boolean;
  refreshLabel?: string | null;
  refreshDetails?: string | null;
  leadingContent?: ReactNode;
}

export function GridRefreshFooter({
  refreshActive = false,
  refreshLabel = null,
  refreshDetails = null,
  leadingContent = null,
}: GridRefreshFooterProps) {
  const { t } = useTranslation();
  const label = refreshLabel ?? t('Refreshing data...');

  return (
    <Box
      data-tvk-grid-footer="true"
      sx={{
        containerType: 'inline-size',
        display: 'flex',
        alignItems: 'center',
        justifyContent: 'flex-end',
        flexWrap: leadingContent ? 'wrap' : 'nowrap',
        gap: 1,
        minHeight: 52,
        px: 1,
        borderTop: '1px solid',
        borderColor: 'divider',
      }}
    >
      {leadingContent && <Box sx={{ flex: 1, minWidth: 0 }}>{leadingContent}</Box>}
      <Tooltip title={refreshActive ? label : ''}>
        <Box sx={{ minWidth: 0, maxWidth: 'min(260px, 40%)', overflow: 'hidden' }}>
          <RefreshingIndicator active={refreshActive} label={label} details={refreshDetails} />
        </Box>
      </Tooltip>
      <PageNote />
      <GridPagination />
    </Box>
  );
}

/** Warns that sorting affects only the current page. The first row may not have the lowest bib of the whole list. */
function PageNote() {
  const { t } = useTranslation();
  const { onServer, paging, filteredRows, sortModel, rowGrouping } = useGrid();
  const isOnePage = onServer && paging !== null && paging.rowCount > filteredRows.length;
  if (!isOnePage || sortModel.length + rowGrouping.length === 0) return null;
  return (
    <Box component="span" sx={{ color: 'warning.main', fontSize: 12.5, px: 1 }}>
      {t('Only this page is sorted and grouped')}
    </Box>
  );
}

function GridPagination() {
  const { paging, texts, filteredRows } = useGrid();
  if (!paging) {
    return (
      <Box component="span" sx={{ color: 'text.secondary', fontSize: 12.5, px: 1 }}>
        {texts.footerTotalRows} {filteredRows.length.toLocaleString(pageLocale())}
      </Box>
    );
  }
  const { page, pageSize, rowCount, pageSizeOptions, change } = paging;
  const lastPage = Math.max(0, Math.ceil(rowCount / pageSize) - 1);

  return (
    <TablePagination
      component="div"
      count={rowCount}
      page={Math.min(page, lastPage)}
      rowsPerPage={pageSize}
      rowsPerPageOptions={[...pageSizeOptions]}
      onPageChange={(_, next) => change({ page: next, pageSize })}
      onRowsPerPageChange={(event) => change({ page: 0, pageSize: Number(event.target.value) })}
      // Otherwise, a bib that the operator types next would change the page size again.
      slotProps={{ select: { MenuProps: { disableRestoreFocus: true } } }}
      sx={{
        flexShrink: 0,
        overflow: 'hidden',
        '@container (max-width: 520px)': {
          '& .MuiTablePagination-toolbar': { minHeight: 44 },
          '& .MuiTablePagination-selectLabel, & .MuiTablePagination-input': { display: 'none' },
        },
      }}
    />
  );
}
