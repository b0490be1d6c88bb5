import {
  Box,
  TextField,
  ToggleButton,
  ToggleButtonGroup,
  Typography,
  type TextFieldProps,
} from '@mui/material';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';

/* All titles and labels in this file are translation keys. */

export function TeamCupEditorSection({
  title,
  subtitle,
  children,
}: {
  title: string;
  subtitle: string;
  children: ReactNode;
}) {
  const { t } = useTranslation();
  return (
    <Box component="section" sx={{ mt: 2.5 }}>
      <Typography component="h3" sx={{ fontWeight: 700 }}>
        {t(title)}
      </Typography>
      <Typography variant="body2" sx={{ color: 'text.secondary', mb: 1.5 }}>
        {t(subtitle)}
      </Typography>
      <Box sx={{ display: 'grid', gap: 1.5 }}>{children}</Box>
    </Box>
  );
}

export function FieldRow({ children }: { children: ReactNode }) {
  return <Box sx={{ display: 'flex', alignItems: 'center', gap: 1.5 }}>{children}</Box>;
}

interface TogglesProps {
  labels: Record<string, string>;
  value: string | null | undefined;
  onChange: (value: string) => void;
}

export function Toggles({ labels, value, onChange }: TogglesProps) {
  const { t } = useTranslation();
  return (
    <ToggleButtonGroup
      exclusive
      fullWidth
      size="small"
      value={value}
      onChange={(_event, next: string | null) => next && onChange(next)}
    >
      {Object.entries(labels).map(([option, label]) => (
        <ToggleButton key={option} value={option}>
          {t(label)}
        </ToggleButton>
      ))}
    </ToggleButtonGroup>
  );
}

type NumberFieldProps = Pick<TextFieldProps, 'value' | 'onChange' | 'onBlur'> & {
  label: string;
  step?: number;
};

export function NumberField({ label, step, ...field }: NumberFieldProps) {
  const { t } = useTranslation();
  return (
    <TextField
      {...field}
      fullWidth
      type="number"
      size="small"
      label={t(label)}
      slotProps={{ htmlInput: { min: 0, step } }}
    />
  );
}
