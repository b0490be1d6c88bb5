import type { TFunction } from 'i18next';
import { isAuthorized, type ConnectorStatus } from '../../data/connector/ConnectorStore';
import { pageLocale } from '../../domain/formats/pageLocale';
import type { ConnectorGrant } from '../../domain/contracts/connectorResponses';

const PERMISSION_KEYS = {
  read_data: 'MCP_PERMISSION_READ',
  manage_participants: 'MCP_PERMISSION_PARTICIPANTS',
  configure_event: 'MCP_PERMISSION_CONFIGURE',
  manage_cloud_devices: 'MCP_PERMISSION_DEVICES',
};

/** The service's names for unnamed organizations, in the language in which the account was created. */
const UNNAMED = ['', 'Organización sin nombre', 'Organização sem nome', 'Unnamed organization'];

export const connectorPermissionLabels = ({ permissions }: ConnectorGrant, t: TFunction): string =>
  permissions.map((id) => t(PERMISSION_KEYS[id])).join(' · ');

export const connectorOrganizationName = (name: string, t: TFunction): string =>
  UNNAMED.includes(name) ? t('MCP_ORGANIZATION_UNNAMED') : name;

export function formatConnectorDateTime(instant: string): string {
  const parts = {
    year: 'numeric',
    month: 'short',
    day: 'numeric',
    hour: 'numeric',
    minute: '2-digit',
    timeZoneName: 'short',
  } as const;
  return new Date(instant).toLocaleString(pageLocale(), parts);
}

/** Returns a translation key, or null if the service does not report whether the account may connect. */
export function connectorStatusKey(state: ConnectorStatus): string | null {
  if (!state.grant) return 'MCP_APPROVAL_PENDING';
  if (state.canLink === undefined) return null;
  if (!state.canLink) return 'MCP_ROLE_BLOCKED';
  return isAuthorized(state) ? 'MCP_LINKED' : 'MCP_EXPIRED';
}
