import type { Window as TestWindow } from 'happy-dom';
import { readSettings } from '../../settings/settings';

const { cloudUrl, connectivityProbeUrls } = readSettings({});
const outside = [cloudUrl, ...connectivityProbeUrls];

// The page checks the connection to the internet and the cloud. In tests, both checks must fail, even if this computer
// is online.
(window as unknown as TestWindow).happyDOM.settings.fetch.interceptor = {
  beforeAsyncRequest: ({ request }) =>
    outside.some((address) => request.url.startsWith(address))
      ? Promise.reject(new TypeError('Failed to fetch'))
      : Promise.resolve(),
};
