/*
 * Gives Spanish and Portuguese wording for controlling a running race: adding manual passings,
 * setting start or gun times, and following progress. It is pure data with no calls or state, and
 * the type-only import is erased when compiled. A caller finds an entry by its exact key and then
 * picks the language field.
 */
import type { Texts } from '../texts';

/**
 * An `en` field appears where the key isn't the wording to show, as with 'raceStart.date', which
 * reads 'Start date'. Names in double braces must stay identical in the key and its translations,
 * since they are filled by name: 'Checkpoint {{index}}' with index 3 gives 'Punto de control 3' in
 * Spanish.
 */
export const texts: Texts = {
  'Add passing': { es: 'Añadir pasada', pt: 'Nova passagem' },
  'Add floating passing': { es: 'Añadir pasada flotante', pt: 'Passagem flutuante' },
  'Add floating': { es: 'Añadir flotante', pt: 'Nova flutuante' },
  'Adding...': { es: 'Añadiendo...', pt: 'Adicionando...' },
  'Manual passings disabled during simulation': {
    en: 'Manual passings are disabled while this race is being simulated',
    es: 'Las pasadas manuales están desactivadas mientras se simula esta carrera',
    pt: 'As passagens manuais ficam desativadas enquanto esta corrida é simulada',
  },
  'Passing submission was not confirmed': {
    es: 'No se ha confirmado el envío de la pasada',
    pt: 'O envio da passagem não foi confirmado',
  },
  Now: { es: 'Ahora', pt: 'Agora' },
  'raceStart.date': { en: 'Start date', es: 'Fecha de salida', pt: 'Data da largada' },
  'Not today': { es: 'No es hoy', pt: 'Não é hoje' },
  'Set race start time': { es: 'Fijar la hora de salida', pt: 'Definir a hora de largada' },
  'Set gun time for open races': {
    es: 'Fijar la salida de las carreras abiertas',
    pt: 'Definir a largada das corridas abertas',
  },
  'Race start information saved': { es: 'Salida de la carrera guardada', pt: 'Largada da corrida salva' },
  'Gun time set for open races': {
    es: 'Salida fijada en las carreras abiertas',
    pt: 'Largada definida nas corridas abertas',
  },
  'All processing races already have a gun time': {
    es: 'Todas las carreras abiertas tienen ya su salida',
    pt: 'Todas as corridas abertas já têm largada',
  },
  'Unable to set gun time now': {
    es: 'No se ha podido fijar la salida',
    pt: 'Não foi possível definir a largada',
  },
  'Race control': { es: 'Control de carrera', pt: 'Controle da corrida' },
  'Last arrivals first': { es: 'Últimas pasadas primero', pt: 'Últimas passagens primeiro' },
  'Refreshing race progress': { es: 'Actualizando la carrera', pt: 'Atualizando a corrida' },
  '{{name}} official': { es: '{{name}} oficial', pt: '{{name}} oficial' },
  'Checkpoint {{index}}': { es: 'Punto de control {{index}}', pt: 'Ponto de controle {{index}}' },
  'grid.participantLaps.gap': { en: 'Gap', es: 'Diferencia', pt: 'Diferença' },
};
