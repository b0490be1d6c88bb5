/**
 * The texts of one area of the page. The key is the English text, or a code that has a separate `en` text. Null means
 * that the English text is shown. A key that ends in "_plural" has the text for every count except 1.
 */
export type Texts<Key extends string = string> = Record<
  Key,
  { en?: string; es: string | null; pt: string | null }
>;

export type Language = 'en' | 'es' | 'pt';
