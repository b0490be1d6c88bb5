/**
 * The texts of one area of the page. The key is the English text itself, or a code or
 * dotted name, which then has an `en` text too. Null: the page shows the English text.
 * A key with the ending "_plural" holds the text for every count but 1.
 */
export type Texts<Key extends string = string> = Record<
  Key,
  { en?: string; es: string | null; pt: string | null }
>;

export type Language = 'en' | 'es' | 'pt';
