import type { Theme, ThemeOptions } from '@mui/material/styles';
import { matchingOptions } from '../dialogs/choiceFilters';
import { layout } from './layout';

const accent = '#e61e78';
const accentShadow = '#a81658';
const surface = '#393939';
/** The palette's red is too dark for small text in a dialog. */
const readableRed = '#ff8a80';
const readableError = { '&.Mui-error': { color: readableRed } };
/** The palette's blue is too dark for focus rings and small text on dark surfaces. */
const readableBlue = '#90CAF9';
const dimmed = '#818486';
const focusRing = { outline: `2px solid ${readableBlue}`, outlineOffset: 1 };

/** Notices are to the right of the race notifications dock, or of the buttons on the home page. */
const NOTICES_LEFT = 'calc(var(--tvk-bottom-dock-width, 55vw) + 64px)';
const NOTICES_RIGHT = '(var(--tvk-participant-drawer-width, 0px) + var(--tvk-videos-dock-width, 0px))';

/** In a small window, notices are placed above the buttons at the bottom of the participant drawer. */
const DRAWER_BUTTONS_HEIGHT = 'min(50px, var(--tvk-participant-drawer-width, 0px))';

const aboveNotices = ({ theme }: { theme: Theme }) => ({ zIndex: theme.zIndex.snackbar + 2 });

export const componentStyles: ThemeOptions['components'] = {
  MuiCssBaseline: {
    styleOverrides: {
      'input:-webkit-autofill': {
        WebkitBoxShadow: `0 0 0 100px ${surface} inset`,
        WebkitTextFillColor: '#FFFFFF',
      },
      // Between the docks, where tabs place no buttons.
      '.tvk-notices.notistack-SnackbarContainer': {
        left: NOTICES_LEFT,
        bottom: `calc(${layout.footerHeight + 2}px + ${DRAWER_BUTTONS_HEIGHT})`,
        maxWidth: `max(200px, 100vw - ${NOTICES_LEFT} - ${NOTICES_RIGHT} - 16px)`,
      },
      '.tvk-notices :is(.notistack-Snackbar, .notistack-MuiContent)': { minWidth: 200 },
      '.tvk-notices .notistack-MuiContent #notistack-snackbar': { padding: '2px 0' },
      // In a small window, notices can cover the buttons of a dialog, so clicks go through them.
      'body:has(> .MuiDialog-root) .tvk-notices *': { pointerEvents: 'none !important' },
      // Lasting notices would cover the buttons of a dialog until the operator closes them.
      'body:has(> .MuiDialog-root) .tvk-lasting-notice': { display: 'none' },
      // On race day, notices about passings appear all the time. They cover no dock or drawer, and clicks go through
      // them.
      '.tvk-passing-notices': {
        marginBottom: `calc(${layout.bottomDockHeight} + 32px)`,
        marginRight: `calc${NOTICES_RIGHT}`,
      },
      '.tvk-passing-notices > *': { pointerEvents: 'none !important' },
      // White text is hard to read on the library's green and blue.
      '.notistack-MuiContent.notistack-MuiContent-success': { backgroundColor: '#2e7d32' },
      '.notistack-MuiContent.notistack-MuiContent-info': { backgroundColor: '#1565c0' },
    },
  },
  MuiButtonBase: {
    defaultProps: { disableRipple: false },
    styleOverrides: { root: { '&.Mui-focusVisible': focusRing } },
  },
  MuiPaper: {
    // Removes the lighter shade that the library gives to elevated surfaces.
    styleOverrides: { root: { backgroundImage: 'none' } },
  },
  MuiPopover: { styleOverrides: { root: aboveNotices } },
  MuiTooltip: {
    // Tooltips can cover buttons, so clicks go through them. A tooltip that contains a link or a button has to turn this
    // off.
    defaultProps: { disableInteractive: true },
    styleOverrides: {
      tooltip: { backgroundColor: '#161616', border: '1px solid #505050', fontSize: '0.75rem' },
      arrow: { color: '#505050' },
    },
  },
  MuiLinearProgress: {
    // The library colours the whole track, which makes an empty progress bar look full.
    styleOverrides: { root: { backgroundColor: 'rgba(255, 255, 255, 0.16)' } },
  },
  MuiTable: {
    styleOverrides: {
      root: {
        borderCollapse: 'separate',
        borderSpacing: 0,
        backgroundColor: surface,
        '& tbody td, & tbody th': { color: '#FFFFFF' },
      },
    },
  },
  MuiTablePagination: { styleOverrides: { select: { '&:focus-visible': focusRing } } },
  MuiTableCell: { styleOverrides: { root: { padding: 8, verticalAlign: 'middle' } } },
  MuiTab: {
    // The pulsing focus effect would distract the operator when a screen opens.
    defaultProps: { disableFocusRipple: true },
    styleOverrides: { root: { '&.Mui-selected': { color: '#FFFFFF' } } },
  },
  MuiChip: {
    styleOverrides: {
      root: ({ ownerState: { variant, color } }) =>
        variant === 'outlined' && color === 'primary' && { color: readableBlue },
    },
  },
  MuiToggleButton: {
    styleOverrides: {
      root: {
        backgroundColor: accentShadow,
        color: '#FFFFFF',
        borderRadius: 4,
        border: 'none',
        '&:hover': { backgroundColor: '#7A144B' },
        '&.Mui-disabled': { color: '#FFFFFF', opacity: 0.5 },
        '&.Mui-selected': { backgroundColor: accent, color: '#FFFFFF' },
        '&.Mui-selected:hover': { backgroundColor: '#D0217D' },
        '& .MuiSvgIcon-root': { color: 'inherit', fontSize: '1.2rem' },
      },
    },
  },
  MuiSwitch: {
    styleOverrides: {
      switchBase: {
        '&.Mui-checked, &.Mui-checked.Mui-disabled': { color: accent },
        '&.Mui-checked + .MuiSwitch-track': { backgroundColor: accent },
        '&.Mui-disabled': { opacity: 0.4 },
        // An outer focus ring would be cut off at the edge of the switch.
        '&.Mui-focusVisible': { outlineOffset: -2 },
      },
      track: { backgroundColor: '#cccccc' },
    },
  },
  MuiFormLabel: {
    styleOverrides: {
      root: {
        '&.Mui-focused': { color: readableBlue },
        '&.Mui-disabled': { color: dimmed },
        ...readableError,
      },
    },
  },
  MuiOutlinedInput: {
    styleOverrides: {
      root: {
        '&.Mui-focused:not(.Mui-error) .MuiOutlinedInput-notchedOutline': { borderColor: readableBlue },
        // The library's border is brighter than the border of an enabled field.
        '&.Mui-disabled .MuiOutlinedInput-notchedOutline': { borderColor: 'rgba(255, 255, 255, 0.1)' },
        '&.Mui-disabled .MuiInputAdornment-root': { color: dimmed },
      },
    },
  },
  MuiFormHelperText: { styleOverrides: { root: readableError } },
  // An outer focus ring would be cut off at the edge of the menu.
  MuiMenuItem: { styleOverrides: { root: { '&.Mui-focusVisible': { outlineOffset: -2 } } } },
  MuiMenu: { styleOverrides: { paper: { backgroundColor: '#333333' } } },
  MuiAutocomplete: {
    // Enter selects the first match of the typed text.
    defaultProps: { autoHighlight: true, filterOptions: matchingOptions },
    styleOverrides: {
      popper: aboveNotices,
      paper: { backgroundColor: '#333333', color: '#FFFFFF' },
      listbox: {
        backgroundColor: '#333333',
        color: '#FFFFFF',
        // Marks the option that Enter selects. The library hides this mark on touch screens.
        '& .MuiAutocomplete-option.Mui-focused': { backgroundColor: 'rgba(255, 255, 255, 0.16)' },
      },
    },
  },
  MuiButton: { styleOverrides: { root: buttonStyle } },
};

