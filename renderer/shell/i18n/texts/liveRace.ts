/*
 * Translates the live race view: the clock's states, the checkpoint kinds, how long ago a point
 * was crossed and the segment a group is ranked by.
 */
import type { Texts } from '../texts';

/**
 * Since the English text is the key, each word has one sense here: 'Start' is the noun, 'Salida'
 * or 'Largada', so a button that starts something needs another key. Ages take their unit from the
 * key, so 90 minutes can read 'hace 90 min' or, split into hours 1 and minutes 30, 'hace 1 h 30
 * min'.
 */
export const texts: Texts = {
  Overall: { es: 'General', pt: 'Geral' },
  'Start time is not set': { es: 'Sin hora de salida', pt: 'Sem hora de largada' },
  'Starts in': { es: 'Empieza en', pt: 'Começa em' },
  'Time remaining': { es: 'Tiempo restante', pt: 'Tempo restante' },
  'Time finished': { es: 'Tiempo cumplido', pt: 'Tempo esgotado' },
  'Time elapsed': { es: 'Tiempo transcurrido', pt: 'Tempo decorrido' },
  'RACE CLOSED': { en: 'Race closed', es: 'Carrera cerrada', pt: 'Corrida fechada' },
  'Simulation time': { es: 'Tiempo de simulación', pt: 'Tempo de simulação' },
  'Simulation ended': { es: 'Simulación terminada', pt: 'Simulação encerrada' },
  Start: { es: 'Salida', pt: 'Largada' },
  Intermediate: { es: 'Intermedio', pt: 'Intermediário' },
  Finish: { es: 'Meta', pt: 'Chegada' },
  'Lap gate': { es: 'Control de vuelta', pt: 'Controle de volta' },
  'Not crossed yet': { es: 'Sin pasadas todavía', pt: 'Ainda sem passagens' },
  '{{count}}s ago': { es: 'hace {{count}} s', pt: 'há {{count}} s' },
  '{{count}}m ago': { es: 'hace {{count}} min', pt: 'há {{count}} min' },
  '{{count}}h ago': { es: 'hace {{count}} h', pt: 'há {{count}} h' },
  '{{hours}}h {{minutes}}m ago': {
    es: 'hace {{hours}} h {{minutes}} min',
    pt: 'há {{hours}} h {{minutes}} min',
  },
  Crossed: { es: 'Ha pasado', pt: 'Passou' },
  Pending: { es: 'Pendiente', pt: 'Pendente' },
  '{{group}} ranked by {{segment}}': {
    es: '{{group}} se clasifica por {{segment}}',
    pt: '{{group}} classificado por {{segment}}',
  },
  'by {{segment}}': { es: 'por {{segment}}', pt: 'por {{segment}}' },
};
