/**
 * Makes every field of a GraphQL input required, except those that the form does not always send. When the schema gets
 * a new field, the compiler then reports each form that does not send it. Otherwise, the form would report "saved"
 * although a value was lost.
 */
export type FormInput<Input, Optional extends keyof Input = never> = Input &
  Record<Exclude<keyof Input, Optional>, unknown>;
