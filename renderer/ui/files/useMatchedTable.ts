import { useState } from 'react';
import { NO_TABLE, readFileTable, type ColumnMatching } from './fileTable';
import { useNewestRead } from './useNewestRead';

const NOTHING_CHOSEN: ColumnMatching = new Map();

/**
 * Reads the files of an import, and stores the fields that its columns are matched to. Reading again resets the
 * matches.
 */
export function useMatchedTable(files: readonly File[], initialHasHeaders: boolean) {
  const table = useNewestRead(NO_TABLE);
  const [hasHeaders, setHasHeaders] = useState(initialHasHeaders);
  const [chosen, setChosen] = useState(NOTHING_CHOSEN);

  function read(withHeaders = hasHeaders): void {
    setHasHeaders(withHeaders);
    setChosen(NOTHING_CHOSEN);
    table.read(readFileTable(files, withHeaders));
  }

  return {
    table: table.value,
    isReading: table.isReading,
    clear: table.clear,
    read,
    hasHeaders,
    chosen,
    setChosen,
  };
}
