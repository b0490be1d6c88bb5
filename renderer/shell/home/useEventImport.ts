import { useMutation } from '@apollo/client/react';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { authOperations } from '../../data/account/authOperations';
import { desktopBridge } from '../../data/desktopBridge';
import {
  GetCompanyEventsDocument,
  ImportEventFromFileDocument,
  type ImportEventFromFileMutation,
} from '../../data/generated/graphql';
import { isMutationSuccess } from '../../data/mutationResults';
import { credentialsVar } from '../../data/reactiveVars';
import { showErrorToast } from '../../ui/toasts/toasts';

type EventImport = NonNullable<ImportEventFromFileMutation['importEventFromFile']>;

const { operations } = authOperations(credentialsVar);

export function useEventImport() {
  const { t } = useTranslation();
  const [imported, setImported] = useState<EventImport | null>(null);
  const [importEvent, { loading: importLoading }] = useMutation(ImportEventFromFileDocument, {
    refetchQueries: [GetCompanyEventsDocument],
  });

  async function chooseAndImport(): Promise<void> {
    try {
      const file_path = await desktopBridge?.selectImportPath();
      if (!file_path) return;
      const { data } = await importEvent({ variables: { file_path } });
      const result = data?.importEventFromFile;
      if (result && isMutationSuccess(result.description)) setImported(result);
      else showErrorToast('Import failed');
    } catch (error) {
      showErrorToast(error, 'Import failed');
    }
  }

  async function openImported(): Promise<void> {
    if (imported?.event_token) await operations.setEventToken(imported.event_token);
    setImported(null);
  }

  function describe({ counts, warnings }: EventImport): string {
    const parts = [
      `${t('Participants')}: ${counts?.participants ?? 0}`,
      `${t('Passings')}: ${counts?.passings ?? 0}`,
    ];
    if (warnings?.length) parts.push(`${t('Warnings')}: ${warnings.join(' ')}`);
    return parts.join(' | ');
  }

  return { importLoading, chooseAndImport, openImported, result: imported && describe(imported) };
}
