/*
 * Lets the operator drop files on an area or pick them with a button, and shows the names of the
 * chosen files below it. The component stores no files: an accepted choice goes to `onChange`, and
 * the chips show whatever the parent passes back in `files`.
 */
import UploadFileIcon from '@mui/icons-material/UploadFileOutlined';
import { Box, Button, Chip, Stack, Typography } from '@mui/material';
import { useDropzone } from 'react-dropzone';
import { useTranslation } from 'react-i18next';

/**
 * A file fits if its MIME type or its extension matches, so a .csv file that the system reports as
 * another type is accepted too.
 */
const KINDS = {
  CSV: { accept: { 'text/csv': ['.csv'] }, text: 'Upload CSV files' },
  TXT: { accept: { 'text/plain': ['.txt'] }, text: 'Upload TXT files' },
};

export type FileKind = keyof typeof KINDS;

interface ImportFileDropzoneProps {
  kind: FileKind;
  files: readonly File[];
  /** The new files replace the files that were chosen before. */
  onChange: (files: File[]) => void;
}

export function ImportFileDropzone({ kind, files, onChange }: ImportFileDropzoneProps) {
  const { t } = useTranslation();
  const { getRootProps, getInputProps, isDragActive, open } = useDropzone({
    accept: KINDS[kind].accept,
    noClick: true,
    noKeyboard: true,
    // Runs only if at least one file fits, so dropping nothing but unsuitable files keeps the
    // earlier choice.
    onDropAccepted: (accepted) => onChange(accepted),
  });
  return (
    <>
      <Stack
        {...getRootProps()}
        spacing={1}
        sx={{
          p: 3,
          alignItems: 'center',
          border: '2px dashed',
          borderRadius: 2,
          borderColor: isDragActive ? 'primary.main' : 'divider',
          bgcolor: isDragActive ? 'action.hover' : undefined,
        }}
      >
        <input {...getInputProps()} />
        <UploadFileIcon fontSize="large" color="action" />
        <Typography>{t(KINDS[kind].text)}</Typography>
        <Button variant="outlined" size="small" onClick={open}>
          {t('Browse…')}
        </Button>
      </Stack>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1 }}>
        {files.map((file, index) => (
          <Chip key={index} size="small" label={file.name || t('File')} />
        ))}
      </Box>
    </>
  );
}
