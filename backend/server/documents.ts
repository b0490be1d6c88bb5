import {
  parse,
  specifiedRules,
  validate,
  type DocumentNode,
  type GraphQLError,
  type GraphQLSchema,
} from 'graphql';

/** Far more than the longest document of the page. */
const MAX_TOKENS = 10_000;
const MAX_KEPT = 500;
/** The page's are shorter; whoever sends longer ones must not fill the memory with them. */
const LONGEST_KEPT = 20_000;

type Validate = (schema: GraphQLSchema, document: DocumentNode) => readonly GraphQLError[];

const byAllRules: Validate = (schema, document) =>
  validate(schema, document, specifiedRules, { maxErrors: 5 });

/** The page sends the same few hundred documents all day: each is read and checked once. */
export class Documents {
  readonly #parsed = new Map<string, DocumentNode>();
  readonly #errors = new WeakMap<DocumentNode, readonly GraphQLError[]>();

  constructor(private readonly check = byAllRules) {}

  parse = (text: unknown): DocumentNode => {
    const query = String(text);
    const known = this.#parsed.get(query);
    if (known) return known;
    const document = parse(query, { maxTokens: MAX_TOKENS, noLocation: true });
    if (query.length > LONGEST_KEPT) return document;
    if (this.#parsed.size >= MAX_KEPT) this.#parsed.clear();
    this.#parsed.set(query, document);
    return document;
  };

  validate: Validate = (schema, document) => {
    const known = this.#errors.get(document);
    if (known) return known;
    const errors = this.check(schema, document);
    this.#errors.set(document, errors);
    return errors;
  };
}
