/*
 * Words the effects of changes to passings and the summary of a processed batch, in Spanish and
 * Portuguese, with English added where the key is an identifier.
 */
import type { Texts } from '../texts';

/**
 * The processed text comes as a pair because noun and participle both inflect: 1 gives '1 pasada
 * procesada', 4 gives '4 pasadas procesadas'. The two texts ending in a colon and count read well
 * for any number and need no pair. Entry and statusChip are the same in each language, as only
 * their layout is fixed here: label 'Finish' and count 12 give 'Finish (12)'.
 */
export const texts: Texts = {
  'Passings that lose their participant: {{count}}': {
    es: 'Pasadas que se quedan sin participante: {{count}}',
    pt: 'Passagens que ficam sem participante: {{count}}',
  },
  'Passings to be deleted: {{count}}': {
    es: 'Pasadas que se eliminarán: {{count}}',
    pt: 'Passagens a excluir: {{count}}',
  },
  'batchPassing.processed': {
    en: '{{count}} passing processed',
    es: '{{count}} pasada procesada',
    pt: '{{count}} passagem processada',
  },
  'batchPassing.processed_plural': {
    en: '{{count}} passings processed',
    es: '{{count}} pasadas procesadas',
    pt: '{{count}} passagens processadas',
  },
  'batchPassing.topCheckpoints': {
    en: 'Top checkpoints: {{summary}}',
    es: 'Puntos de control principales: {{summary}}',
    pt: 'Principais pontos de controle: {{summary}}',
  },
  'batchPassing.entry': {
    en: '{{label}} ({{count}})',
    es: '{{label}} ({{count}})',
    pt: '{{label}} ({{count}})',
  },
  'batchPassing.noData': { en: 'None', es: 'Ninguno', pt: 'Nenhum' },
  'batchPassing.unassignedCheckpoint': {
    en: 'Unassigned checkpoint',
    es: 'Punto de control sin asignar',
    pt: 'Ponto de controle não atribuído',
  },
  'batchPassing.statusSummary': {
    en: 'Status summary:',
    es: 'Resumen de estados:',
    pt: 'Resumo por situação:',
  },
  'batchPassing.statusChip': {
    en: '{{status}} • {{count}}',
    es: '{{status}} • {{count}}',
    pt: '{{status}} • {{count}}',
  },
};
