/*
 * Provides the text inputs of the participant record, bound to one form state: they read their
 * value from state.form and report edits as partial changes. The general field adds the translated
 * label and any validation problem. The email and phone fields build on it, normalize their text
 * on blur and show doubtful input in warning colours. Custom fields are generated from the labels
 * in the state.
 */
import { TextField, type TextFieldProps } from '@mui/material';
import { useTranslation } from 'react-i18next';
import { toSnakeKey } from '../../domain/rules/toSnakeKey';
import { normalizeEmailInput, normalizePhoneInput } from '../form/contactFields';
import type { ParticipantForm } from './participantForm';
import type { ParticipantFormState } from './useParticipantForm';

/**
 * Keeps only the names of fields that hold strings, since other names map to never and vanish from
 * the union. This lets the text of the input be stored under the name directly.
 */
type TextFieldName = {
  [Name in keyof ParticipantForm]: ParticipantForm[Name] extends string ? Name : never;
}[keyof ParticipantForm];

export type EditedParticipantForm = Pick<
  ParticipantFormState,
  'form' | 'problems' | 'customFields' | 'change'
>;

interface ParticipantTextFieldProps extends Omit<TextFieldProps, 'name' | 'label' | 'form' | 'required'> {
  state: EditedParticipantForm;
  name: TextFieldName;
  label: string;
  /** Only adds an asterisk. Does not validate the field. */
  required?: boolean;
}

export function ParticipantTextField(props: ParticipantTextFieldProps) {
  const { state, name, label, required = false, ...field } = props;
  const { t } = useTranslation();
  // The problem is spread last, so its text replaces a helperText given by the caller. Other props
  // from the caller come after the defaults and can replace those.
  const problem = state.problems[name];
  return (
    <TextField
      fullWidth
      name={name}
      label={required ? `${t(label)} *` : t(label)}
      value={state.form[name]}
      onChange={(event) => state.change({ [name]: event.target.value })}
      {...field}
      {...(problem && { error: true, helperText: t(problem) })}
    />
  );
}

interface ParticipantCustomFieldsProps extends Pick<TextFieldProps, 'size'> {
  state: EditedParticipantForm;
}

export function ParticipantCustomFields({ state, size }: ParticipantCustomFieldsProps) {
  return state.customFields.map((label) => {
    // The snake-case key identifies both the stored value and the element, so the labels need
    // distinct keys. A change carries only the edited key, not the other custom values.
    const key = toSnakeKey(label);
    return (
      <TextField
        key={key}
        size={size}
        label={label}
        value={state.form.customFields[key] ?? ''}
        onChange={(event) => state.change({ customFields: { [key]: event.target.value } })}
      />
    );
  });
}

interface ContactFieldProps extends Pick<TextFieldProps, 'size'> {
  /**
   * The full form state is needed here, because normalizeContact is not part of
   * EditedParticipantForm.
   */
  state: ParticipantFormState;
  /** Shown if the email address or phone number is invalid. */
  warning: string;
}

/**
 * Validity is worked out from the current text on each render, but the text is normalized only on
 * blur, so it does not change under the cursor.
 */
export function EmailField({ state, warning, size }: ContactFieldProps) {
  const { t } = useTranslation();
  const { isValid } = normalizeEmailInput(state.form.email);
  return (
    <ParticipantTextField
      state={state}
      name="email"
      label="Email"
      size={size}
      onBlur={() => state.normalizeContact('email')}
      {...(!isValid && warningLook(t(warning)))}
    />
  );
}

export function PhoneField({ state, warning, size }: ContactFieldProps) {
  const { t } = useTranslation();
  // If the number is both changed and invalid, the warning replaces the preview, because it is
  // spread later.
  const { isValid, changed, normalized } = normalizePhoneInput(state.form.telephone);
  return (
    <ParticipantTextField
      state={state}
      name="telephone"
      label="Phone number"
      size={size}
      onBlur={() => state.normalizeContact('telephone')}
      {...(changed && { helperText: t('Will be saved as {{phone}}', { phone: normalized }) })}
      {...(!isValid && warningLook(t(warning)))}
    />
  );
}

/**
 * Uses colours and not the error prop, so that a warning looks different from a validation
 * problem.
 */
function warningLook(helperText: string) {
  return { helperText, sx: warningColors };
}

const warningColors = {
  '& .MuiInputLabel-root, & .MuiFormHelperText-root': { color: 'warning.main' },
  '& .MuiOutlinedInput-notchedOutline': { borderColor: 'warning.main' },
};
