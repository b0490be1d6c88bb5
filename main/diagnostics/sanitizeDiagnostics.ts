/*
 * Turns any value into a bounded record that can be written as JSON. The walk carries its depth
 * and one set of visited objects through all nested calls, and replaces what it can't keep with a
 * short marker text.
 */
import { isRecord } from '../../renderer/domain/formats/isRecord';

const MAX_DEPTH = 5;
const MAX_TEXT_LENGTH = 8_000;
const MAX_ITEMS = 100;
const SECRET_FIELD =
  /^(authorization|password|secret|api[_-]?key|company[_-]?api[_-]?token|access[_-]?token|refresh[_-]?token|id[_-]?token|jwt|cookie)$/i;

/** Limits the size of the value, and removes secrets. */
function sanitizeDiagnosticValue(value: unknown, depth = 0, seen = new WeakSet<object>()): unknown {
  if (depth > MAX_DEPTH) return '[max-depth]';
  if (value === null || value === undefined) return null;
  if (typeof value === 'string') {
    return value.length <= MAX_TEXT_LENGTH ? value : `${value.slice(0, MAX_TEXT_LENGTH)}...[truncated]`;
  }
  // JSON would turn Infinity and NaN into null; as text they stay readable.
  if (typeof value === 'number') return Number.isFinite(value) ? value : String(value);
  if (typeof value === 'boolean') return value;
  if (typeof value !== 'object') return String(value);

  if (seen.has(value)) return '[circular]';
  seen.add(value);
  if (value instanceof Error) {
    // Picked by name because Object.keys doesn't list the message and stack of an error.
    const { name, message, stack = null } = value;
    return sanitizeFields({ name, message, stack }, depth, seen);
  }
  if (Array.isArray(value)) {
    return value.slice(0, MAX_ITEMS).map((item) => sanitizeDiagnosticValue(item, depth + 1, seen));
  }
  return sanitizeFields(value, depth, seen);
}

/**
 * Secrets are recognized by the field name, and their values aren't looked at.
 */
function sanitizeFields(record: object, depth: number, seen: WeakSet<object>): Record<string, unknown> {
  const fields = Object.keys(record).slice(0, MAX_ITEMS);
  return Object.fromEntries(
    fields.map((field) => [
      field,
      SECRET_FIELD.test(field)
        ? '[redacted]'
        : sanitizeDiagnosticValue((record as Record<string, unknown>)[field], depth + 1, seen),
    ]),
  );
}

export function sanitizeDiagnosticDetails(value: unknown): Record<string, unknown> {
  // Reading a field may run a getter that throws; the caller then gets the error text as its
  // record.
  try {
    const sanitized = sanitizeDiagnosticValue(value);
    return isRecord(sanitized) ? sanitized : { value: sanitized };
  } catch (error) {
    return { serializationError: String(error) };
  }
}
