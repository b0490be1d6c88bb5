const files = import.meta.glob<string>('../../../node_modules/flag-icons/flags/4x3/??.svg', {
  eager: true,
  import: 'default',
  query: '?url&no-inline',
});

export const COUNTRY_FLAG_IMAGES: Readonly<Record<string, string | undefined>> = Object.fromEntries(
  Object.entries(files).map(([path, address]) => [path.slice(-6, -4), address]),
);
