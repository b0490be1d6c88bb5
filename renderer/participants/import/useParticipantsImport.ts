import { useQuery } from '@apollo/client/react';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { GetBibWearersDocument, GetListedChipsOfOtherBibsDocument } from '../../data/generated/graphql';
import { useEventGroups, useEventRaces } from '../../domain/stores/useEventData';
import type { FileKind } from '../../ui/files/ImportFileDropzone';
import { STEP } from '../../ui/files/ImportWizard';
import { useCloseIfOpen } from '../../ui/files/useCloseIfOpen';
import { useMatchedTable } from '../../ui/files/useMatchedTable';
import { useNewestRead } from '../../ui/files/useNewestRead';
import { showInfoToast } from '../../ui/toasts/toasts';
import {
  columnTargets,
  detectDateFormat,
  FROM_FILE,
  matchColumns,
  matchingProblem,
  NO_DATE_FORMAT,
  offeredOnly,
} from './columnTargets';
import { doubtfulBibs } from './doubtfulBibs';
import { buildImportParticipants, NO_IMPORT_LIST } from './importParticipants';
import { useSendParticipants } from './useSendParticipants';

export type ParticipantsImport = ReturnType<typeof useParticipantsImport>;

export function useParticipantsImport(event_token: string, onClose: () => void) {
  const { t } = useTranslation();
  const { eventConfig: event } = useAppConfiguration();
  const races = useEventRaces(event_token).races.filter(({ name }) => name !== 'All');
  const { groups } = useEventGroups(event_token);
  const [step, setStep] = useState<number>(STEP.files);
  const [kind, setKind] = useState<FileKind>('CSV');
  const [raceChoice, setRaceChoice] = useState<string | null>(null);
  const [files, setFiles] = useState<File[]>([]);
  const [chosenDateFormat, setDateFormat] = useState<string | null>(null);
  const [missedDateFormat, setMissedDateFormat] = useState(false);
  const [thisYear] = useState(() => new Date().getFullYear());
  const source = useMatchedTable(files, true);
  const list = useNewestRead(NO_IMPORT_LIST);
  const { send, progress } = useSendParticipants(event_token);
  const close = useCloseIfOpen(onClose);
  const stored = useQuery(GetBibWearersDocument, {
    variables: { event_token },
    skip: step !== STEP.review,
    fetchPolicy: 'no-cache',
  });
  const listed = useMemo(
    () => list.value.unique.map(({ bib, chip }) => ({ bib, chip_code: chip })),
    [list.value],
  );
  const chipsOfOtherBibs = useQuery(GetListedChipsOfOtherBibsDocument, {
    variables: { event_token, listed },
    skip: !listed.some(({ chip_code }) => chip_code),
    fetchPolicy: 'no-cache',
  });

  const { table, chosen, hasHeaders } = source;
  const customFields = event?.custom_fields;
  const { targets, matching, matchedColumns } = useMemo(() => {
    const offered = columnTargets(raceChoice, customFields ?? [], t);
    const own = offeredOnly(chosen, offered);
    const matched = matchColumns(hasHeaders ? table.columns : [], own, raceChoice);
    return { targets: offered, matching: new Map([...own, ...matched]), matchedColumns: [...matched.keys()] };
  }, [raceChoice, customFields, t, chosen, hasHeaders, table]);
  const detected = useMemo(() => detectDateFormat(table, matching, thisYear), [table, matching, thisYear]);
  const dateFormat = chosenDateFormat ?? detected;

  function readFiles() {
    if (files.length === 0) return showInfoToast('You have to upload an import file to continue');
    source.read();
    setStep(STEP.columns);
  }

  function review() {
    const problem = matchingProblem(matching, raceChoice, dateFormat);
    setMissedDateFormat(problem === NO_DATE_FORMAT);
    if (problem) return showInfoToast(problem);
    list.read(buildImportParticipants(table, { matching, dateFormat, races, event }));
    setStep(STEP.review);
  }

  const race_token = raceChoice === FROM_FILE ? null : raceChoice;
  const conflicts = useMemo(
    () => doubtfulBibs(list.value.unique, race_token, stored.data?.getParticipantsList ?? [], groups),
    [list.value, race_token, stored.data, groups],
  );

  async function sendList() {
    if (await send(list.value, race_token)) close();
  }

  const raceOptions = races.map(({ race_token, name }) => ({ value: race_token ?? '', label: name ?? '' }));
  return {
    step,
    next: () => void [readFiles, review, sendList][step]?.(),
    previous: () => {
      (step === STEP.review ? list : source).clear();
      setStep(step - 1);
    },
    canGoOn:
      step === STEP.review
        ? list.value.participants.length > 0 && !stored.loading && !chipsOfOtherBibs.loading
        : !source.isReading,
    isImporting: progress !== null,
    progress,
    kind,
    chooseKind: (choice: string | null) => {
      setKind(choice === 'TXT' ? 'TXT' : 'CSV');
      setDateFormat(choice && 'yyyy-MM-dd');
      setFiles([]);
    },
    raceOptions: races.length > 0 ? [{ value: FROM_FILE, label: t('Get from file') }, ...raceOptions] : [],
    raceChoice,
    setRaceChoice,
    files,
    setFiles,
    source,
    targets,
    matching,
    matchedColumns,
    match: (column: string, target: string) => source.setChosen(new Map(chosen).set(column, target)),
    dateFormat,
    setDateFormat,
    dateFormatError: missedDateFormat && !dateFormat ? t(NO_DATE_FORMAT) : '',
    list: list.value,
    isBuilding: list.isReading,
    conflicts,
    groups,
    chipsOfOtherBibs: chipsOfOtherBibs.data?.getListedChipsOfOtherBibs ?? [],
  };
}
