export const layout = {
  /** Set by the header, because its height varies. */
  headerHeight: 'var(--tvk-header-height, 64px)',
  railWidth: 48,
  tabBarHeight: 48,
  footerHeight: 32,
  /** The collapsed race clocks fit into the right margin of the tabs. */
  clocksTabWidth: 24,
  /** Set by the bottom dock. Tabs leave this space free, so that the dock never covers the end of their content. */
  bottomDockHeight: 'var(--tvk-bottom-dock-height, 0px)',
};
