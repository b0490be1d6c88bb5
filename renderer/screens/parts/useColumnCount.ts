import useMediaQuery from '@mui/material/useMediaQuery';

/** Only a display that lies has room for two columns of rows. */
export const useColumnCount = () =>
  useMediaQuery('(min-width: 900px) and (orientation: landscape)', { noSsr: true }) ? 2 : 1;
