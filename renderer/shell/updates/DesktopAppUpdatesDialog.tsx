/*
 * Shows the installed release, an offered release or a status message, and the buttons that check
 * for and download updates in the desktop app. The update facts come in through the state prop,
 * while requests go out through the bridge and share one busy or failed marker. In a development
 * build with updates disabled, the dialog becomes a demo that can show an invented release, with
 * the check button left out and the download button disabled.
 */
import SystemUpdateAlt from '@mui/icons-material/SystemUpdateAlt';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import ToggleButton from '@mui/material/ToggleButton';
import ToggleButtonGroup from '@mui/material/ToggleButtonGroup';
import Typography from '@mui/material/Typography';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { DesktopBridge } from '../../../main/bridge/DesktopBridge';
import type { AppUpdateState } from '../../../main/bridge/records';
import { nextPatchVersion } from '../../domain/contracts/releases';
import { DialogBox } from '../../ui/dialogs/ClosableDialog';
import { AppUpdatesDialogFrame, ReleaseNotes, ReleaseNotesBlock } from './updateParts';
import { UpdateSimulatorControls } from './UpdateSimulatorControls';
import { platformLabel, statusLine } from './updatesModel';

interface DesktopAppUpdatesDialogProps {
  bridge: DesktopBridge;
  version: string;
  state: AppUpdateState | null;
  onClose: () => void;
}

export function DesktopAppUpdatesDialog({ bridge, version, state, onClose }: DesktopAppUpdatesDialogProps) {
  const { t } = useTranslation();
  // One marker covers all actions, so while one runs the buttons and the simulator controls are
  // disabled together.
  const [action, setAction] = useState<'busy' | 'failed' | null>(null);
  const [isDevelopment, setDevelopment] = useState(false);
  const [previewsUpdate, setPreviewsUpdate] = useState(true);
  // The void operator hides the promise from React, which accepts only a cleanup function or
  // undefined from an effect. If the request fails, the flag stays false and the demo stays off.
  useEffect(
    () =>
      void bridge.getOAuthCapabilities().then(
        (facts) => setDevelopment(facts?.development === true),
        () => {},
      ),
    [bridge],
  );

  // Receives a call that has already started. A rejection is turned into false, so it ends as
  // failed just like an answer of false; any other answer, undefined included, clears the marker.
  // Starting a new action also removes an earlier failure message.
  function runUpdateAction(call: Promise<unknown>): void {
    setAction('busy');
    void call.catch(() => false).then((answer) => setAction(answer === false ? 'failed' : null));
  }

  // Operators must never see the example release.
  const isDemo = isDevelopment && state?.enabled === false;
  const isBusy = action === 'busy';
  const checking = state?.checking ?? false;
  // The simulator pretends that some version is installed, so its number replaces the real one in
  // the texts below.
  const shownVersion = state?.simulator ? state.currentVersion : version;
  // Becomes false when the preview is switched off, which makes the demo show the status message
  // instead. If no next version can be derived, 0.0.1 stands in so that the example still has a
  // number.
  const example = previewsUpdate && {
    version: nextPatchVersion(version) ?? '0.0.1',
    notes: t('APP_UPDATES_EXAMPLE_NOTES'),
  };
  // In the demo, the example takes the place of a release in the state, even when it is false.
  const offered = isDemo ? example : state?.release;
  const status = statusLine(state, isDemo);

  // In the demo this is false, so the frame gets no check button. A missing state disables the
  // button just as disabled updates do.
  const check = !isDemo && (
    <Button
      disabled={!state?.enabled || checking || isBusy}
      onClick={() => runUpdateAction(bridge.checkAppUpdates())}
    >
      {checking ? t('Checking for updates…') : t('Check for updates')}
    </Button>
  );
  // The demo shows this button for the look of it but keeps it disabled, so the example release
  // never leads to a download call.
  const download = offered && (
    <Button
      variant="contained"
      startIcon={<SystemUpdateAlt />}
      disabled={isDemo || isBusy}
      onClick={() => runUpdateAction(bridge.downloadAppUpdate())}
    >
      {t('Download installer')}
    </Button>
  );

  // Installed notes that are already known stay visible during a check; the loading display is
  // only for a check without them. The warning about a failed check is independent of the offer,
  // so a release found earlier can appear together with it.
  return (
    <AppUpdatesDialogFrame onClose={onClose} check={check} download={download}>
      {state?.simulator && (
        <UpdateSimulatorControls
          state={state.simulator}
          disabled={isBusy || checking}
          onChange={(settings) => runUpdateAction(bridge.configureUpdateSimulator(settings))}
        />
      )}
      {isDemo && <DemoNotice previewsUpdate={previewsUpdate} onPreview={setPreviewsUpdate} />}
      <ReleaseNotesBlock
        version={shownVersion}
        release={state?.installedRelease}
        loading={checking && !state?.installedRelease}
      />
      {state?.simulator && (
        <Typography variant="caption">
          {t('Simulated installed version: {{version}}', { version: shownVersion })}
        </Typography>
      )}
      {offered && state ? (
        <DialogBox>
          <Typography variant="subtitle1" component="h3" sx={{ fontWeight: 600 }}>
            {t('Version {{version}} is available', { version: offered.version })}
          </Typography>
          <Typography variant="body2">
            {t('Installer for {{platform}}', { platform: t(platformLabel(state)) })}
          </Typography>
          {offered.notes && <ReleaseNotes>{offered.notes}</ReleaseNotes>}
          {!isDemo && (
            <InstallAdvice
              isMac={state.platform === 'darwin'}
              disabled={isBusy}
              onView={() => runUpdateAction(bridge.openAppReleaseNotes())}
            />
          )}
        </DialogBox>
      ) : (
        <Alert severity={status.severity}>{t(status.key)}</Alert>
      )}
      {state?.checkFailed && (
        <Alert severity="info">
          {t(
            'Could not check for updates. Any previously found version is still shown. Try again when connected.',
          )}
        </Alert>
      )}
      {action === 'failed' && (
        <Alert severity="error">{t('Could not complete this action. Please try again.')}</Alert>
      )}
    </AppUpdatesDialogFrame>
  );
}

