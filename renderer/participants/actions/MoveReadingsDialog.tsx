/*
 * Asks whether readings should move to another checkpoint and passes the answer on as true or
 * false.
 */
import { useTranslation } from 'react-i18next';
import { ConfirmationDialog } from '../../ui/dialogs/ConfirmationDialog';
import type { PendingMove } from './usePassingMutations';

interface MoveReadingsDialogProps {
  /**
   * Null keeps the dialog closed, and the count then falls back to 0.
   */
  pendingMove: PendingMove | null;
  /**
   * Closing the dialog also answers, with false, so the readings stay where they are.
   */
  answerMove: (isMoved: boolean) => void;
}

export function MoveReadingsDialog({ pendingMove, answerMove }: MoveReadingsDialogProps) {
  const { t } = useTranslation();
  return (
    <ConfirmationDialog
      open={pendingMove !== null}
      title={t('Move readings to another checkpoint?')}
      description={t(
        'Readings from when the reader was at another checkpoint: {{count}}. Keep them there, unless the reader was set up for the wrong checkpoint.',
        { count: pendingMove?.count ?? 0 },
      )}
      disableBackdropClose
      cancelLabel="Keep them"
      acceptLabel="Move them"
      handleAccept={() => answerMove(true)}
      handleClose={() => answerMove(false)}
    />
  );
}
