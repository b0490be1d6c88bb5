import { SnackbarProvider } from 'notistack';
import { useEffect, type ReactNode } from 'react';
import { forgetMessages } from './messageQueue';

const classes = {
  containerAnchorOriginBottomLeft: 'tvk-notices',
  containerAnchorOriginBottomRight: 'tvk-passing-notices',
};

/** The place of the page's toasts. The toolkit would close the oldest to make room: what has to wait, waits elsewhere. */
export function ToastProvider({ children }: { children: ReactNode }) {
  useEffect(() => forgetMessages, []);
  return (
    <SnackbarProvider maxSnack={Infinity} disableWindowBlurListener classes={classes}>
      {children}
    </SnackbarProvider>
  );
}
