import { useState } from 'react';
import type { RaceSegmentDraftInput } from '../../domain/generated/records';
import {
  generatedSegmentKey,
  hasProblems,
  noReviewProblems,
  reviewProblems,
  toReviewedSegments,
  withoutSegment,
  withRaceOrderSegment,
  type SegmentRowProblems,
  type SegmentRows,
} from './segmentsReviewModel';

/** New proposals replace the old list and the operator's changes. */
export function useSegmentsReview(
  proposed: SegmentRows,
  create: (segments: RaceSegmentDraftInput[]) => void,
) {
  const [filledFrom, setFilledFrom] = useState(proposed);
  const [rows, setRows] = useState(proposed);
  const [problems, setProblems] = useState(noReviewProblems);
  if (filledFrom !== proposed) {
    setFilledFrom(proposed);
    setRows(proposed);
    setProblems(noReviewProblems);
  }

  function replaceRow(index: number, row: RaceSegmentDraftInput, solved: (keyof SegmentRowProblems)[]): void {
    setRows(rows.with(index, row));
    const key = generatedSegmentKey(row, index);
    const left = { ...problems.rows[key], ...Object.fromEntries(solved.map((field) => [field, ''])) };
    setProblems({ ...problems, rows: { ...problems.rows, [key]: left } });
  }

  /** The change may have solved the error, so its message is cleared. */
  function replaceList(next: SegmentRows): void {
    setRows(next);
    setProblems({ ...problems, list: '' });
  }

  function submit(): void {
    const found = reviewProblems(rows);
    setProblems(found);
    if (!hasProblems(found)) create(toReviewedSegments(rows));
  }

  return {
    rows,
    problems,
    replaceRow,
    remove: (row: RaceSegmentDraftInput) => replaceList(withoutSegment(rows, row)),
    setRaceOrderSegment: (row: RaceSegmentDraftInput) => replaceList(withRaceOrderSegment(rows, row)),
    submit,
  };
}
