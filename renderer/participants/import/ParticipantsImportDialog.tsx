import InfoIcon from '@mui/icons-material/InfoOutlined';
import FlagIcon from '@mui/icons-material/OutlinedFlag';
import { Alert, Stack, Typography } from '@mui/material';
import { useTranslation } from 'react-i18next';
import { IMPORT_DATE_FORMATS } from '../../domain/rules/importFormats';
import { ColumnMatchingGrid } from '../../grids/import/ColumnMatchingGrid';
import { areaIcons } from '../../tabs/areaIcons';
import { ChoiceField } from '../../ui/dialogs/ChoiceField';
import { LearnMore } from '../../ui/dialogs/LearnMore';
import { FileProblems } from '../../ui/files/FileProblems';
import { ImportFileDropzone } from '../../ui/files/ImportFileDropzone';
import { HeadersSwitch, ImportWizard, STEP } from '../../ui/files/ImportWizard';
import { ParticipantsReview } from './ParticipantsReview';
import { useParticipantsImport, type ParticipantsImport } from './useParticipantsImport';

export function ParticipantsImportDialog({
  event_token,
  onClose,
}: {
  event_token: string;
  onClose: () => void;
}) {
  const { t } = useTranslation();
  const wizard = useParticipantsImport(event_token, onClose);
  return (
    <ImportWizard
      title={t('Import new participants from file')}
      icon={areaIcons.participants}
      introduction={
        <>
          {t(
            'You can import participants in bluk using a CSV or TXT file. Upload your file/s and configure importation parameters.',
          )}{' '}
          <LearnMore page="import-participants" />
        </>
      }
      lastStep="Review & Import"
      wizard={wizard}
      onClose={onClose}
    >
      <FileProblems problems={wizard.source.table.problems} />
      {wizard.step === STEP.files && <FilesStep wizard={wizard} />}
      {wizard.step === STEP.columns && <ColumnsStep wizard={wizard} />}
      {wizard.step === STEP.review && <ParticipantsReview wizard={wizard} />}
    </ImportWizard>
  );
}

function FilesStep({ wizard }: { wizard: ParticipantsImport }) {
  const { t } = useTranslation();
  const formats = [
    { value: 'CSV', label: t('CSV file') },
    { value: 'TXT', label: t('TXT file') },
  ];
  return (
    <>
      <Stack direction="row" spacing={2}>
        <ChoiceField
          autoFocus
          label={`${t('Select file format')} *`}
          options={formats}
          value={wizard.kind}
          onChange={wizard.chooseKind}
        />
        <ChoiceField
          label={t('Assign race')}
          placeholder={t('Select...')}
          icon={FlagIcon}
          options={wizard.raceOptions}
          value={wizard.raceChoice}
          onChange={wizard.setRaceChoice}
        />
      </Stack>
      <ImportFileDropzone kind={wizard.kind} files={wizard.files} onChange={wizard.setFiles} />
    </>
  );
}

function ColumnsStep({ wizard }: { wizard: ParticipantsImport }) {
  const { t } = useTranslation();
  const { source, matchedColumns, dateFormatError } = wizard;
  return (
    <>
      <Stack direction="row" spacing={2} sx={{ '& > *': { flex: 1 } }}>
        <ChoiceField
          label={t('Select date format')}
          options={IMPORT_DATE_FORMATS}
          value={wizard.dateFormat}
          onChange={wizard.setDateFormat}
          error={dateFormatError !== ''}
          helperText={dateFormatError}
        />
        <HeadersSwitch checked={source.hasHeaders} onChange={source.read} />
      </Stack>
      {matchedColumns.length > 0 && (
        <Alert severity="warning">
          {t('Columns matched automatically: {{columns}}', { columns: matchedColumns.join(', ') })}
        </Alert>
      )}
      <ColumnMatchingGrid
        isExclusive
        table={source.table}
        loading={source.isReading}
        targets={wizard.targets}
        matching={wizard.matching}
        onMatch={wizard.match}
      />
      <Typography variant="body2" sx={{ display: 'flex', gap: 1, color: 'text.secondary' }}>
        <InfoIcon fontSize="small" />
        {t('Bib number column is used as index to update existing information.')}
      </Typography>
    </>
  );
}
