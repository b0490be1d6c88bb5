import { SnackbarProvider } from 'notistack';
import { useEffect, type ReactNode } from 'react';
import { clearMessages } from './messageQueue';

const classes = {
  containerAnchorOriginBottomLeft: 'tvk-notices',
  containerAnchorOriginBottomRight: 'tvk-passing-notices',
};

/**
 * The library's limit would close the oldest toast to make room. `messageQueue.ts` limits the number of toasts instead.
 */
export function ToastProvider({ children }: { children: ReactNode }) {
  useEffect(() => clearMessages, []);
  return (
    <SnackbarProvider maxSnack={Infinity} disableWindowBlurListener classes={classes}>
      {children}
    </SnackbarProvider>
  );
}
