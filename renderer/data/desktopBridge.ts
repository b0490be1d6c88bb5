import type { DesktopBridge } from '../../main/bridge/DesktopBridge';

/** The machine behind the page; undefined in a web browser. */
export const desktopBridge = (globalThis as { desktopBridge?: DesktopBridge }).desktopBridge;
