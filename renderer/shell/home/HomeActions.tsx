import LogoutIcon from '@mui/icons-material/Logout';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { credentialsVar } from '../../data/reactiveVars';
import { isDesktopApp } from '../../data/runMode';
import { authOperations } from '../../data/session/authOperations';
import { ConfirmationDialog } from '../dialogs/ConfirmationDialog';

const { operations } = authOperations(credentialsVar);

/** What a signed-in user can do besides opening an event. */
export function HomeActions() {
  const { t } = useTranslation();
  const [isConfirming, setIsConfirming] = useState(false);
  return (
    <Stack direction="row" spacing={1.5} useFlexGap sx={{ flexWrap: 'wrap' }}>
      <Button
        startIcon={<LogoutIcon />}
        onClick={() => (isDesktopApp ? setIsConfirming(true) : operations.signOut())}
        sx={{ ml: 'auto' }}
      >
        {t('SIGN OUT')}
      </Button>
      <ConfirmationDialog
        open={isConfirming}
        title={t('SIGN_OUT_CONFIRM_TITLE')}
        description={t('SIGN_OUT_CONFIRM_MESSAGE')}
        handleClose={() => setIsConfirming(false)}
        handleAccept={() => {
          setIsConfirming(false);
          operations.signOut();
        }}
      />
    </Stack>
  );
}
