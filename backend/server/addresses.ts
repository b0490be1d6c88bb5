import { hostname, networkInterfaces } from 'node:os';
import { SCREENS_PORT_COUNT } from '../../settings/settings';

const LOOPBACK = /^(::1$|(::ffff:)?127\.)/;

export const isLoopbackAddress = (address: string | undefined): boolean => LOOPBACK.test(address ?? '');

function isOwnName(name: string): boolean {
  const wanted = name.toLowerCase().replace(/^\[|\]$/g, '');
  if (['localhost', '127.0.0.1', '::1'].includes(wanted)) return true;
  const own = hostname().toLowerCase();
  if ([own, `${own}.local`].includes(wanted)) return true;
  return Object.values(networkInterfaces()).some((addresses) =>
    addresses?.some(({ address }) => address === wanted),
  );
}

/** Without this check of the `Host` header, a foreign website could reach the backend through its own domain name. */
export function isOwnHost(host: string | undefined, port: number): boolean {
  const parts = /^(.+):(\d+)$/.exec(host ?? '');
  return parts !== null && Number(parts[2]) === port && isOwnName(parts[1] as string);
}

export function isScreenOrigin(origin: string | undefined, screensPort: number): boolean {
  const parts = /^http:\/\/(.+):(\d+)$/.exec(origin ?? '');
  if (!parts) return false;
  const port = Number(parts[2]);
  return port >= screensPort && port < screensPort + SCREENS_PORT_COUNT && isOwnName(parts[1] as string);
}

/**
 * The application's page is a file, and programs on this computer send no origin. "null" is refused, because a frame of
 * any website can send it.
 */
export function isAllowedOrigin(
  origin: string | undefined,
  isLoopback: boolean,
  screensPort: number,
  developmentOrigins: readonly string[],
): boolean {
  if (origin === undefined) return isLoopback;
  return origin === 'file://' || isScreenOrigin(origin, screensPort) || developmentOrigins.includes(origin);
}
