import type { SxProps, Theme } from '@mui/material/styles';

/** The looks of everything within a grid. Cells are drawn by the hundred, so their parts carry class names. */
export const gridStyles: SxProps<Theme> = {
  display: 'flex',
  flexDirection: 'column',
  height: '100%',
  border: '1px solid',
  borderColor: 'divider',
  borderRadius: 1,
  overflow: 'hidden',
  bgcolor: 'background.default',

  '& .tvk-grid-body': {
    position: 'relative',
    flex: 1,
    minHeight: 0,
    '&[data-auto-height=true]': { flex: 'none' },
  },
  '& .tvk-cell-center': { textAlign: 'center' },
  '& .tvk-cell-right': { textAlign: 'right' },

  '& .tvk-header': {
    display: 'flex',
    alignItems: 'center',
    width: '100%',
    height: '100%',
    gap: 0.25,
    minWidth: 0,
  },
  '& .tvk-header[data-sortable=true]': { cursor: 'pointer' },
  '& .tvk-header-center': { justifyContent: 'center' },
  '& .tvk-header-right': { justifyContent: 'flex-end' },
  '& .tvk-header-text': { overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  '& .tvk-header-icon': { fontSize: 16, flexShrink: 0 },
  '& .tvk-header-menu': {
    display: 'flex',
    width: 0,
    overflow: 'hidden',
    padding: 0,
    border: 0,
    background: 'none',
    color: 'text.secondary',
    cursor: 'pointer',
  },
  '& .ag-header-cell:hover .tvk-header-menu, & .ag-header-cell:focus .tvk-header-menu': { width: 16 },

  '& .tvk-group-head': {
    display: 'flex',
    alignItems: 'center',
    gap: 1,
    height: '100%',
    cursor: 'pointer',
    bgcolor: 'rgba(255, 255, 255, 0.04)',
  },
  '& .tvk-group-name': { color: 'text.secondary' },
  '& .tvk-group-count': { px: 0.75, borderRadius: 4, fontSize: 11.5, bgcolor: 'rgba(255, 255, 255, 0.12)' },
};
