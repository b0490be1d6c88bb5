/*
 * Renders the updates dialog of the web version: the release notes of the given version on top
 * and, below them, a desktop installer for the visitor's computer. Opening the dialog starts two
 * independent jobs, the release request and the computer detection, and each result is shown as it
 * arrives. The same release list is searched twice, once for the given version and once for the
 * newest release of the selected target. A failed request adds a notice at the bottom and leaves
 * the rest of the dialog usable.
 */
import SystemUpdateAlt from '@mui/icons-material/SystemUpdateAlt';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Link from '@mui/material/Link';
import MenuItem from '@mui/material/MenuItem';
import TextField from '@mui/material/TextField';
import Typography from '@mui/material/Typography';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import {
  fetchReleaseList,
  selectInstalledRelease,
  selectNewestRelease,
  type InstallerTarget,
} from '../../domain/contracts/releases';
import { settings } from '../../settings';
import { DialogBox } from '../../ui/dialogs/ClosableDialog';
import { AppUpdatesDialogFrame, ReleaseNotes, ReleaseNotesBlock } from './updateParts';
import { detectInstallerTarget, TARGET_LABELS } from './updatesModel';

/**
 * Spread into links that open a new tab. `noopener noreferrer` keeps the opened page from reaching
 * this window and from receiving the referrer.
 */
const outside = { target: '_blank', rel: 'noopener noreferrer' };

/** Fetches the releases whenever the dialog opens. The previous releases stay visible. */
function useWebReleases(open: boolean) {
  const [releases, setReleases] = useState<unknown[] | null>(null);
  const [hasFailed, setFailed] = useState(false);
  // Undefined until the detection finishes. `mac` is separate from `target` because a Mac with an
  // unclear processor gives `mac: true` and `target: null`, which selects a different hint.
  const [computer, setComputer] = useState<{ target: InstallerTarget | null; mac: boolean }>();
  const [chosen, choose] = useState<InstallerTarget | null>(null);

  useEffect(() => {
    if (!open) return;
    const reading = new AbortController();
    const { signal } = reading;
    void detectInstallerTarget(navigator).then(setComputer);
    // A failure leaves `releases` untouched, which is why earlier releases stay visible. Closing
    // the dialog aborts the request; if that rejects it, `signal.aborted` is true and no failure
    // is recorded.
    fetchReleaseList(fetch, settings.updates, { signal }).then(setReleases, () => setFailed(!signal.aborted));
    return () => {
      reading.abort();
      // Without this, the next opening would begin with the failure notice of the previous one.
      setFailed(false);
    };
  }, [open]);

  // The visitor's choice wins over the detection. With 'win32-x64' detected and 'darwin-arm64'
  // chosen, the target is 'darwin-arm64'; with neither, it is null.
  return { releases, hasFailed, isMac: computer?.mac, target: chosen ?? computer?.target ?? null, choose };
}

/** Also offers the desktop installer for the visitor's computer. */
export function WebAppUpdatesDialog({
  version,
  open,
  onClose,
}: {
  version: string;
  open: boolean;
  onClose: () => void;
}) {
  const { t } = useTranslation();
  const { releases, hasFailed, isMac, target, choose } = useWebReleases(open);
  // This return must stay below the hooks, because React needs the same hooks on each render. The
  // state therefore survives closing while the component stays mounted.
  if (!open) return null;

  // Releases from an earlier opening count as loaded, so a repeated request shows no loading text.
  const isLoading = !releases && !hasFailed;
  const installed = releases && selectInstalledRelease(releases, version, settings.updates);
  // Without a release list, a target or a matching release, there is no installer and no download
  // button. The text about a missing installer appears just in the last of these cases.
  const installer = releases && target && selectNewestRelease(releases, null, target, settings.updates);
  const download = installer && (
    <Button variant="contained" startIcon={<SystemUpdateAlt />} href={installer.downloadUrl} {...outside}>
      {t('Download installer')}
    </Button>
  );

  return (
    <AppUpdatesDialogFrame onClose={onClose} download={download}>
      <ReleaseNotesBlock web version={version} release={installed} loading={isLoading} />
      <DialogBox>
        <Typography variant="subtitle1" component="h3" sx={{ fontWeight: 600 }}>
          {t('APP_UPDATES_DESKTOP_APP')}
        </Typography>
        <Typography variant="body2" sx={{ pb: 1 }}>
          {t('APP_UPDATES_DESKTOP_DESCRIPTION')}
        </Typography>
        <TextField
          select
          size="small"
          label={t('APP_UPDATES_INSTALLER_TARGET')}
          value={target ?? ''}
          onChange={(event) => choose(event.target.value as InstallerTarget)}
        >
          <MenuItem disabled value="">
            {t('APP_UPDATES_CHOOSE_COMPUTER')}
          </MenuItem>
          {Object.entries(TARGET_LABELS).map(([value, label]) => (
            <MenuItem key={value} value={value}>
              {t(label)}
            </MenuItem>
          ))}
        </TextField>
        {!target && (
          <Typography variant="body2">
            {isMac ? t('APP_UPDATES_CHOOSE_MAC') : t('APP_UPDATES_CHOOSE_COMPUTER')}
          </Typography>
        )}
        {isLoading && (
          <Typography variant="body2" role="status">
            {t('Checking for updates…')}
          </Typography>
        )}
        {releases && target && !installer && (
          <Typography variant="body2">{t('APP_UPDATES_NO_INSTALLER')}</Typography>
        )}
        {installer && (
          <>
            <Typography variant="subtitle2">
              {t('APP_UPDATES_DESKTOP_VERSION', { version: installer.version })}
            </Typography>
            <Typography variant="body2">
              {t('Installer for {{platform}}', { platform: t(TARGET_LABELS[target]) })}
            </Typography>
            {installer.notes && installer.version !== installed?.version && (
              <ReleaseNotes>{installer.notes}</ReleaseNotes>
            )}
            <Link variant="body2" color="inherit" href={installer.releaseUrl} {...outside}>
              {t('View release on GitHub')}
            </Link>
          </>
        )}
      </DialogBox>
      {hasFailed && <Alert severity="info">{t('APP_UPDATES_WEB_CHECK_FAILED')}</Alert>}
    </AppUpdatesDialogFrame>
  );
}
