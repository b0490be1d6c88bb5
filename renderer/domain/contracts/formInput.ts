/**
 * What a form sends: every field of an input but those that are saved elsewhere. The compiler then asks the form for
 * each new one; without it the operator would read "saved", and his value were gone.
 */
export type FormInput<Input, SavedElsewhere extends keyof Input = never> = Input &
  Record<Exclude<keyof Input, SavedElsewhere>, unknown>;
