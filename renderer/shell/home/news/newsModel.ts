export const MAX_NEWS = 5;
const NEWS_KINDS = ['release', 'video', 'tutorial', 'announcement'] as const;

export interface NewsItem {
  id: string;
  title: string;
  summary: string;
  timestamp: string;
  /** A short label for the kind of news, such as "Announcement". */
  meta: string;
  kind: (typeof NEWS_KINDS)[number];
  cover_image?: string;
  cover_thumbnail?: string;
  external_link?: string;
}

const textOf = (value: unknown) =>
  typeof value === 'string' || typeof value === 'number' ? String(value) || undefined : undefined;

function normalizeNewsItem(raw: Record<string, unknown> | null): NewsItem | null {
  const [id, title, summary, timestamp] = [raw?.id, raw?.title, raw?.summary, raw?.timestamp].map(textOf);
  if (!raw || !id || !title || !summary || !timestamp) return null;
  return {
    id,
    title,
    summary,
    timestamp,
    meta: textOf(raw.meta) ?? 'Announcement',
    kind: NEWS_KINDS.find((kind) => kind === raw.kind) ?? 'announcement',
    cover_image: textOf(raw.cover_image),
    cover_thumbnail: textOf(raw.cover_thumbnail),
    external_link: textOf(raw.external_link),
  };
}

export function normalizeNewsItems(value: unknown): NewsItem[] {
  if (!Array.isArray(value)) return [];
  return (value as (Record<string, unknown> | null)[])
    .flatMap((raw) => normalizeNewsItem(raw) ?? [])
    .slice(0, MAX_NEWS);
}

export const coverOf = ({ cover_thumbnail, cover_image }: NewsItem): string | undefined =>
  cover_thumbnail ?? cover_image;
