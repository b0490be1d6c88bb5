const CASING_RULES = ['CAPITALIZE', 'LOWERCASE', 'UPPERCASE', 'NONE'] as const;
const STYLED_FIELDS = ['name', 'lastname', 'city', 'team', 'club'] as const;

export type CasingRule = (typeof CASING_RULES)[number];

export type ParticipantDataStyle = Record<(typeof STYLED_FIELDS)[number], CasingRule>;

/** Fields without a valid rule get "CAPITALIZE". */

export function normalizeParticipantDataStyle(value: unknown): ParticipantDataStyle {
  const rules = (typeof value === 'object' && value !== null ? value : {}) as Record<string, unknown>;
  const entries = STYLED_FIELDS.map((field) => [field, readCasingRule(rules[field])]);
  return Object.fromEntries(entries) as ParticipantDataStyle;
}

function readCasingRule(value: unknown): CasingRule {
  const name = typeof value === 'string' ? value.trim().toUpperCase() : '';
  return CASING_RULES.find((rule) => rule === name) ?? 'CAPITALIZE';
}
