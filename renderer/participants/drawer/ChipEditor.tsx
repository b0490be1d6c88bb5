/*
 * Shows a chip that opens a small form in a popover. The fields come from the parent as children,
 * while this component drives the life cycle of their drafts: open with the popover, blank with
 * the clear button, drop after a successful save.
 */
import type { SvgIconComponent } from '@mui/icons-material';
import { Box, Button, Chip, Popover, Typography, type ChipProps } from '@mui/material';
import { useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import type { Draft } from '../participant-record/useDraft';

interface ChipEditorProps {
  icon: SvgIconComponent;
  label: string;
  color: ChipProps['color'];
  title: string;
  width: number;
  /**
   * Disables only the save button. The chip, the fields and the clear button stay usable.
   */
  disabled: boolean;
  /** Cleared after saving. Otherwise, an old text could reappear when the stored value changes. */
  drafts: readonly Draft[];
  /** Returns whether the value was saved. If not, the editor stays open. */
  onSave: () => Promise<boolean>;
  onDismiss?: () => void;
  children: ReactNode;
}

/** A chip that opens a popover to edit its value. */
export function ChipEditor(props: ChipEditorProps) {
  const { icon: Icon, label, color, title, width, disabled, drafts, children } = props;
  const { t } = useTranslation();
  // Holds the clicked chip and also serves as the open flag: null means that the popover is
  // closed.
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);

  function open(chip: HTMLElement): void {
    // The drafts are opened before the anchor is set, so the fields are prepared when the popover
    // appears.
    for (const draft of drafts) draft.open();
    setAnchor(chip);
  }

  function dismiss(): void {
    // Leaving without saving does not drop the drafts here. The parent can react through
    // `onDismiss`, which a successful save does not call.
    setAnchor(null);
    props.onDismiss?.();
  }

  async function save(): Promise<void> {
    // On false, both the popover and the drafts stay as they are, so the typed text can be
    // corrected and sent again.
    if (!(await props.onSave())) return;
    setAnchor(null);
    for (const draft of drafts) draft.drop();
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
        // Wide enough for every language.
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
            // Without this, the browser would submit the form itself and reload the page.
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
            <Button variant="text" size="small" onClick={() => drafts.forEach((draft) => draft.type(''))}>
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
