import {
  parse,
  specifiedRules,
  validate,
  type DocumentNode,
  type GraphQLError,
  type GraphQLSchema,
} from 'graphql';

/** Even the longest document of the page has far fewer tokens. */
const MAX_TOKENS = 10_000;
const MAX_CACHED = 500;
/** Longer documents are not cached, so that a client cannot fill the memory. */
const MAX_CACHED_LENGTH = 20_000;

type Validate = (schema: GraphQLSchema, document: DocumentNode) => readonly GraphQLError[];

const validateAllRules: Validate = (schema, document) =>
  validate(schema, document, specifiedRules, { maxErrors: 5 });

/** The page sends the same few hundred documents all day, so each is parsed and validated only once. */
export class Documents {
  readonly #parsed = new Map<string, DocumentNode>();
  readonly #errors = new WeakMap<DocumentNode, readonly GraphQLError[]>();

  constructor(private readonly check = validateAllRules) {}

  parse = (text: unknown): DocumentNode => {
    const query = String(text);
    const cached = this.#parsed.get(query);
    if (cached) return cached;
    const document = parse(query, { maxTokens: MAX_TOKENS, noLocation: true });
    if (query.length > MAX_CACHED_LENGTH) return document;
    if (this.#parsed.size >= MAX_CACHED) this.#parsed.clear();
    this.#parsed.set(query, document);
    return document;
  };

  validate: Validate = (schema, document) => {
    const cached = this.#errors.get(document);
    if (cached) return cached;
    const errors = this.check(schema, document);
    this.#errors.set(document, errors);
    return errors;
  };
}
