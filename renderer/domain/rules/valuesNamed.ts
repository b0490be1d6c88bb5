/**
 * Builds frozen objects whose keys equal their values: `valuesNamed('A')` gives `{ A: 'A' }`.
 */
type ValuesNamed<Name extends string> = { readonly [Key in Name]: Key };

export function valuesNamed<const Name extends string>(...names: Name[]): ValuesNamed<Name> {
  return Object.freeze(Object.fromEntries(names.map((name) => [name, name]))) as ValuesNamed<Name>;
}
