/*
 * Wraps a text field with a leading icon, a translated error and, for passwords, a button that
 * reveals the text. The value lives in the parent; the field keeps nothing but the revealed state.
 */
import VisibilityOffOutlined from '@mui/icons-material/VisibilityOffOutlined';
import VisibilityOutlined from '@mui/icons-material/VisibilityOutlined';
import IconButton from '@mui/material/IconButton';
import InputAdornment from '@mui/material/InputAdornment';
import TextField from '@mui/material/TextField';
import { useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';

interface AuthTextFieldProps {
  label: string;
  icon: ReactNode;
  value: string;
  /** A translation key. */
  error: string;
  onChange: (value: string) => void;
  type?: 'text' | 'email' | 'password';
  autoComplete: string;
  autoFocus?: boolean;
}

export function AuthTextField({ icon, error, onChange, type = 'text', ...props }: AuthTextFieldProps) {
  const { t } = useTranslation();
  // Each field starts hidden and has its own state, so a remounted password field is masked again.
  const [isRevealed, setIsRevealed] = useState(false);
  // False for the other types, which React renders as nothing. Without the button isRevealed stays
  // false, so an e-mail field keeps its type.
  const revealButton = type === 'password' && (
    <InputAdornment position="end">
      <IconButton
        edge="end"
        aria-label={t(isRevealed ? 'Hide password' : 'Show password')}
        onClick={() => setIsRevealed(!isRevealed)}
      >
        {isRevealed ? <VisibilityOffOutlined /> : <VisibilityOutlined />}
      </IconButton>
    </InputAdornment>
  );
  // The passed props are spread first, so the settings below win. An empty error means valid and
  // leaves the helper text out.
  return (
    <TextField
      {...props}
      fullWidth
      type={isRevealed ? 'text' : type}
      error={error !== ''}
      helperText={error && t(error)}
      onChange={(event) => onChange(event.target.value)}
      slotProps={{
        input: {
          startAdornment: <InputAdornment position="start">{icon}</InputAdornment>,
          endAdornment: revealButton,
        },
      }}
    />
  );
}
