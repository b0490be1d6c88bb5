/*
 * Translates the headings and labels of lap results into Spanish and Portuguese, keyed by the
 * English wording itself.
 */
import type { Texts } from '../texts';

/**
 * Keys match by exact text, so case and the trailing colon count: 'Gap' and 'Gap:' are separate
 * entries, and a translation changed in one must be changed in the other.
 */
export const texts: Texts = {
  'Best lap': { es: 'Mejor vuelta', pt: 'Melhor volta' },
  'Best Lap': { es: 'Mejor vuelta', pt: 'Melhor volta' },
  'Lap time': { es: 'Tiempo de vuelta', pt: 'Tempo da volta' },
  'Total time': { es: 'Tiempo total', pt: 'Tempo total' },
  'Average pace': { es: 'Ritmo medio', pt: 'Ritmo médio' },
  Gap: { es: 'Diferencia', pt: 'Diferença' },
  Interval: { es: 'Intervalo', pt: 'Intervalo' },
  'Sector {{sector}}': { es: 'Sector {{sector}}', pt: 'Setor {{sector}}' },
  'Accumulated:': { es: 'Acumulado:', pt: 'Acumulado:' },
  'Pace:': { es: 'Ritmo:', pt: 'Ritmo:' },
  'Rank:': { es: 'Puesto:', pt: 'Posição:' },
  'Position Change:': { es: 'Cambio de posición:', pt: 'Mudança de posição:' },
  'Interval:': { es: 'Intervalo:', pt: 'Intervalo:' },
  'Gap:': { es: 'Diferencia:', pt: 'Diferença:' },
};
