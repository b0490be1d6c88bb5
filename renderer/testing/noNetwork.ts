import type { Window as TestWindow } from 'happy-dom';
import { readSettings } from '../../settings/settings';

const { cloudUrl, connectivityProbeUrls } = readSettings({});
const outside = [cloudUrl, ...connectivityProbeUrls];

// The page looks for the internet and the cloud by itself. In a test it finds neither, whatever runs on this computer.
(window as unknown as TestWindow).happyDOM.settings.fetch.interceptor = {
  beforeAsyncRequest: ({ request }) =>
    outside.some((address) => request.url.startsWith(address))
      ? Promise.reject(new TypeError('Failed to fetch'))
      : Promise.resolve(),
};
