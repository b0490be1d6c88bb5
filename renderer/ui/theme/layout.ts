/** Measures that header, rail, drawer, tab bar and footer share, in pixels or as style lengths. */
export const layout = {
  /** Published by the header, which knows how tall it is. */
  headerHeight: 'var(--tvk-header-height, 64px)',
  railWidth: 48,
  tabBarHeight: 48,
  footerHeight: 32,
};
