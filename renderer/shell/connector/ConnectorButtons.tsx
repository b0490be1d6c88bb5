import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { connector, useConnectorView } from '../../data/connector/connector';
import { isAuthorized } from '../../data/connector/ConnectorStore';

export function ConnectorButtons({ onOpen, children }: { onOpen?: () => void; children?: ReactNode }) {
  const { t } = useTranslation();
  const { state, revoking } = useConnectorView();
  const opening = (mode: Parameters<typeof connector.openDialog>[0]) =>
    ({
      size: 'small',
      onClick: () => {
        onOpen?.();
        connector.openDialog(mode);
      },
    }) as const;
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1, flexShrink: 0 }}>
      {!isAuthorized(state) && (
        <Button variant="contained" {...opening('approval')}>
          {t('MCP_LEARN_MORE')}
        </Button>
      )}
      {state.grant && (
        <>
          <Button disabled={revoking} {...opening('details')}>
            {t('MCP_VIEW_DETAILS')}
          </Button>
          <Button disabled={revoking} {...opening('disconnect')}>
            {revoking ? t('MCP_REVOKING') : t('MCP_DISCONNECT')}
          </Button>
        </>
      )}
      {children}
    </Box>
  );
}
