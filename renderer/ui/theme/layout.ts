/** Measures that header, rail, drawer, tab bar and footer share, in pixels or as style lengths. */
export const layout = {
  /** Published by the header, which knows how tall it is. */
  headerHeight: 'var(--tvk-header-height, 64px)',
  railWidth: 48,
  tabBarHeight: 48,
  footerHeight: 32,
  /** The folded race clocks stand in the space that tabs leave at the right of their content. */
  clocksTabWidth: 24,
  /** Published by the dock at the bottom edge: what a tab keeps free below its content, to be scrolled clear of it. */
  bottomDockHeight: 'var(--tvk-bottom-dock-height, 0px)',
};
