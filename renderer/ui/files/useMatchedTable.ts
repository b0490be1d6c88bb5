import { useState } from 'react';
import { NO_TABLE, readFileTable, type ColumnMatching } from './fileTable';
import { useNewestRead } from './useNewestRead';

const NOTHING_CHOSEN: ColumnMatching = new Map();

/** The table of a wizard's files, and what the operator chose for its columns. Each reading starts anew. */
export function useMatchedTable(files: readonly File[], headersAtFirst: boolean) {
  const table = useNewestRead(NO_TABLE);
  const [hasHeaders, setHasHeaders] = useState(headersAtFirst);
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
