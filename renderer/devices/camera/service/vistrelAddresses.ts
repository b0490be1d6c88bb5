import { withLaunch } from '../../../../settings/launch';
import { settings } from '../../../settings';

const SERVICE_ENDPOINT = /^https:\/\/[a-z0-9]+\.appsync-api\.[a-z0-9-]+\.amazonaws\.com\/graphql$/;
const CAMERA_ID = /^cam_[0-9a-f]{32}$/;

/** The stand-in for the cloud, if there is one. Besides the real service, this is the only trusted origin. */
export const STAND_IN_ORIGIN = settings.usesStandIn ? settings.cloudUrl : null;

export const isThisComputer = ({ hostname }: URL) => hostname === 'localhost' || hostname === '127.0.0.1';

/** Whether the user's ID token may be sent to this address. */
export function isServiceEndpoint(url: string, standInOrigin: string | null): boolean {
  return (
    SERVICE_ENDPOINT.test(url) ||
    (standInOrigin !== null && url === withLaunch(`${standInOrigin}/graphql`, settings.launch))
  );
}

function sitePage(origin: string, path: string): string {
  if (!URL.canParse(origin)) return '';
  const url = new URL(origin);
  const isSafe = url.protocol === 'https:' || (url.protocol === 'http:' && isThisComputer(url));
  return isSafe && url.origin === origin ? origin + path : '';
}

/** Returns an empty string if the link would not be safe. */
export function vistrelCameraPageUrl(cameraId: string, origin = settings.cloudSiteOrigin): string {
  return CAMERA_ID.test(cameraId) ? sitePage(origin, `/vistrels/${cameraId}`) : '';
}

export const vistrelDevicesPageUrl = () => sitePage(settings.cloudSiteOrigin, '/devices');
