import type { CodegenConfig } from '@graphql-codegen/cli';

const types = {
  scalars: { AWSJSON: 'string', AWSEmail: 'string', AWSDateTime: 'string', Json: 'unknown', ID: 'string' },
  enumsAsTypes: true,
  useTypeImports: true,
  skipTypename: true,
  maybeValue: 'T | null',
};
const operations = 'renderer/data/operations';

const config: CodegenConfig = {
  schema: 'backend/schema/*.graphql',
  generates: {
    // The types of the schema's records, for the plain functions that all processes share.
    'renderer/domain/generated/records.ts': { plugins: ['typescript'], config: types },
    'renderer/data/generated/': {
      preset: 'client',
      documents: [`${operations}/*.graphql`],
      presetConfig: { fragmentMasking: false },
      config: types,
    },
    // Alternative documents for operations that already have a document.
    'renderer/data/generated/variants/': {
      preset: 'client',
      documents: [`${operations}/variants/*.graphql`, `${operations}/fragments.graphql`],
      presetConfig: { fragmentMasking: false },
      config: types,
    },
    'backend/generated/resolvers.ts': {
      plugins: ['typescript', 'typescript-resolvers'],
      config: { ...types, contextType: '../resolvers/backendContext#BackendContext' },
    },
  },
};

export default config;