/**
 * Each button reports its own fixed value from its click handler. The group's change handler would
 * give null for a click on the selected button, whereas here such a click just repeats the current
 * choice.
 */
function DemoNotice({
  previewsUpdate,
  onPreview,
}: {
  previewsUpdate: boolean;
  onPreview: (isOn: boolean) => void;
}) {
  const { t } = useTranslation();
  return (
    <Alert severity="info">
      <div>{t('APP_UPDATES_DEMO_NOTICE')}</div>
      <ToggleButtonGroup exclusive size="small" value={previewsUpdate} sx={{ mt: 1 }}>
        <ToggleButton value={false} onClick={() => onPreview(false)}>
          {t('APP_UPDATES_PREVIEW_CURRENT')}
        </ToggleButton>
        <ToggleButton value={true} onClick={() => onPreview(true)}>
          {t('APP_UPDATES_PREVIEW_AVAILABLE')}
        </ToggleButton>
      </ToggleButtonGroup>
    </Alert>
  );
}

/**
 * The Mac flag only adds the sentence about the DMG. The button shares the dialog's busy state,
 * because viewing the release also runs as an update action.
 */
function InstallAdvice({
  isMac,
  disabled,
  onView,
}: {
  isMac: boolean;
  disabled: boolean;
  onView: () => void;
}) {
  const { t } = useTranslation();
  return (
    <>
      <Typography variant="body2">
        {t('The download opens in your browser. When you are ready, close TVK and run the installer.')}
      </Typography>
      {isMac && (
        <Typography variant="body2">
          {t('On Mac, open the DMG and drag TAVIK Korvel into Applications to replace the existing app.')}
        </Typography>
      )}
      <Typography variant="body2" sx={{ color: 'text.secondary' }}>
        {t('TVK never downloads or installs updates automatically.')}
      </Typography>
      <Button size="small" disabled={disabled} onClick={onView} sx={{ alignSelf: 'flex-start' }}>
        {t('View release on GitHub')}
      </Button>
    </>
  );
}
