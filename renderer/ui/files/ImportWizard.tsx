/*
 * Draws the frame that the steps of an import share: a dialog with a progress bar, an introduction
 * and buttons to go forward and back. It keeps no state. The parent passes the current step in
 * `wizard` and the matching content as `children`, and the buttons only call back into `wizard`.
 */
import type { SvgIconComponent } from '@mui/icons-material';
import { Button, FormControlLabel, Stack, Step, StepLabel, Stepper, Switch, Typography } from '@mui/material';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { FormDialog } from '../dialogs/FormDialog';

/**
 * The numbers are also positions in the list of step labels below, so both must keep the same
 * order.
 */
export const STEP = { files: 0, columns: 1, review: 2 } as const;

interface WizardSteps {
  step: number;
  isImporting: boolean;
  canGoOn: boolean;
  /**
   * Also called in the review step, where the submit button reads "Import".
   */
  next: () => void;
  previous: () => void;
}

interface ImportWizardProps {
  title: string;
  icon: SvgIconComponent;
  introduction: ReactNode;
  /**
   * A translation key. It is also the React key of its step, so it must differ from the other two
   * labels.
   */
  lastStep: string;
  wizard: WizardSteps;
  onClose: () => void;
  children: ReactNode;
}

/** The three steps of a file import. The dialog is open while it is mounted. */
export function ImportWizard({ introduction, lastStep, wizard, children, ...dialog }: ImportWizardProps) {
  const { t } = useTranslation();
  const { step, isImporting } = wizard;
  return (
    <FormDialog
      {...dialog}
      open
      width={750}
      onSubmit={wizard.next}
      submitLabel={step === STEP.review ? 'Import' : 'Next'}
      savingLabel="Importing..."
      saving={isImporting}
      canSubmit={wizard.canGoOn}
      footer={
        <Button disabled={step === STEP.files || isImporting} onClick={wizard.previous}>
          {t('Previous')}
        </Button>
      }
    >
      <Stack spacing={2}>
        <Typography variant="body2" sx={{ color: 'text.secondary' }}>
          {introduction}
        </Typography>
        <Stepper activeStep={step} alternativeLabel sx={{ pb: 1 }}>
          {['Select Files', 'Match Columns', lastStep].map((label) => (
            <Step key={label}>
              <StepLabel>{t(label)}</StepLabel>
            </Step>
          ))}
        </Stepper>
        {children}
      </Stack>
    </FormDialog>
  );
}

export function HeadersSwitch({
  checked,
  onChange,
}: {
  checked: boolean;
  onChange: (checked: boolean) => void;
}) {
  const { t } = useTranslation();
  return (
    <FormControlLabel
      label={t('Are column headers available?')}
      control={<Switch checked={checked} onChange={(_event, isOn) => onChange(isOn)} />}
    />
  );
}
