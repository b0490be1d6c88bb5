/*
 * Offers the desktop installers to people who use the app in a browser. DownloadLinks decides
 * whether to show anything, and Installers draws a main button for the detected platform plus a
 * menu with all of them. Picking from the menu downloads at once and also changes what the main
 * button offers.
 */
import Apple from '@mui/icons-material/Apple';
import DesktopWindows from '@mui/icons-material/DesktopWindowsOutlined';
import DownloadOutlined from '@mui/icons-material/DownloadOutlined';
import Button from '@mui/material/Button';
import Menu from '@mui/material/Menu';
import MenuItem from '@mui/material/MenuItem';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { InstallerPlatform } from '../../../settings/settings';
import { isDesktopApp } from '../../data/runMode';
import { settings } from '../../settings';
import { detectInstallerPlatform } from './detectInstallerPlatform';

/**
 * The Record type demands a label for each platform, so a new platform without one fails to
 * compile. The texts are translation keys.
 */
const labels: Record<InstallerPlatform, string> = {
  'mac-arm64': 'Download for Mac Apple silicon',
  'mac-x64': 'Download for Mac Intel',
  win: 'Download for Windows',
};
/**
 * Derived from the labels, so their order is also the order of the menu. The cast is needed
 * because Object.keys returns plain strings.
 */
const platforms = Object.keys(labels) as InstallerPlatform[];

export function DownloadLinks({ urls = settings.installerUrls }) {
  // It is all or nothing: if only the Windows address is blank, the Mac downloads are hidden too.
  const isOffered = !isDesktopApp && platforms.every((platform) => urls[platform] !== '');
  return isOffered ? <Installers urls={urls} /> : null;
}

/**
 * Kept separate from DownloadLinks so that its state and the platform detection exist only when
 * downloads are offered.
 */
function Installers({ urls }: { urls: Record<InstallerPlatform, string> }) {
  const { t } = useTranslation();
  // Passing a function makes the detection run on the first render only, so a later choice is not
  // overwritten.
  const [platform, setPlatform] = useState(() => detectInstallerPlatform());
  // Doubles as the open state: the menu is open while it has an anchor.
  const [menuAnchor, setMenuAnchor] = useState<HTMLElement | null>(null);
  const download = (target: InstallerPlatform) => window.open(urls[target], '_blank', 'noopener');

  // After choosing 'win' on a Mac, for example, the main button switches to the Windows label and
  // icon and downloads that installer again when pressed.
  function choose(target: InstallerPlatform): void {
    setPlatform(target);
    setMenuAnchor(null);
    download(target);
  }

  return (
    <Stack
      direction={{ xs: 'column', sm: 'row' }}
      spacing={1.5}
      sx={{ alignItems: 'center', justifyContent: 'center' }}
    >
      <DownloadOutlined fontSize="small" />
      <Typography variant="body2">{t('Prefer the desktop app for offline race timing?')}</Typography>
      <Button
        variant="outlined"
        startIcon={platform === 'win' ? <DesktopWindows /> : <Apple />}
        onClick={() => download(platform)}
      >
        {t(labels[platform])}
      </Button>
      <Button onClick={(event) => setMenuAnchor(event.currentTarget)}>{t('Other downloads')}</Button>
      <Menu anchorEl={menuAnchor} open={menuAnchor !== null} onClose={() => setMenuAnchor(null)}>
        {platforms.map((key) => (
          <MenuItem key={key} onClick={() => choose(key)}>
            {t(labels[key])}
          </MenuItem>
        ))}
      </Menu>
    </Stack>
  );
}
