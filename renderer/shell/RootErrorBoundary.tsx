import { Component, useState, type ErrorInfo, type ReactNode } from 'react';
import { desktopBridge } from '../data/desktopBridge';
import { reportRendererIncident } from '../data/incidents';
import { isDesktopApp } from '../data/runMode';
import { errorMessage } from '../domain/formats/errorMessage';
import { failureTexts } from './failureTexts';

interface State {
  hasError: boolean;
  incidentId: string | null;
}

/** Uses neither the theme nor the translations, because they may have caused the failure. */
export class RootErrorBoundary extends Component<{ children: ReactNode }, State> {
  override state: State = { hasError: false, incidentId: null };

  static getDerivedStateFromError(): State {
    return { hasError: true, incidentId: null };
  }

  override componentDidCatch(error: unknown, { componentStack }: ErrorInfo): void {
    reportRendererIncident('page-root-error', error, { componentStack }).then(
      (incidentId) => this.setState({ incidentId }),
      () => {},
    );
  }

  override render(): ReactNode {
    if (!this.state.hasError) return this.props.children;
    return <FailureScreen incidentId={this.state.incidentId} />;
  }
}

function FailureScreen({ incidentId }: { incidentId: string | null }) {
  const texts = failureTexts(navigator.language);
  const [saveError, setSaveError] = useState('');

  async function saveReport(): Promise<void> {
    setSaveError('');
    try {
      await desktopBridge?.saveDiagnosticReport(incidentId ?? undefined);
    } catch (error) {
      setSaveError(`${texts.saveFailed}: ${errorMessage(error)}`);
    }
  }

  return (
    <main style={styles.screen}>
      <div style={styles.content}>
        <h1 style={styles.title}>{texts.title}</h1>
        <p>{isDesktopApp ? texts.desktopMessage : texts.webMessage}</p>
        {isDesktopApp && (
          <p style={styles.incident}>
            {texts.incident}: {incidentId ?? '...'}
          </p>
        )}
        <div style={styles.buttons}>
          {isDesktopApp ? (
            <>
              <FailureButton onClick={saveReport}>{texts.save}</FailureButton>
              <FailureButton onClick={() => desktopBridge?.reloadInterface()}>{texts.reload}</FailureButton>
              <FailureButton onClick={() => desktopBridge?.revealDiagnostics()}>{texts.folder}</FailureButton>
              <FailureButton onClick={() => desktopBridge?.confirmAppClose(true)}>
                {texts.close}
              </FailureButton>
            </>
          ) : (
            <FailureButton onClick={() => location.reload()}>{texts.reloadPage}</FailureButton>
          )}
        </div>
        <p role="alert">{saveError}</p>
      </div>
    </main>
  );
}

function FailureButton({ onClick, children }: { onClick: () => unknown; children: ReactNode }) {
  return (
    <button type="button" style={styles.button} onClick={onClick}>
      {children}
    </button>
  );
}

const styles = {
  screen: {
    position: 'fixed',
    inset: 0,
    overflow: 'auto',
    padding: 24,
    display: 'flex',
    background: '#1e1e1e',
    color: '#f5f5f5',
    fontFamily: 'system-ui, sans-serif',
    lineHeight: 1.5,
  },
  content: { margin: 'auto', maxWidth: 680 },
  title: { fontSize: 26, lineHeight: 1.25, margin: '0 0 12px' },
  incident: { fontFamily: 'monospace' },
  buttons: { display: 'flex', flexWrap: 'wrap', gap: 12, marginTop: 24 },
  button: {
    padding: '10px 16px',
    border: '1px solid #8a8a8a',
    borderRadius: 4,
    background: '#393939',
    color: 'inherit',
    font: 'inherit',
    cursor: 'pointer',
  },
} as const;
