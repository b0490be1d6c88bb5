/*
 * Holds the Spanish and Portuguese wording for watching a race: warnings about clock changes, race
 * and checkpoint status, the reset dialog, publishing to the cloud, and the lookup of who has
 * crossed a split. The exported object is plain data, so the order of entries has no effect and
 * nothing runs beyond building it. Text flows one way: a screen supplies a key, the entry supplies
 * the wording for a language, and named values such as a count or a moment go into the double
 * braces. The screen and this table are therefore tied together by the exact spelling of keys and
 * placeholders.
 */
import type { Texts } from '../texts';

/**
 * Punctuation belongs to the key, so 'Reset race' and 'Reset race?' are two entries, a label and a
 * question; dropping the mark would look up the other one. 'Parcial' already translates Split in
 * both languages, which is why Partial becomes 'Incompleto': a literal translation would make the
 * two indistinguishable in the lookup. Keys like 'notification.progressPublished' carry `en`
 * because they are identifiers. In the page range, start 1, end 50 and total 120 give '1-50 de
 * 120'. The reset text quotes the translated name of NOT_STARTED, so it should change together
 * with that status label.
 */
export const texts: Texts = {
  "This computer's clock will change: {{moment}}.": {
    es: 'El reloj de este ordenador va a cambiar: {{moment}}.',
    pt: 'O relógio deste computador vai mudar: {{moment}}.',
  },
  "This computer's clock has changed since the start: {{moment}}.": {
    es: 'El reloj de este ordenador ha cambiado desde la salida: {{moment}}.',
    pt: 'O relógio deste computador mudou desde a largada: {{moment}}.',
  },
  'Times across the change are wrong. Keep the laptop and all readers on one fixed offset from UTC.': {
    es: 'Los tiempos que abarcan el cambio son erróneos. Mantén el portátil y todos los lectores en una diferencia fija con UTC.',
    pt: 'Os tempos que abrangem a mudança estão errados. Mantenha o laptop e todos os leitores em uma diferença fixa em relação ao UTC.',
  },
  'No race progress available': { es: 'No hay datos de la carrera', pt: 'Não há dados da corrida' },
  Overtime: { es: 'Tiempo extra', pt: 'Tempo extra' },
  'Process passings': { es: 'Procesar pasadas', pt: 'Processar passagens' },
  'Race status saved': { es: 'Estado de la carrera guardado', pt: 'Situação da corrida salva' },
  'Reset race': { es: 'Reiniciar carrera', pt: 'Reiniciar corrida' },
  'Reset race?': { es: '¿Reiniciar la carrera?', pt: 'Reiniciar a corrida?' },
  'This deletes all passings for this race, resets participants back to NOT_STARTED, and clears the race start/checkered timestamps.':
    {
      es: 'Se eliminan todas las pasadas de esta carrera, los participantes vuelven a "Sin salir" y se quitan las horas de salida y de bandera a cuadros.',
      pt: 'Todas as passagens desta corrida são apagadas, os participantes voltam a "Não largou" e as horas de largada e da bandeira quadriculada são removidas.',
    },
  'Unable to reset race': {
    es: 'No se ha podido reiniciar la carrera',
    pt: 'Não foi possível reiniciar a corrida',
  },
  'participants.status.excludedFromRace': {
    en: 'Excluded from race',
    es: 'Fuera de carrera',
    pt: 'Fora da corrida',
  },
  'Loading checkpoint progress...': {
    es: 'Cargando los puntos de control...',
    pt: 'Carregando os pontos de controle...',
  },
  'No checkpoint progress available': {
    es: 'No hay datos de los puntos de control',
    pt: 'Não há dados dos pontos de controle',
  },
  'No crossings yet': { es: 'Sin pasadas todavía', pt: 'Ainda sem passagens' },
  'Not crossed': { es: 'Sin pasar', pt: 'Não passou' },
  'Open-ended': { es: 'Sin total previsto', pt: 'Sem total previsto' },
  'Checkpoint is not processing passings right now': {
    es: 'El punto de control no procesa pasadas ahora',
    pt: 'O ponto de controle não processa passagens agora',
  },
  'Unnamed checkpoint': { es: 'Punto de control sin nombre', pt: 'Ponto de controle sem nome' },
  'Checkpoint status updated': {
    es: 'Estado del punto de control actualizado',
    pt: 'Situação do ponto de controle atualizada',
  },
  'This race has been deleted.': { es: 'Esta carrera se ha eliminado.', pt: 'Esta corrida foi excluída.' },
  'Could not refresh results': {
    es: 'No se han podido actualizar los resultados',
    pt: 'Não foi possível atualizar os resultados',
  },
  'Publish live race progress to Cloud': {
    es: 'Publicar el progreso de la carrera en la nube',
    pt: 'Publicar o progresso da corrida na nuvem',
  },
  FailedMakeProgressPublication: {
    en: 'The race progress could not be published',
    es: 'No se ha podido publicar el progreso de la carrera',
    pt: 'Não foi possível publicar o progresso da corrida',
  },
  'notification.progressPublished': {
    en: 'Race progress published to Cloud',
    es: 'Progreso de la carrera publicado en la nube',
    pt: 'Progresso da corrida publicado na nuvem',
  },
  'notification.resultsPublished': {
    en: 'Leaderboard results published to Cloud',
    es: 'Resultados publicados en la nube',
    pt: 'Resultados publicados na nuvem',
  },
  'Lookup participant crossings': {
    es: 'Buscar pasadas de participantes',
    pt: 'Buscar passagens de participantes',
  },
  'Checkpoint lookup': { es: 'Búsqueda en el punto de control', pt: 'Busca no ponto de controle' },
  'Look up crossed and pending participants for this checkpoint': {
    es: 'Busca quién ha pasado por este punto de control y quién falta',
    pt: 'Veja quem passou por este ponto de controle e quem falta',
  },
  'Search participant': { es: 'Buscar participante', pt: 'Buscar participante' },
  'Bib, name, race': { es: 'Dorsal, nombre, carrera', pt: 'Número, nome, corrida' },
  Split: { es: 'Parcial', pt: 'Parcial' },
  'All splits': { es: 'Todos los parciales', pt: 'Todas as parciais' },
  Partial: { es: 'Incompleto', pt: 'Incompleto' },
  Complete: { es: 'Completo', pt: 'Completo' },
  'Loading participant crossings': {
    es: 'Cargando las pasadas de los participantes',
    pt: 'Carregando as passagens dos participantes',
  },
  'Preparing checkpoint lookup': { es: 'Preparando la búsqueda', pt: 'Preparando a busca' },
  'No split data available': { es: 'No hay datos del parcial', pt: 'Não há dados da parcial' },
  'Crossed {{count}}': { es: 'Han pasado {{count}}', pt: 'Passaram {{count}}' },
  'Pending {{count}}': { es: 'Faltan {{count}}', pt: 'Faltam {{count}}' },
  'Matches {{count}}': { es: 'Coincidencias: {{count}}', pt: 'Correspondências: {{count}}' },
  '{{count}} more hidden until search': {
    es: '{{count}} más, ocultos hasta buscar',
    pt: 'Mais {{count}}, ocultos até a busca',
  },
  'Updating lookup': { es: 'Actualizando', pt: 'Atualizando' },
  'No participants match this search': {
    es: 'Ningún participante coincide con la búsqueda',
    pt: 'Nenhum participante corresponde à busca',
  },
  'No participant data is available for this split.': {
    es: 'No hay datos de participantes en este parcial.',
    pt: 'Não há dados de participantes nesta parcial.',
  },
  '{{start}}-{{end}} of {{total}}': {
    es: '{{start}}-{{end}} de {{total}}',
    pt: '{{start}}-{{end}} de {{total}}',
  },
  Previous: { es: 'Anterior', pt: 'Anterior' },
};
