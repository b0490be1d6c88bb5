import { coverOf, normalizeNewsItems, type NewsItem } from './newsModel';

/* The cache makes the start faster, and provides news without internet. Failures are ignored. */

const HOME_NEWS_CACHE_KEY = 'tvk.home.news.v1';
const HOME_NEWS_IMAGE_CACHE = 'tvk-home-news-images-v1';

export function readNewsCache(): NewsItem[] {
  try {
    const stored = JSON.parse(localStorage.getItem(HOME_NEWS_CACHE_KEY) ?? '{}') as { items?: unknown };
    return normalizeNewsItems(stored.items);
  } catch {
    return [];
  }
}

export function writeNewsCache(items: readonly NewsItem[]): void {
  try {
    if (items.length === 0) return localStorage.removeItem(HOME_NEWS_CACHE_KEY);
    const record = { schema_version: 1, cached_at: new Date().toISOString(), items };
    localStorage.setItem(HOME_NEWS_CACHE_KEY, JSON.stringify(record));
  } catch {
    return;
  }
  for (const cover of items.flatMap((item) => coverOf(item) ?? [])) cacheCover(cover).catch(() => {});
}

async function cacheCover(address: string): Promise<void> {
  await (await caches.open(HOME_NEWS_IMAGE_CACHE)).add(address);
}

export async function readCachedCover(address: string): Promise<Blob | undefined> {
  try {
    return await (await (await caches.open(HOME_NEWS_IMAGE_CACHE)).match(address))?.blob();
  } catch {
    return undefined;
  }
}
