import Box from '@mui/material/Box';
import CircularProgress from '@mui/material/CircularProgress';
import { keyframes } from '@mui/material/styles';
import { Suspense, useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';

export function LazyScreen({ children }: { children: ReactNode }) {
  return <Suspense fallback={<Loading />}>{children}</Suspense>;
}

/** Loads a dialog's code when it is first opened. The dialog then stays mounted, so that it can fade out. */
export function LazyDialog({ open, children }: { open: boolean; children: ReactNode }) {
  const [wasOpened, setWasOpened] = useState(open);
  if (open && !wasOpened) setWasOpened(true);
  if (!wasOpened) return null;
  return <Suspense fallback={null}>{children}</Suspense>;
}

const appear = keyframes`to { opacity: 1; }`;
/** Shows a loading indicator only if loading takes noticeably long. */
export const appearLate = { opacity: 0, animation: `${appear} 200ms 300ms forwards` };

function Loading() {
  const { t } = useTranslation();
  return (
    <Box
      role="status"
      aria-label={t('Loading...')}
      sx={{
        display: 'grid',
        placeItems: 'center',
        height: 1,
        ...appearLate,
      }}
    >
      <CircularProgress color="inherit" size={32} />
    </Box>
  );
}
