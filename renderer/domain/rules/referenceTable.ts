/*
 * Reports a reference table only if the loaded flag is strictly true and the count is above zero.
 */
import type { EventConfiguration } from '../generated/records';

type ReferenceFields = Pick<EventConfiguration, 'chip_bib_reference_loaded' | 'chip_bib_reference_count'>;

export function hasChipBibReferenceTable(event: ReferenceFields | null | undefined): boolean {
  return event?.chip_bib_reference_loaded === true && (event.chip_bib_reference_count ?? 0) > 0;
}
