/**
 * Sizes that are used by several parts of the page, such as header, side drawer, tab bar and footer. In pixels, or as
 * CSS lengths.
 */
export const layout = {
  /** This CSS variable is set by the header, because its height varies. */
  headerHeight: 'var(--tvk-header-height, 64px)',
  railWidth: 48,
  tabBarHeight: 48,
  footerHeight: 32,
  /** The width of the collapsed race clocks. They fit into the right margin of the tabs. */
  clocksTabWidth: 24,
  /**
   * This CSS variable is set by the dock at the bottom of the window. Tabs leave this space below their content, so
   * that the dock never covers the end of the content.
   */
  bottomDockHeight: 'var(--tvk-bottom-dock-height, 0px)',
};
