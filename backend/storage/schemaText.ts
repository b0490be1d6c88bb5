const files = import.meta.glob<string>('../schema/*.graphql', {
  query: '?raw',
  import: 'default',
  eager: true,
});

/**
 * The GraphQL schema describes the stored records as well as the messages. A single character outside Latin-1, such as
 * an arrow in a comment, makes the import of readings 10 % slower, because all names then take two bytes per character.
 */
export const schemaText = Object.values(files).join('\n');
