interface ChipSettings {
  hide_chip_column?: boolean | null;
  chip_bib_reference_loaded?: boolean | null;
}

/** An event can hide chip codes once its reference table links them to bibs. */
export function isChipColumnHidden(event: ChipSettings | null | undefined): boolean {
  return event?.hide_chip_column === true && event.chip_bib_reference_loaded === true;
}
