import SmartToyOutlined from '@mui/icons-material/SmartToyOutlined';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { Fragment } from 'react';
import { useTranslation } from 'react-i18next';
import { connector, useConnectorView } from '../../data/connector/connector';
import type { ConnectorGrant } from '../../domain/contracts/connectorResponses';
import { ClosableDialog, DialogBox } from '../../ui/dialogs/ClosableDialog';
import {
  connectorOrganizationName,
  connectorPermissionLabels,
  formatConnectorDateTime,
} from './connectorLabels';

export function ConnectorApprovalDialog() {
  const { t } = useTranslation();
  return (
    <ClosableDialog
      icon={SmartToyOutlined}
      title={t('MCP_APPROVAL_DIALOG_TITLE')}
      closeLabel={t('MCP_CLOSE')}
      onClose={connector.closeDialog}
      actions={
        <Button variant="contained" onClick={connector.closeDialog}>
          {t('MCP_APPROVAL_GOT_IT')}
        </Button>
      }
    >
      <Typography>{t('MCP_APPROVAL_DESCRIPTION')}</Typography>
    </ClosableDialog>
  );
}

interface GrantDialogProps {
  mode: 'details' | 'disconnect';
  grant: ConnectorGrant;
}

export function ConnectorGrantDialog({ mode, grant }: GrantDialogProps) {
  const { t } = useTranslation();
  const { state, revoking, isRevokeUncertain } = useConnectorView();
  const isDetails = mode === 'details';
  const organization = connectorOrganizationName(grant.organizationName, t);
  const terms = [
    [t('MCP_APPLICATION'), grant.applicationName],
    [t('MCP_SCOPE'), t(`MCP_SCOPE_${grant.scope.id.toUpperCase()}`)],
    [t('MCP_PERMISSIONS'), connectorPermissionLabels(grant, t)],
    [t('MCP_EVENTS'), isDetails && grant.scope.eventNames.join(' · ')],
    [t('MCP_DURATION'), isDetails && t(`MCP_DURATION_${grant.consentDuration.toUpperCase()}`)],
    [t('MCP_EXPIRY'), formatConnectorDateTime(grant.expiresAt)],
  ] as const;

  return (
    <ClosableDialog
      icon={SmartToyOutlined}
      title={isDetails ? t('MCP_PERSONAL_DETAILS') : t('MCP_DISCONNECT_TITLE')}
      closeLabel={t('MCP_CLOSE')}
      canClose={!revoking}
      onClose={connector.closeDialog}
      actions={<GrantActions mode={mode} grant={grant} />}
    >
      <DialogBox>
        <Typography>
          {t('MCP_YOUR_ACCOUNT')}: <b>{state.accountEmail ?? t('MCP_UNVERIFIED')}</b>
        </Typography>
        <Typography>
          {t('MCP_ORGANIZATION')}: <b>{organization}</b>
        </Typography>
      </DialogBox>
      <Alert severity="info">
        {isDetails
          ? t('MCP_PERSONAL_CONNECTION')
          : t('MCP_DISCONNECT_INTRO', { application: grant.applicationName, organization })}
      </Alert>
      <Box
        component="dl"
        sx={{ display: 'grid', gridTemplateColumns: 'auto 1fr', gap: '8px 24px', overflowWrap: 'anywhere' }}
      >
        {terms
          .filter(([, value]) => value)
          .map(([term, value]) => (
            <Fragment key={term}>
              <Typography component="dt" variant="body2" sx={{ color: 'text.secondary' }}>
                {term}
              </Typography>
              <Typography component="dd" variant="body2">
                {value}
              </Typography>
            </Fragment>
          ))}
      </Box>
      {!isDetails && <Typography variant="body2">{t('MCP_SHARED_SESSIONS')}</Typography>}
      {!isDetails && (
        <Typography variant="body2" sx={{ color: 'text.secondary' }}>
          {t('MCP_OTHER_USERS')}
        </Typography>
      )}
      {isRevokeUncertain && <Alert severity="warning">{t('MCP_REVOCATION_UNCERTAIN')}</Alert>}
    </ClosableDialog>
  );
}

function GrantActions({ mode, grant }: GrantDialogProps) {
  const { t } = useTranslation();
  const { state, revoking, isRevokeUncertain } = useConnectorView();
  const isDetails = mode === 'details';
  const label = isDetails ? t('MCP_DISCONNECT') : t('MCP_DISCONNECT_CHATGPT');
  return (
    <>
      <Button disabled={revoking} onClick={connector.closeDialog}>
        {isDetails ? t('MCP_CLOSE') : t('MCP_CANCEL')}
      </Button>
      {isRevokeUncertain ? (
        <Button variant="outlined" onClick={() => void connector.refresh()}>
          {t('MCP_VERIFY_STATUS')}
        </Button>
      ) : (
        <Button
          variant={isDetails ? 'outlined' : 'contained'}
          disabled={revoking || state.grant?.id !== grant.id}
          onClick={() => (isDetails ? connector.openDialog('disconnect') : void connector.revoke())}
        >
          {revoking ? t('MCP_REVOKING') : label}
        </Button>
      )}
    </>
  );
}
