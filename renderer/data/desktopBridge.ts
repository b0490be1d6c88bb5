import type { DesktopBridge } from '../../main/bridge/DesktopBridge';

/** The functions that the desktop application offers to the page. Undefined in a web browser. */
export const desktopBridge = (globalThis as { desktopBridge?: DesktopBridge }).desktopBridge;
