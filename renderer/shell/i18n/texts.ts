/**
 * The texts of one area of the page. The key is the English text itself, or a code or
 * dotted name, which then has an `en` text too.
 */
export type Texts = Record<string, { en?: string; es: string; pt: string }>;

export type Language = 'en' | 'es' | 'pt';
