const files = import.meta.glob<string>('../schema/*.graphql', {
  query: '?raw',
  import: 'default',
  eager: true,
});

/** The schema as it is written: it describes the stored records as well as what travels. */
export const schemaText = Object.values(files).join('\n');
