import type { SvgIconComponent } from '@mui/icons-material';
import { Box, Button, Chip, Popover, Typography, type ChipProps } from '@mui/material';
import { useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';

interface ChipEditorProps {
  icon: SvgIconComponent;
  label: string;
  color: ChipProps['color'];
  title: string;
  width: number;
  disabled: boolean;
  onOpen: () => void;
  onClear: () => void;
  /** Answers whether it was saved; the editor stays open otherwise. */
  onSave: () => Promise<boolean>;
  onDismiss?: () => void;
  children: ReactNode;
}

/** A chip that shows a value, and edits it in a small window below. */
export function ChipEditor(props: ChipEditorProps) {
  const { icon: Icon, label, color, title, width, disabled, children } = props;
  const { t } = useTranslation();
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);

  function open(chip: HTMLElement): void {
    props.onOpen();
    setAnchor(chip);
  }

  function dismiss(): void {
    setAnchor(null);
    props.onDismiss?.();
  }

  async function save(): Promise<void> {
    if (await props.onSave()) setAnchor(null);
  }

  return (
    <>
      <Chip
        variant="outlined"
        icon={<Icon />}
        label={label}
        color={color}
        title={label}
        onClick={(event) => open(event.currentTarget)}
        // Wide enough for its name in every language.
        sx={{ height: 32, maxWidth: 230 }}
      />
      <Popover
        open={anchor !== null}
        anchorEl={anchor}
        onClose={dismiss}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'left' }}
        slotProps={{ paper: { sx: { mt: 0.5, bgcolor: 'custom.modalBackground' } } }}
      >
        <Box
          component="form"
          onSubmit={(event) => {
            event.preventDefault();
            void save();
          }}
          sx={{ boxSizing: 'border-box', width, p: 2, display: 'grid', gap: 1.5 }}
        >
          <Typography variant="subtitle2" component="h3">
            {title}
          </Typography>
          {children}
          <Box sx={{ display: 'flex', justifyContent: 'flex-end', gap: 1 }}>
            <Button variant="text" size="small" onClick={props.onClear}>
              {t('Clear')}
            </Button>
            <Button type="submit" variant="contained" size="small" disabled={disabled}>
              {t('Save')}
            </Button>
          </Box>
        </Box>
      </Popover>
    </>
  );
}
