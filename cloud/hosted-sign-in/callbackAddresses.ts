const DESKTOP_CALLBACK = 'tavik-kv://oauth/callback';

/** Sign-in codes are sent only to the desktop application, or to the web app on this computer. */
export function isAllowedCallback(address: string | null): address is string {
  if (address === DESKTOP_CALLBACK) return true;
  const url = address && URL.canParse(address) ? new URL(address) : null;
  return url !== null && isOnThisComputer(url) && url.pathname === '/signin' && url.search === '';
}

export function isAllowedSignOutPage(address: string | null): address is string {
  const url = address && URL.canParse(address) ? new URL(address) : null;
  return url !== null && isOnThisComputer(url);
}

function isOnThisComputer(url: URL): boolean {
  return (
    /^https?:$/.test(url.protocol) &&
    ['localhost', 'tvk.localhost', '127.0.0.1', '[::1]'].includes(url.hostname)
  );
}
