/*
 * Gathers the Spanish and Portuguese labels for participant and passing statuses, with English
 * wording for a few, in one object keyed by status code. Two typed maps are written separately,
 * one for each status union, and then spread into the exported object, so importers need a single
 * lookup for both families. The imports are type-only and vanish at compile time, so loading these
 * labels does not load the domain rules at runtime. Because both families end up in one flat set
 * of keys, a code has to stay unique across the two maps.
 */
import type { ParticipantStatus, PassingStatus } from '../../../domain/rules/statuses';
import type { Texts } from '../texts';

/**
 * Only the first two entries carry an en text, which replaces the underscore in the code with a
 * space: IN_RACE reads "IN RACE". The others omit en, so the code itself is the only English
 * wording the entry holds. The DNS, DNF, DSQ and DNQ abbreviations are deliberately identical in
 * es and pt; they still need both fields, since each language is read from its own property. Keys
 * must match the ParticipantStatus codes exactly, including case, or the label cannot be found by
 * status.
 */
const participantStatuses: Texts<ParticipantStatus> = {
  NOT_STARTED: { en: 'NOT STARTED', es: 'SIN SALIR', pt: 'NÃO LARGOU' },
  IN_RACE: { en: 'IN RACE', es: 'EN CARRERA', pt: 'NA CORRIDA' },
  FINISH: { es: 'META', pt: 'CHEGADA' },
  DNS: { es: 'DNS', pt: 'DNS' },
  DNF: { es: 'DNF', pt: 'DNF' },
  DSQ: { es: 'DSQ', pt: 'DSQ' },
  DNQ: { es: 'DNQ', pt: 'DNQ' },
};

/**
 * Many labels are feminine because they agree with "pasada" and "passagem", the words used for a
 * passing: ASSIGNED is "ASIGNADA" and "ATRIBUÍDA". TIME_VALID and TIME_INVALID are masculine
 * instead, as they describe "tiempo" and "tempo", so they cannot share wording with VALID. The
 * BY_USER and BY_POLICY pairs keep the source of a decision visible: VALIDATED_BY_USER reads as
 * validated by hand, VALIDATED_BY_POLICY as validated by the race. Keep that contrast when
 * rewording, or two different codes will look the same on screen. NO_RACE is the one entry here
 * with its own en text.
 */
const passingStatuses: Texts<PassingStatus> = {
  ORPHAN: { es: 'HUÉRFANA', pt: 'ÓRFÃ' },
  ASSIGNED: { es: 'ASIGNADA', pt: 'ATRIBUÍDA' },
  RE_PROCESSED: { es: 'REPROCESADA', pt: 'REPROCESSADA' },
  NO_RACE: { en: 'NO RACE', es: 'SIN CARRERA', pt: 'SEM CORRIDA' },
  WRONG_RACE: { es: 'OTRA CARRERA', pt: 'OUTRA CORRIDA' },
  DEVICE_CLOSED: { es: 'DISPOSITIVO CERRADO', pt: 'DISPOSITIVO FECHADO' },
  RACE_CLOSED: { es: 'CARRERA CERRADA', pt: 'CORRIDA FECHADA' },
  CHECKPOINT_CLOSED: { es: 'PUNTO CERRADO', pt: 'PONTO FECHADO' },
  TIME_VALID: { es: 'TIEMPO VÁLIDO', pt: 'TEMPO VÁLIDO' },
  TIME_INVALID: { es: 'TIEMPO NO VÁLIDO', pt: 'TEMPO INVÁLIDO' },
  AFTER_CUTOFF: { es: 'FUERA DE TIEMPO', pt: 'FORA DO TEMPO LIMITE' },
  VALID: { es: 'VÁLIDA', pt: 'VÁLIDA' },
  EOTR: { es: 'EOTR', pt: 'EOTR' },
  BOUNCED_BY_CHECKPOINT: { es: 'REPETIDA EN EL PUNTO', pt: 'REPETIDA NO PONTO' },
  BOUNCED_BY_DEVICE: { es: 'REPETIDA EN EL DISPOSITIVO', pt: 'REPETIDA NO DISPOSITIVO' },
  VALIDATED_BY_USER: { es: 'VALIDADA A MANO', pt: 'VALIDADA À MÃO' },
  VALIDATED_BY_POLICY: { es: 'VALIDADA POR LA CARRERA', pt: 'VALIDADA PELA CORRIDA' },
  INVALIDATED_BY_USER: { es: 'INVALIDADA A MANO', pt: 'INVALIDADA À MÃO' },
  INVALIDATED_BY_POLICY: { es: 'INVALIDADA POR LA CARRERA', pt: 'INVALIDADA PELA CORRIDA' },
  SYNTHETIC_START_CREATED: { es: 'SALIDA CREADA', pt: 'LARGADA CRIADA' },
  BLOCKED_MISSING_START: { es: 'FALTA LA SALIDA', pt: 'FALTA A LARGADA' },
};

/**
 * Spread order matters only for a shared key: the later map wins, so a code added to both would
 * silently take its passing label for participants too. At present the two maps have no code in
 * common, and the result holds both sets in full. The export uses Texts without a type argument,
 * so importers see the general type rather than the two status unions; the check against each
 * union happens on the separate constants above, which is the reason to add new codes there and
 * not in this merge.
 */
export const texts: Texts = { ...participantStatuses, ...passingStatuses };
