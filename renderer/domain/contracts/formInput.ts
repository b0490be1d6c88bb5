/**
 * What a form sends: every field of an input, but for those that it sends at times or leaves to others. The compiler then
 * asks the form for each new one; without it the operator would read "saved", and his value were gone.
 */
export type FormInput<Input, Optional extends keyof Input = never> = Input &
  Record<Exclude<keyof Input, Optional>, unknown>;
