import SmartToyOutlined from '@mui/icons-material/SmartToyOutlined';
import Box from '@mui/material/Box';
import IconButton from '@mui/material/IconButton';
import Stack from '@mui/material/Stack';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useConnectorView } from '../../data/connector/connector';
import { isAuthorized } from '../../data/connector/ConnectorStore';
import { ConnectorButtons } from './ConnectorButtons';
import { connectorPermissionLabels, connectorStatusKey, formatConnectorDateTime } from './connectorLabels';

/** Shows in the footer whether an AI assistant has access to the account's events. */
export function ConnectorStatusButton() {
  const { t } = useTranslation();
  const { state } = useConnectorView();
  const [isOpen, setOpen] = useState(false);
  const { grant } = state;
  const authorized = isAuthorized(state);
  const status = t(
    connectorStatusKey(state) ?? (state.kind === 'expired' ? 'MCP_EXPIRED' : 'MCP_STATUS_NOT_CONNECTED'),
  );

  const panel = (
    <Stack spacing={1.5} sx={{ p: 1 }}>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 1.5 }}>
        <SmartToyOutlined />
        <div>
          <Typography variant="subtitle2">{t('MCP_STATUS_LABEL')}</Typography>
          <Typography variant="body2" role="status">
            {status}
          </Typography>
        </div>
      </Box>
      {grant ? (
        <>
          <Term label={t('MCP_PERMISSIONS')} value={connectorPermissionLabels(grant, t)} />
          <Term label={t('MCP_EXPIRY')} value={formatConnectorDateTime(grant.expiresAt)} />
        </>
      ) : (
        <Typography variant="body2">{t('MCP_APPROVAL_DESCRIPTION')}</Typography>
      )}
      <ConnectorButtons onOpen={() => setOpen(false)} />
    </Stack>
  );
  return (
    <Tooltip
      arrow
      describeChild
      disableInteractive={false}
      placement="top"
      title={panel}
      open={isOpen}
      onOpen={() => setOpen(true)}
      onClose={() => setOpen(false)}
      slotProps={{ tooltip: { sx: { width: 330, maxWidth: 330 } } }}
    >
      <IconButton
        size="small"
        aria-label={`${t('MCP_STATUS_LABEL')}: ${status}`}
        onClick={() => setOpen(true)}
        sx={{ p: 0 }}
      >
        <SmartToyOutlined
          fontSize="small"
          color={authorized ? 'success' : 'disabled'}
          data-authorized={authorized}
        />
      </IconButton>
    </Tooltip>
  );
}

function Term({ label, value }: { label: string; value: string }) {
  return (
    <div>
      <Typography variant="caption" sx={{ opacity: 0.7 }}>
        {label}
      </Typography>
      <Typography variant="body2">{value}</Typography>
    </div>
  );
}
