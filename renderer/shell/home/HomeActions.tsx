/*
 * Shows the row of actions on the home page: new event, resync, import from a file and sign out.
 * Resync and import exist only in the desktop app. Resync asks for confirmation first, as does
 * signing out on the desktop, while in the browser signing out happens at once. The work itself is
 * done by the parent's resync object, useEventImport and the account operations; this component
 * keeps only which question is open.
 */
import AddIcon from '@mui/icons-material/Add';
import FileUploadOutlined from '@mui/icons-material/FileUploadOutlined';
import LogoutIcon from '@mui/icons-material/Logout';
import SyncIcon from '@mui/icons-material/Sync';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Tooltip from '@mui/material/Tooltip';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { authOperations } from '../../data/account/authOperations';
import { useSubscription } from '../../data/live/SubscriptionProvider';
import { isLocalOnly } from '../../data/live/syncStatus';
import { credentialsVar } from '../../data/reactiveVars';
import { isDesktopApp } from '../../data/runMode';
import { ConfirmationDialog } from '../../ui/dialogs/ConfirmationDialog';
import { useEventImport } from './useEventImport';
import type { Resync } from './useResync';

const { operations } = authOperations(credentialsVar);

interface HomeActionsProps {
  onOpenNewEvent: () => void;
  /**
   * Owned by the parent. Its resyncLoading flag disables the button here while a resync is
   * running.
   */
  resync: Resync;
}

export function HomeActions({ onOpenNewEvent, resync }: HomeActionsProps) {
  const { t } = useTranslation();
  const [isConfirmingSignOut, setIsConfirmingSignOut] = useState(false);
  const [isConfirmingResync, setIsConfirmingResync] = useState(false);
  // Resyncing needs a copy in the cloud. For local-only data the button is disabled and its
  // tooltip explains that events stay on this computer.
  const hasCloudCopy = !isLocalOnly(useSubscription().realmSyncStatus);
  // A non-null `result` opens the completion dialog. Both of its handlers call openImported, so
  // however the dialog is dismissed, the imported event is opened.
  const { importLoading, chooseAndImport, openImported, result } = useEventImport();

  // The span around the resync button is needed because a disabled button fires no mouse events,
  // so the tooltip could not open on it directly.
  return (
    <Stack direction="row" spacing={1.5} useFlexGap sx={{ flexWrap: 'wrap' }}>
      <Button variant="contained" startIcon={<AddIcon />} onClick={onOpenNewEvent}>
        {t('NEW EVENT')}
      </Button>
      {isDesktopApp && (
        <>
          <Tooltip describeChild title={hasCloudCopy ? '' : t('Events stay on this computer.')}>
            <span>
              <Button
                variant="outlined"
                startIcon={<SyncIcon />}
                disabled={resync.resyncLoading || !hasCloudCopy}
                onClick={() => setIsConfirmingResync(true)}
              >
                {t('RESYNC')}
              </Button>
            </span>
          </Tooltip>
          <Button
            variant="outlined"
            startIcon={<FileUploadOutlined />}
            disabled={importLoading}
            onClick={() => void chooseAndImport()}
          >
            {t(importLoading ? 'Importing...' : 'IMPORT FROM FILE')}
          </Button>
        </>
      )}
      <Button
        startIcon={<LogoutIcon />}
        onClick={() => (isDesktopApp ? setIsConfirmingSignOut(true) : operations.signOut())}
        sx={{ ml: { sm: 'auto' } }}
      >
        {t('SIGN OUT')}
      </Button>

      <ConfirmationDialog
        open={isConfirmingResync}
        title={t('RESYNC_CONFIRM_TITLE')}
        description={t('RESYNC_CONFIRM_MESSAGE')}
        handleClose={() => setIsConfirmingResync(false)}
        handleAccept={() => {
          // The question closes before the work starts; progress then shows only as the disabled
          // button.
          setIsConfirmingResync(false);
          void resync.resync();
        }}
      />
      <ConfirmationDialog
        open={isConfirmingSignOut}
        title={t('SIGN_OUT_CONFIRM_TITLE')}
        description={t('SIGN_OUT_CONFIRM_MESSAGE')}
        handleClose={() => setIsConfirmingSignOut(false)}
        handleAccept={() => {
          // Reached on the desktop only, since in the browser the button signs out without opening
          // this dialog.
          setIsConfirmingSignOut(false);
          operations.signOut();
        }}
      />
      <ConfirmationDialog
        open={result !== null}
        title={t('Import completed')}
        description={result}
        hideCancel
        disableBackdropClose
        handleClose={() => void openImported()}
        handleAccept={() => void openImported()}
      />
    </Stack>
  );
}
