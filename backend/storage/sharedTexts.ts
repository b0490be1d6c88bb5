type MaybeText = string | null | undefined;

/**
 * Answers a text that was seen before as that very text. Hundreds of thousands of passings name the same few races,
 * checkpoints and readers; so each name is kept in memory once.
 */
export function createTextPool(): <Text extends MaybeText>(text: Text) => Text {
  const texts = new Map<string, string>();
  return <Text extends MaybeText>(text: Text) => {
    if (!text) return text;
    const known = texts.get(text);
    if (known === undefined) texts.set(text, text);
    return (known ?? text) as Text;
  };
}
