/** Sizes that the header, rail, drawer, tab bar and footer share, in pixels or as CSS lengths. */
export const layout = {
  /** Set by the header, whose height varies. */
  headerHeight: 'var(--tvk-header-height, 64px)',
  railWidth: 48,
  tabBarHeight: 48,
  footerHeight: 32,
  /** The collapsed race clocks fit into the right margin of the tabs. */
  clocksTabWidth: 24,
  /**
   * Set by the dock at the bottom edge. Tabs leave this space below their content, so that it can be scrolled above the
   * dock.
   */
  bottomDockHeight: 'var(--tvk-bottom-dock-height, 0px)',
};
