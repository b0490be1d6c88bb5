/*
 * Shows the import of passings as a wizard with three steps: choose files, match columns and
 * review. The usePassingsImport hook holds the form, the table that was read, the passings and the
 * progress, and the step components read from it and send changes back through its functions. The
 * steps keep no form values of their own, so they can be unmounted and mounted again as the wizard
 * moves without losing input.
 */
import PlaceIcon from '@mui/icons-material/PlaceOutlined';
import UploadFileIcon from '@mui/icons-material/UploadFileOutlined';
import { Autocomplete, Box, Chip, Stack, TextField, Typography } from '@mui/material';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { IMPORT_DATE_FORMATS, IMPORT_TIME_FORMATS } from '../../domain/rules/importFormats';
import { ColumnMatchingGrid } from '../../grids/import/ColumnMatchingGrid';
import { ImportPreviewGrid, type PreviewColumn } from '../../grids/import/ImportPreviewGrid';
import { ChoiceField, type Choice } from '../../ui/dialogs/ChoiceField';
import { FileProblems } from '../../ui/files/FileProblems';
import { ImportFileDropzone } from '../../ui/files/ImportFileDropzone';
import { HeadersSwitch, ImportWizard, STEP } from '../../ui/files/ImportWizard';
import { PASSINGS_FILE_FORMATS } from './deviceFiles';
import { PASSING_COLUMN_TARGETS, type ImportedPassing } from './passingList';
import { usePassingsImport, type PassingsImport } from './usePassingsImport';

/**
 * The steps share the whole wizard object and destructure the part they use, so a new wizard value
 * needs no extra prop.
 */
interface StepProps {
  wizard: PassingsImport;
}

/**
 * Falls back to the token itself if no option matches, so a selected checkpoint still has a
 * visible label when its option is absent.
 */
const nameAmong = (options: readonly Choice[], token: string) =>
  options.find(({ value }) => value === token)?.label ?? token;

/**
 * Renders the step that matches wizard.step. File problems stand outside the step conditions, so a
 * message raised while reading files remains visible in the later steps.
 */
export function PassingsImportDialog({ event_token, onClose }: { event_token: string; onClose: () => void }) {
  const { t } = useTranslation();
  // The hook must be called here and not in the steps. A call in a step would create separate
  // state, which would be lost on leaving that step.
  const wizard = usePassingsImport(event_token, onClose);
  return (
    <ImportWizard
      title={t('Process passings from backup files')}
      icon={UploadFileIcon}
      introduction={t('Import passings to checkpoints from any kind of timing device')}
      lastStep="Review & Process"
      wizard={wizard}
      onClose={onClose}
    >
      <FileProblems problems={wizard.problems} />
      {wizard.step === STEP.files && <FilesStep wizard={wizard} />}
      {wizard.step === STEP.columns && <ColumnsStep wizard={wizard} />}
      {wizard.step === STEP.review && <ReviewStep wizard={wizard} />}
    </ImportWizard>
  );
}

/**
 * The form stores checkpoint tokens, and names are looked up just for display. Tokens also serve
 * as option keys, so two checkpoints with the same name remain separate choices. The bounce time
 * is stored as typed text, so partial input such as "2." is not rewritten during typing.
 */
