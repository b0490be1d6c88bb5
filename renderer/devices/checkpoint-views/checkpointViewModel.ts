/*
 * Builds the grid settings for the passings of one checkpoint, either across all races or within
 * one race. Both variants start from COMMON and then add their own place columns, file name and
 * report title.
 */
import type { Passing, Race } from '../../domain/generated/records';
import { RACE_TIMING_FORMAT } from '../../domain/rules/domainConstants';
import { normalizeEnumToken } from '../../domain/rules/recordValues';
import {
  getPassingColumnVariant,
  LAP_FIELD,
  type PassingsGridLayout,
  type PlaceField,
} from '../../passings/passings-grid/passingsGridModel';

const COMMON = { hiddenByDefault: ['chip', 'sector_seq'], pageSizes: [50, 100, 250] };

export function layoutInAllRaces(
  checkpointToken: string,
  rows: readonly Passing[],
  reportTitle: string,
): PassingsGridLayout {
  // The lap column follows the timing formats of the rows passed in, so it can change when another
  // page is loaded.
  const variant = getPassingColumnVariant(rows.map((row) => row.race_timing_format));
  return {
    ...COMMON,
    placeFields: ['race_name', LAP_FIELD[variant]],
    fileName: `Checkpoint_${checkpointToken}`,
    reportTitle,
  };
}

export function layoutInRace(
  checkpointToken: string,
  checkpointName: string,
  race: Race,
): PassingsGridLayout {
  return {
    ...COMMON,
    placeFields: placeFieldsIn(race, checkpointToken),
    showParticipantStatus: true,
    fileName: `Checkpoint_${race.race_token}_${checkpointToken}`,
    reportTitle: `${race.name ?? ''}: Checkpoint ${checkpointName}`,
  };
}

function placeFieldsIn({ timing_format, checkpoints }: Race, checkpointToken: string): PlaceField[] {
  // Formats other than time trial get the lap alone. In a time trial, a checkpoint that is absent
  // from the race's list counts as no sector.
  if (timing_format !== RACE_TIMING_FORMAT.TIME_TRIAL) return ['lap_id'];
  const isSector = checkpoints?.some(
    (place) =>
      place.checkpoint_token === checkpointToken && normalizeEnumToken(place.checkpoint_type) === 'SECTOR',
  );
  return isSector ? ['sector_seq', 'virtual_lap'] : ['plain_lap_no', 'sector_seq'];
}
