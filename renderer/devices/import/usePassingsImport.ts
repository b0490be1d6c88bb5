/*
 * Holds the state of the import wizard and moves it from one step to the next. A format with its
 * own `read` function goes from the files straight to the review, while the others pass through
 * column matching first. Both paths end in the same `imported` value, which the review shows and
 * `sendPassings` uploads. The handlers of the first two steps stay where they are while a required
 * field is missing.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { STEP } from '../../ui/files/ImportWizard';
import { useCloseIfOpen } from '../../ui/files/useCloseIfOpen';
import { useMatchedTable } from '../../ui/files/useMatchedTable';
import { useNewestRead } from '../../ui/files/useNewestRead';
import { showInfoToast } from '../../ui/toasts/toasts';
import { useCheckpointOptions } from '../device-cards/useCheckpointOptions';
import {
  bounceSeconds,
  CSV_LIST,
  DEVICE_PATTERNS,
  PASSINGS_FILE_FORMATS,
  readDeviceFiles,
} from './deviceFiles';
import { buildPassingListPassings, NO_PASSINGS, passingColumnsProblem } from './passingList';
import { useSendPassings } from './useSendPassings';

const FIRST_FORM = {
  format: CSV_LIST,
  checkpoints: [] as string[],
  bounce: '10',
  files: [] as File[],
  date: null as string | null,
  time: null as string | null,
};

export type PassingsImport = ReturnType<typeof usePassingsImport>;

export function usePassingsImport(event_token: string, onClose: () => void) {
  const { t } = useTranslation();
  const [step, setStep] = useState<number>(STEP.files);
  /** True after the operator has clicked "Next". From then on, missing fields are marked. */
  const [wasTried, setWasTried] = useState(false);
  const [form, setForm] = useState(FIRST_FORM);
  const { format, checkpoints, files, date, time } = form;
  const source = useMatchedTable(files, false);
  const imported = useNewestRead(NO_PASSINGS);
  const { send, progress } = useSendPassings(event_token);
  const close = useCloseIfOpen(onClose);
  const { passings, problems } = imported.value;
  // Merges into the newest state, so several changes in one event do not overwrite each other.
  const change = (fields: Partial<typeof form>) => setForm((before) => ({ ...before, ...fields }));
  const missing = (isMissing: boolean, text: string) => (wasTried && isMissing ? t(text) : '');

  // Clearing the flag keeps the fields of the next step unmarked until the operator tries to leave
  // it.
  function goTo(next: number) {
    setStep(next);
    setWasTried(false);
  }

  function readFiles() {
    setWasTried(true);
    if (files.length === 0) return showInfoToast('You have to upload a backup file to continue');
    // No toast is needed here, because `errors.checkpoints` now marks the field.
    if (checkpoints.length === 0) return;
    if (format.read) imported.read(readDeviceFiles(format, files, bounceSeconds(form.bounce)));
    else source.read();
    goTo(format.read ? STEP.review : STEP.columns);
  }

  function review() {
    setWasTried(true);
    const problem = passingColumnsProblem(source.chosen);
    if (problem) return showInfoToast(problem);
    if (!date || !time) return;
    imported.read(buildPassingListPassings(source.table, source.chosen, { date, time }));
    goTo(STEP.review);
  }

  async function sendPassings() {
    const device = {
      device_name: t(format.label),
      device_status: files.map(({ name }) => name).join(', '),
      bounce_time: bounceSeconds(form.bounce),
      checkpoints,
    };
    // After a failed upload the wizard stays open with its passings.
    if (await send(device, passings)) close();
  }

  return {
    step,
    // The handlers are found by position, so their order must match the numbers in STEP.
    next: () => void [readFiles, review, sendPassings][step]?.(),
    // Leaving the review discards the built passings but keeps the table, so the columns can be
    // matched again.
    previous: () => {
      (step === STEP.review ? imported : source).clear();
      goTo(format.read ? STEP.files : step - 1);
    },
    canGoOn: step === STEP.review ? passings.length > 0 : !source.isReading,
    isImporting: progress !== null,
    progress,
    form,
    change,
    chooseFormat: (type: string | null) => {
      const chosen = PASSINGS_FILE_FORMATS.find((entry) => entry.type === type);
      // A device format sets its own patterns. A list format spreads a falsy value, which changes
      // nothing, and an unknown type clears both patterns.
      const patterns = chosen ? chosen.read && DEVICE_PATTERNS : { date: null, time: null };
      change({ format: chosen ?? CSV_LIST, files: [], ...patterns });
    },
    checkpointOptions: useCheckpointOptions(event_token),
    errors: {
      checkpoints: missing(
        checkpoints.length === 0,
        'You have to select at least one checkpoint from the list',
      ),
      date: missing(!date, 'You have to select the date format for your data'),
      time: missing(!time, 'You have to select the time format for your data'),
    },
    source,
    passings,
    isReading: imported.isReading,
    problems: [...source.table.problems, ...problems],
  };
}
