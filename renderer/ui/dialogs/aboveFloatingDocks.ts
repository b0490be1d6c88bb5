import type { Theme } from '@mui/material/styles';

/** Floating docks may cover other dialogs, but not a question. */
export const aboveFloatingDocks = { zIndex: ({ zIndex }: Theme) => zIndex.modal + 2 };
