import type { Texts } from '../texts';

/** What the operator does during a race: bibs, starts and the control grid. */
export const texts: Texts = {
  'Add passing': { es: 'Añadir paso', pt: 'Adicionar passagem' },
  'Add floating passing': { es: 'Añadir paso flotante', pt: 'Adicionar passagem flutuante' },
  'Add floating': { es: 'Añadir flotante', pt: 'Adicionar flutuante' },
  'Adding...': { es: 'Añadiendo...', pt: 'Adicionando...' },
  'Manual passings disabled during simulation': {
    en: 'Manual passings are disabled while this race is being simulated',
    es: 'Los pasos manuales están desactivados mientras se simula esta carrera',
    pt: 'As passagens manuais ficam desativadas enquanto esta prova é simulada',
  },
  'Passing submission was not confirmed': {
    es: 'No se confirmó el envío del paso',
    pt: 'O envio da passagem não foi confirmado',
  },
  Now: { es: 'Ahora', pt: 'Agora' },
  'Set race start time': { es: 'Fijar la hora de salida', pt: 'Definir a hora de largada' },
  'Set gun time for open races': {
    es: 'Fijar la salida de las carreras abiertas',
    pt: 'Definir a largada das provas abertas',
  },
  'Race start information saved': { es: 'Salida de la carrera guardada', pt: 'Largada da prova salva' },
  'Gun time set for open races': {
    es: 'Salida fijada en las carreras abiertas',
    pt: 'Largada definida nas provas abertas',
  },
  'All processing races already have a gun time': {
    es: 'Todas las carreras abiertas tienen ya su salida',
    pt: 'Todas as provas abertas já têm largada',
  },
  'Unable to set gun time now': {
    es: 'No se pudo fijar la salida',
    pt: 'Não foi possível definir a largada',
  },
  'Race control': { es: 'Control de carrera', pt: 'Controle da prova' },
  'Last arrivals first': { es: 'Últimos pasos primero', pt: 'Últimas passagens primeiro' },
  'Refreshing race progress': { es: 'Actualizando la carrera', pt: 'Atualizando a prova' },
  '{{name}} official': { es: '{{name}} oficial', pt: '{{name}} oficial' },
  'Checkpoint {{index}}': { es: 'Punto de control {{index}}', pt: 'Ponto de controle {{index}}' },
  'grid.participantLaps.gap': { en: 'Gap', es: 'Diferencia', pt: 'Diferença' },
};
