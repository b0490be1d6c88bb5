import type { DocumentNode } from '@apollo/client';
import { useApolloClient } from '@apollo/client/react';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import { useTranslation } from 'react-i18next';

/** Shown if the data of a side menu could not be loaded. */
export function MenuFailure({ queries }: { queries: DocumentNode[] }) {
  const { t } = useTranslation();
  const client = useApolloClient();
  // Errors are reported by the component that shows the data.
  const retry = () => void client.refetchQueries({ include: queries }).catch(() => undefined);
  return (
    <Alert severity="error" variant="outlined" sx={{ m: 1.5, color: 'text.primary' }}>
      {t('An error occurred')}
      <br />
      <Button size="small" onClick={retry} sx={{ px: 0, minWidth: 0 }}>
        {t('Retry')}
      </Button>
    </Alert>
  );
}
