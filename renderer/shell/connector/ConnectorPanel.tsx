import SmartToyOutlined from '@mui/icons-material/SmartToyOutlined';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Chip from '@mui/material/Chip';
import MenuItem from '@mui/material/MenuItem';
import Stack from '@mui/material/Stack';
import TextField from '@mui/material/TextField';
import Typography from '@mui/material/Typography';
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { connector, useConnectorView } from '../../data/connector/connector';
import { isAuthorized } from '../../data/connector/ConnectorStore';
import { connectionContextKey } from '../../domain/contracts/connectorProtocol';
import { ConnectorButtons } from './ConnectorButtons';
import { connectorOrganizationName, connectorStatusKey } from './connectorLabels';

/** Before the sign-in, the panel only describes the feature. */
export function ConnectorPanel({ isAuthenticated }: { isAuthenticated: boolean }) {
  const { t } = useTranslation();
  const { hasDiscoveryFailed, organizations, configuration, state } = useConnectorView();
  useEffect(() => {
    if (connector.getSnapshot().state.kind !== 'loading') void connector.refresh();
  }, []);

  return (
    <Stack spacing={1}>
      {(hasDiscoveryFailed || state.kind === 'error') && (
        <Alert
          severity="warning"
          action={
            <Button color="inherit" size="small" onClick={() => void connector.discover()}>
              {t('MCP_RETRY')}
            </Button>
          }
        >
          {t('MCP_STATUS_ERROR_DESCRIPTION')}
        </Alert>
      )}
      {organizations.length > 1 && (
        <TextField
          select
          size="small"
          label={t('MCP_ORGANIZATION')}
          value={connectionContextKey(configuration?.context)}
          onChange={({ target }) => void connector.choose(target.value)}
        >
          {organizations.map(({ context, organizationName }) => (
            <MenuItem key={connectionContextKey(context)} value={connectionContextKey(context)}>
              {connectorOrganizationName(organizationName, t)}
            </MenuItem>
          ))}
        </TextField>
      )}
      <ConnectorBannerView label={isAuthenticated ? t('MCP_BANNER_LABEL') : t('MCP_PROMO_LABEL')} />
    </Stack>
  );
}

function ConnectorBannerView({ label }: { label: string }) {
  const { t } = useTranslation();
  const { state, configuration, revoking } = useConnectorView();
  const statusKey = connectorStatusKey(state);
  const linkedTitle = isAuthorized(state) ? t('MCP_CHATGPT_TITLE') : t('MCP_COMPACT_TITLE');
  const organization = connectorOrganizationName(configuration?.organizationName ?? '', t);
  const account = state.accountEmail && (
    <>
      <b>{state.accountEmail}</b> · {organization}
    </>
  );

  return (
    <Box
      component="section"
      aria-label={label}
      sx={{
        display: 'flex',
        alignItems: 'center',
        gap: 2,
        px: 2.5,
        py: 1.5,
        borderRadius: 3,
        border: 1,
        borderColor: 'divider',
        bgcolor: 'custom.menuBackground',
        backgroundImage: 'linear-gradient(100deg, #1970ff2e, #e61e7824)',
      }}
    >
      <SmartToyOutlined />
      <Box aria-live="polite" sx={{ flex: 1, minWidth: 0 }}>
        <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', columnGap: 1.5 }}>
          <Typography sx={{ fontWeight: 600 }}>
            {state.grant ? linkedTitle : t('MCP_APPROVAL_TITLE')}
          </Typography>
          <Chip
            size="small"
            variant="outlined"
            color={isAuthorized(state) ? 'success' : 'default'}
            label={t(statusKey ?? 'MCP_UNVERIFIED')}
          />
        </Box>
        <Typography variant="body2" sx={{ color: 'text.secondary' }}>
          {state.grant ? account : t('MCP_APPROVAL_DESCRIPTION')}
        </Typography>
      </Box>
      <ConnectorButtons>
        {statusKey === null && (
          <Button size="small" disabled={revoking} onClick={() => void connector.refresh()}>
            {t('MCP_VERIFY_STATUS')}
          </Button>
        )}
      </ConnectorButtons>
    </Box>
  );
}
