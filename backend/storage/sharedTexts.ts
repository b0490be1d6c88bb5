type MaybeText = string | null | undefined;

/** Keeps equal strings in memory only once. Hundreds of thousands of passings contain the same few names. */
export function createTextPool(): <Text extends MaybeText>(text: Text) => Text {
  const texts = new Map<string, string>();
  return <Text extends MaybeText>(text: Text) => {
    if (!text) return text;
    const known = texts.get(text);
    if (known === undefined) texts.set(text, text);
    return (known ?? text) as Text;
  };
}