interface ButtonState {
  variant?: string;
  color?: string;
}

function buttonStyle({ ownerState, theme }: { ownerState: ButtonState; theme: Theme }) {
  const disabled = {
    '&.Mui-disabled': {
      color: '#b8b8b8',
      backgroundColor: theme.palette.custom.disabledBackground,
    },
  };
  const base = {
    borderRadius: 4,
    color: '#FFFFFF',
    '&:hover': { backgroundColor: accentShadow },
    ...disabled,
  };
  if (ownerState.color === 'error') {
    return ownerState.variant === 'contained'
      ? { ...base, backgroundColor: '#c62828', '&:hover': { backgroundColor: '#9c1f1f' } }
      : { ...base, color: readableRed, '&:hover': { backgroundColor: '#9c1f1f', color: '#FFFFFF' } };
  }
  if (ownerState.color !== 'primary') return base;

  switch (ownerState.variant) {
    case 'contained':
      return { ...base, backgroundColor: accent };
    case 'text':
      return {
        ...base,
        background: 'none',
        '&:hover': { background: 'none', textDecoration: 'underline' },
        '&.Mui-disabled': { color: theme.palette.text.disabled, opacity: 0.5 },
      };
    case 'outlined':
      return {
        ...base,
        background: 'none',
        border: '1px solid #a6a6a6',
        '&:hover': { color: '#FFFFFF', backgroundColor: '#888', borderColor: '#888' },
      };
    default:
      return base;
  }
}
