import useMediaQuery from '@mui/material/useMediaQuery';

/** Only landscape displays have room for two columns. */
export const useColumnCount = () =>
  useMediaQuery('(min-width: 900px) and (orientation: landscape)', { noSsr: true }) ? 2 : 1;
