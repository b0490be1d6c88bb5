export const IMPORT_DATE_FORMATS = patternOptions(
  'dd/MM/yyyy',
  'dd-MM-yyyy',
  'dd.MM.yyyy',
  'ddMMyyyy',
  'MM/dd/yyyy',
  'MM-dd-yyyy',
  'MM.dd.yyyy',
  'MMddyyyy',
  'yyyy/dd/MM',
  'yyyy-dd-MM',
  'yyyy.dd.MM',
  'yyyyddMM',
  'yyyy/MM/dd',
  'yyyy-MM-dd',
  'yyyy.MM.dd',
  'yyyyMMdd',
);

export const IMPORT_TIME_FORMATS = patternOptions(
  'HH:mm:ss',
  'HH mm ss',
  'HHmmss',
  'HH:mm:ss.SSS',
  'HH mm ss SSS',
  'HHmmssSSS',
);

function patternOptions(...patterns: string[]): readonly { label: string; value: string }[] {
  return Object.freeze(patterns.map((pattern) => ({ label: pattern, value: pattern })));
}
