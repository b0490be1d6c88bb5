import { isDesktopApp } from '../data/runMode';
import { settings } from '../settings';

type AnalyticsTag = (command: string, ...values: unknown[]) => void;

declare global {
  var dataLayer: unknown[] | undefined;
  /** Defined only if the build configures an analytics URL. */
  var gtag: AnalyticsTag | undefined;
}

/** Does nothing if the build configures no analytics URL. */
export function installAnalytics(): void {
  if (isDesktopApp) installPlainTag();
  else installLoadedTag();
}

/** The desktop window has access to the tokens and the bridge, so it must not run a remote script. */
function installPlainTag(): void {
  const { analyticsUrl } = settings;
  if (!analyticsUrl) return;

  globalThis.gtag ??= (command, name, parameters) => {
    if (command !== 'event') return;
    const body = JSON.stringify({ name, parameters });
    void fetch(analyticsUrl, { method: 'POST', body, keepalive: true }).catch(() => {});
  };
}

function installLoadedTag(): void {
  const { analyticsUrl, analyticsMeasurementId: id } = settings;
  if (!analyticsUrl || !id) return;

  const queue = (globalThis.dataLayer ??= []);
  globalThis.gtag ??= function () {
    // eslint-disable-next-line prefer-rest-params -- The loaded script ignores arrays.
    queue.push(arguments);
  };
  if (!document.querySelector(`script[src*="${CSS.escape(id)}"]`)) {
    const script = document.createElement('script');
    script.async = true;
    script.src = `${analyticsUrl}/gtag/js?id=${encodeURIComponent(id)}`;
    document.head.append(script);
  }
  globalThis.gtag('js', new Date());
  globalThis.gtag('config', id);
}
