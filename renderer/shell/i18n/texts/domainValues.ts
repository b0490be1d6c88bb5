import type { DEVICE_TOKEN, PASSING_TYPE } from '../../../domain/rules/domainConstants';
import type { Texts } from '../texts';

/** Where a passing comes from. */
const passingOrigins: Texts<keyof typeof PASSING_TYPE | keyof typeof DEVICE_TOKEN> = {
  MANUAL: { es: null, pt: null },
  AUTOMATIC: { es: 'AUTOMÁTICA', pt: 'AUTOMÁTICA' },
  BACKUP_FILE: { es: 'ARCHIVO DE RESPALDO', pt: 'ARQUIVO DE BACKUP' },
  SYSTEM: { es: 'SISTEMA', pt: 'SISTEMA' },
  FLOATING: { es: 'FLOTANTE', pt: 'FLUTUANTE' },
  CLOUD: { es: 'NUBE', pt: 'NUVEM' },
  LOCAL: { es: null, pt: null },
  REPROCESS: { es: 'REPROCESO', pt: 'REPROCESSAMENTO' },
  IMPORT: { es: 'IMPORTACIÓN', pt: 'IMPORTAÇÃO' },
};

/** Texts for the names of values in races, segments and passings. */
export const texts: Texts = {
  ...passingOrigins,

  Run: { es: 'Carrera a pie', pt: 'Corrida de rua' },
  Bike: { es: 'Ciclismo', pt: 'Ciclismo' },
  'Open waters': { es: 'Aguas abiertas', pt: 'Águas abertas' },
  Triathlon: { es: 'Triatlón', pt: 'Triatlo' },
  Duathlon: { es: 'Duatlón', pt: 'Duatlo' },
  'Swim run': { es: 'Natación y carrera', pt: 'Natação e corrida' },
  'Swim bike': { es: 'Natación y ciclismo', pt: 'Natação e ciclismo' },
  'Mountain bike': { es: 'Bicicleta de montaña', pt: 'Mountain bike' },
  'Trial run': { en: 'Trail run', es: 'Carrera de montaña', pt: 'Corrida em trilha' },
  'Ultra run': { es: 'Ultramaratón', pt: 'Ultramaratona' },
  'Motor sport': { es: 'Deporte de motor', pt: 'Esporte a motor' },
  'Bike ride': { es: 'Marcha cicloturista', pt: 'Passeio ciclístico' },
  'Walk only': { es: 'Solo caminata', pt: 'Somente caminhada' },
  'Wheelchair race': { es: 'Carrera en silla de ruedas', pt: 'Corrida em cadeira de rodas' },
  'Obstacle course': { es: 'Carrera de obstáculos', pt: 'Corrida de obstáculos' },
  'Adventure race': { es: 'Raid de aventura', pt: 'Corrida de aventura' },
  'Mud race': { es: 'Carrera de barro', pt: 'Corrida na lama' },
  'Virtual race': { es: 'Carrera virtual', pt: 'Corrida virtual' },

  Running: { es: 'Carrera a pie', pt: 'Corrida' },
  Cycling: { es: 'Ciclismo', pt: 'Ciclismo' },
  Swimming: { es: 'Natación', pt: 'Natação' },
  Walking: { es: 'Caminata', pt: 'Caminhada' },
  Wheelchair: { es: 'Silla de ruedas', pt: 'Cadeira de rodas' },
  'Moto Sport': { en: 'Motor sport', es: 'Deporte de motor', pt: 'Esporte a motor' },
  'Transition / None': { es: 'Transición / Ninguna', pt: 'Transição / Nenhuma' },

  Local: { es: null, pt: null },
  Cloud: { es: 'Nube', pt: 'Nuvem' },
  Manual: { es: null, pt: null },
  Floating: { es: 'Flotante', pt: 'Flutuante' },
  Other: { es: 'Otros', pt: 'Outros' },
  'No device': { es: 'Sin dispositivo', pt: 'Sem dispositivo' },
  'Passing status EOTR': { en: 'EOTR', es: null, pt: null },
  UNKNOWN: { es: 'DESCONOCIDA', pt: 'DESCONHECIDA' },
};
