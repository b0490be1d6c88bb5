const files = import.meta.glob<string>('../schema/*.graphql', {
  query: '?raw',
  import: 'default',
  eager: true,
});

/** The GraphQL schema describes the stored records as well as the messages. */
export const schemaText = Object.values(files).join('\n');
