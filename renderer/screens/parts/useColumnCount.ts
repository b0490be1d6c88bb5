import useMediaQuery from '@mui/material/useMediaQuery';

/** Only landscape displays are wide enough for two columns. */
export const useColumnCount = () =>
  useMediaQuery('(min-width: 900px) and (orientation: landscape)', { noSsr: true }) ? 2 : 1;
