/**
 * The fields that a form has to send: all fields of an input, except those it sends only sometimes or never. If the
 * input gets a new field, the compiler reports the forms without it. Otherwise the operator would see "saved" although
 * a value was lost.
 */
export type FormInput<Input, Optional extends keyof Input = never> = Input &
  Record<Exclude<keyof Input, Optional>, unknown>;