function FilesStep({ wizard: { form, change, chooseFormat, checkpointOptions, errors } }: StepProps) {
  const { t } = useTranslation();
  // The type is the value handed to chooseFormat, while the label is translated and must not be
  // used to identify a format.
  const formats = PASSINGS_FILE_FORMATS.map(({ label, type }) => ({ label: t(label), value: type }));
  // Autocomplete passes its own slotProps, and in multiple mode its start adornment contains the
  // chips of the selected checkpoints. They are merged with the place icon, because replacing them
  // would hide the selection and detach the input from the component.
  return (
    <>
      <Stack direction="row" spacing={2}>
        <ChoiceField
          autoFocus
          label={`${t('Select file format')} *`}
          options={formats}
          value={form.format.type}
          onChange={chooseFormat}
        />
        <Autocomplete
          multiple
          fullWidth
          filterSelectedOptions
          options={checkpointOptions.map(({ value }) => value)}
          value={form.checkpoints}
          getOptionLabel={(token) => nameAmong(checkpointOptions, token)}
          getOptionKey={(token) => token}
          onChange={(_event, checkpoints) => change({ checkpoints })}
          noOptionsText={t('No_results_found')}
          renderInput={({ slotProps, ...params }) => (
            <TextField
              {...params}
              label={`${t('Assign checkpoint/s')} *`}
              placeholder={form.checkpoints.length > 0 ? undefined : t('Select...')}
              error={errors.checkpoints !== ''}
              helperText={errors.checkpoints}
              slotProps={{
                ...slotProps,
                input: {
                  ...slotProps.input,
                  startAdornment: (
                    <>
                      <PlaceIcon fontSize="small" color="action" />
                      {slotProps.input.startAdornment}
                    </>
                  ),
                },
              }}
            />
          )}
        />
        <TextField
          label={`${t('Bounce time')} *`}
          value={form.bounce}
          onChange={({ target }) => change({ bounce: target.value })}
          sx={{ flex: '0 0 146px' }}
        />
      </Stack>
      <ImportFileDropzone
        kind={form.format.kind}
        files={form.files}
        onChange={(files) => change({ files })}
      />
    </>
  );
}

/**
 * Lets the operator describe a custom list: its date and time patterns, whether the first row
 * holds headers, and what the columns mean. The headers switch calls source.read directly, so
 * changing it reads the table again.
 */
function ColumnsStep({ wizard: { form, change, errors, source } }: StepProps) {
  const { t } = useTranslation();
  // A match is stored by copying the map, because React would not see a change inside the same Map
  // object. The copy replaces the entry of one column: setting "2" to a new target leaves "0" and
  // "1" as they were.
  return (
    <>
      <Stack direction="row" spacing={2}>
        <ChoiceField
          autoFocus
          label={`${t('Select date format')} *`}
          options={IMPORT_DATE_FORMATS}
          value={form.date}
          onChange={(date) => change({ date })}
          error={errors.date !== ''}
          helperText={errors.date}
        />
        <ChoiceField
          label={`${t('Select time format')} *`}
          options={IMPORT_TIME_FORMATS}
          value={form.time}
          onChange={(time) => change({ time })}
          error={errors.time !== ''}
          helperText={errors.time}
        />
      </Stack>
      <HeadersSwitch checked={source.hasHeaders} onChange={source.read} />
      <ColumnMatchingGrid
        table={source.table}
        loading={source.isReading}
        targets={PASSING_COLUMN_TARGETS.map(({ label, value }) => ({ label: t(label), value }))}
        matching={source.chosen}
        onMatch={(column, target) => source.setChosen(new Map(source.chosen).set(column, target))}
      />
    </>
  );
}

/**
 * Shows what will be imported before it is processed. The count is the number of passings read and
 * is not multiplied by the checkpoints: 200 passings for 2 checkpoints are shown as 200. The
 * progress line appears once progress exists, and its status role lets screen readers announce the
 * updates.
 */
function ReviewStep({ wizard: { form, checkpointOptions, passings, isReading, progress } }: StepProps) {
  const { t } = useTranslation();
  // The array keeps its identity until the translation function changes, so progress updates do
  // not hand new column definitions to the grid.
  const columns = useMemo(
    (): PreviewColumn<ImportedPassing>[] => [
      { headerName: t('BIB'), valueOf: ({ bib }) => bib },
      { headerName: t('Chip'), valueOf: ({ chip }) => chip },
      { headerName: t('Timestamp'), valueOf: ({ timestamp }) => timestamp },
    ],
    [t],
  );
  return (
    <>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 1 }}>
        {t('There are {{count}} passings ready to process for checkpoint/s:', { count: passings.length })}
        {form.checkpoints.map((token) => (
          <Chip key={token} size="small" label={nameAmong(checkpointOptions, token)} />
        ))}
      </Box>
      {progress && (
        <Typography role="status" variant="body2">
          {t('Importing passings: {{processed}} / {{total}}', progress)}
        </Typography>
      )}
      <ImportPreviewGrid columns={columns} rows={passings} loading={isReading} />
    </>
  );
}
