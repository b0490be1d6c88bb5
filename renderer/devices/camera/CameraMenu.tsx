/*
 * Shows a "more" button that opens a menu of camera actions, with a link to the camera's page
 * between the two groups of items supplied by the caller.
 */
import MoreVert from '@mui/icons-material/MoreVert';
import IconButton from '@mui/material/IconButton';
import Menu from '@mui/material/Menu';
import MenuItem from '@mui/material/MenuItem';
import Tooltip from '@mui/material/Tooltip';
import { useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { vistrelCameraPageUrl } from './service/vistrelAddresses';

interface CameraMenuProps {
  label: string;
  cameraId: string;
  /** Shown above "Open in Cloud". The children are shown below it. */
  first?: ReactNode;
  children: ReactNode;
}

export function CameraMenu({ label, cameraId, first, children }: CameraMenuProps) {
  const { t } = useTranslation();
  // The clicked button is both the anchor and the open state: null means closed.
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  // Also handles clicks that bubble up from the items, so callers don't have to close the menu
  // themselves.
  const close = () => setAnchor(null);
  // Without an address, the link is left out and the other items remain.
  const link = vistrelCameraPageUrl(cameraId);
  return (
    <>
      <Tooltip title={label}>
        <IconButton size="small" aria-haspopup="menu" onClick={(event) => setAnchor(event.currentTarget)}>
          <MoreVert />
        </IconButton>
      </Tooltip>
      <Menu anchorEl={anchor} open={anchor !== null} onClose={close} onClick={close}>
        {first}
        {link && (
          <MenuItem component="a" href={link} target="_blank" rel="noopener noreferrer">
            {t('Open in Cloud')}
          </MenuItem>
        )}
        {children}
      </Menu>
    </>
  );
}
