import { isRecord } from '../../renderer/domain/formats/isRecord';

const MOST_LEVELS = 5;
const LONGEST_TEXT = 8_000;
const MOST_ITEMS = 100;
const SECRET_FIELD =
  /^(authorization|password|secret|api[_-]?key|company[_-]?api[_-]?token|access[_-]?token|refresh[_-]?token|id[_-]?token|jwt|cookie)$/i;

/** A bounded copy of the value without secrets, fit to be written to a journal. */
function sanitizeDiagnosticValue(value: unknown, depth = 0, met = new WeakSet<object>()): unknown {
  if (depth > MOST_LEVELS) return '[max-depth]';
  if (value === null || value === undefined) return null;
  if (typeof value === 'string') {
    return value.length <= LONGEST_TEXT ? value : `${value.slice(0, LONGEST_TEXT)}...[truncated]`;
  }
  if (typeof value === 'number') return Number.isFinite(value) ? value : String(value);
  if (typeof value === 'boolean') return value;
  if (typeof value !== 'object') return String(value);

  if (met.has(value)) return '[circular]';
  met.add(value);
  if (value instanceof Error) {
    const { name, message, stack = null } = value;
    return sanitizeFields({ name, message, stack }, depth, met);
  }
  if (Array.isArray(value)) {
    return value.slice(0, MOST_ITEMS).map((item) => sanitizeDiagnosticValue(item, depth + 1, met));
  }
  return sanitizeFields(value, depth, met);
}

function sanitizeFields(record: object, depth: number, met: WeakSet<object>): Record<string, unknown> {
  const fields = Object.keys(record).slice(0, MOST_ITEMS);
  return Object.fromEntries(
    fields.map((field) => [
      field,
      SECRET_FIELD.test(field)
        ? '[redacted]'
        : sanitizeDiagnosticValue((record as Record<string, unknown>)[field], depth + 1, met),
    ]),
  );
}

export function sanitizeDiagnosticDetails(value: unknown): Record<string, unknown> {
  try {
    const sanitized = sanitizeDiagnosticValue(value);
    return isRecord(sanitized) ? sanitized : { value: sanitized };
  } catch (error) {
    return { serializationError: String(error) };
  }
}
