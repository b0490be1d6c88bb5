import { Component, useEffect, type ReactNode } from 'react';
import { ScreenMessage } from './ScreenPageFrame';

const RETRY_MS = 5000;

/** Reloads the page if a screen crashes or cannot be loaded, because nobody operates a display. */
export class ReloadOnFailure extends Component<{ children: ReactNode }, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override render(): ReactNode {
    return this.state.hasFailed ? <Reloading /> : this.props.children;
  }
}

function Reloading() {
  useEffect(() => {
    // If the server does not respond, the browser would show its own error page and never try again.
    async function reloadWhenServed(): Promise<void> {
      const answer = await fetch(location.href, { method: 'HEAD' }).catch(() => null);
      if (answer?.ok) location.reload();
    }
    const timer = setInterval(() => void reloadWhenServed(), RETRY_MS);
    return () => clearInterval(timer);
  }, []);
  return <ScreenMessage>Loading screen...</ScreenMessage>;
}
