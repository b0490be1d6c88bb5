/*
 * Renders a button that opens the editor's swap dialog. It is 34 pixels wide, with the overflow
 * hiding the word, and widens to 110 on hover or keyboard focus. Preventing the default of mouse
 * down keeps the focus in the current input, so pressing the button does not blur it.
 */
import SwapIcon from '@mui/icons-material/SwapHorizRounded';
import { ButtonBase } from '@mui/material';
import { useTranslation } from 'react-i18next';
import type { ParticipantEditorData } from './useParticipantEditor';

export function BibSwapButton({ editor }: { editor: ParticipantEditorData }) {
  const { t } = useTranslation();
  const { changes, form, record, openDialog } = editor;
  // Looks at the bib of the record, not at what is typed in the form: without one there is nothing
  // to swap. A running swap or save blocks the button as well.
  const isDisabled = changes.swappingBibs || form.isSaving || !record?.bib?.trim();
  return (
    <ButtonBase
      aria-label={t('Swap')}
      disabled={isDisabled}
      onMouseDown={(event) => event.preventDefault()}
      onClick={() => openDialog('swap')}
      sx={{
        flexShrink: 0,
        justifyContent: 'flex-start',
        gap: 1,
        width: 34,
        height: 30,
        px: 0.75,
        overflow: 'hidden',
        borderRadius: 4,
        bgcolor: 'primary.main',
        color: 'primary.contrastText',
        fontFamily: 'inherit',
        fontWeight: 700,
        transition: 'width 150ms',
        '&:hover, &.Mui-focusVisible': { width: 110 },
        '&.Mui-disabled': { bgcolor: 'action.disabledBackground', color: 'text.disabled' },
      }}
    >
      <SwapIcon fontSize="small" />
      SWAP
    </ButtonBase>
  );
}
