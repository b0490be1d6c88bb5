interface NormalizedContact {
  raw: string;
  normalized: string;
  hasValue: boolean;
  /** True for an empty field. */
  isValid: boolean;
  changed: boolean;
}

export function normalizeEmailInput(value: unknown): NormalizedContact {
  const raw = String(value ?? '');
  const normalized = raw.trim();
  return {
    raw,
    normalized,
    hasValue: normalized !== '',
    isValid: normalized === '' || /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(normalized),
    changed: normalized !== raw,
  };
}

/** Removes separators, and adds a missing "+" to international numbers. */
export function normalizePhoneInput(value: unknown): NormalizedContact & { addedPlus: boolean } {
  const raw = String(value ?? '');
  const digits = raw.replace(/[\s().-]/g, '');
  const addedPlus = /^[1-9]\d{9,14}$/.test(digits);
  const normalized = addedPlus ? `+${digits}` : digits;
  return {
    raw,
    normalized,
    hasValue: normalized !== '',
    isValid: normalized === '' || /^\+[1-9]\d{7,14}$/.test(normalized),
    addedPlus,
    changed: normalized !== raw,
  };
}
