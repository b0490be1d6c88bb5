/*
 * Sets the lint rules for the whole repository, from general ones for TypeScript to bans that hold
 * only in certain folders. Entries apply in order to the files they match, and a later entry
 * replaces the options of the same rule instead of merging them. The type-aware rules read
 * tsconfig.json, so a TypeScript file must belong to that project to be linted.
 */
import hooks from 'eslint-plugin-react-hooks';
import tseslint from 'typescript-eslint';

/**
 * Banned by name in the domain folders listed in the last entry; a further page or network global
 * has to be added here to be caught.
 */
const browserGlobals = [
  'window',
  'document',
  'localStorage',
  'navigator',
  'fetch',
  'setTimeout',
  'setInterval',
];

/**
 * The first entry has only ignores, which excludes those paths from every other entry. The two
 * bans under no-restricted-syntax cover separate folders, renderer and backend; if their patterns
 * overlapped, the later ban would switch off the earlier one for the shared files.
 */
export default tseslint.config(
  { ignores: ['dist/', '.cache/', 'node_modules/', '**/generated/'] },
  ...tseslint.configs.recommended,
  {
    files: ['**/*.{ts,tsx}'],
    languageOptions: { parserOptions: { project: 'tsconfig.json', tsconfigRootDir: import.meta.dirname } },
    rules: {
      '@typescript-eslint/no-floating-promises': 'error',
      '@typescript-eslint/no-misused-promises': 'error',
    },
  },
  {
    files: ['**/*.{ts,tsx}'],
    // In tests, matchers and parsed responses have no type. The expectations check their values instead.
    ignores: ['**/*.test.{ts,tsx}'],
    rules: {
      '@typescript-eslint/no-unsafe-argument': 'error',
      '@typescript-eslint/no-unsafe-assignment': 'error',
      '@typescript-eslint/no-unsafe-call': 'error',
      '@typescript-eslint/no-unsafe-enum-comparison': 'error',
      '@typescript-eslint/no-unsafe-member-access': 'error',
      '@typescript-eslint/no-unsafe-return': 'error',
      '@typescript-eslint/no-unsafe-unary-minus': 'error',
    },
  },
  {
    files: ['renderer/**/*.{ts,tsx}', 'screens/**/*.{ts,tsx}'],
    plugins: { 'react-hooks': hooks },
    rules: { 'react-hooks/rules-of-hooks': 'error', 'react-hooks/exhaustive-deps': 'error' },
  },
  {
    rules: {
      '@typescript-eslint/consistent-type-imports': 'error',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
      eqeqeq: ['error', 'always', { null: 'ignore' }],
    },
  },
  {
    files: ['renderer/**/*.{ts,tsx}'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector: 'Property[key.name=/^(refetchQueries|include)$/] > ArrayExpression > Literal',
          message: 'Name the generated document: a misspelt text would refetch nothing.',
        },
      ],
    },
  },
  {
    files: ['backend/**/*.ts'],
    ignores: ['**/*.test.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector: 'NewExpression[callee.name="GraphQLError"] > :matches(Literal, TemplateLiteral)',
          message: 'Throw a Refusal of backend/refusals.ts: its reasons are all translated.',
        },
      ],
    },
  },
  {
    // Rules, formats and results run in every process, so they must not use the page, the network or the clock.
    files: ['renderer/domain/{rules,formats,results,course}/**/*.ts'],
    ignores: ['**/*.test.ts'],
    rules: {
      'no-restricted-globals': ['error', ...browserGlobals],
      'no-restricted-properties': [
        'error',
        { object: 'Date', property: 'now', message: 'Take the time as an argument.' },
        { object: 'Math', property: 'random' },
      ],
    },
  },
);
