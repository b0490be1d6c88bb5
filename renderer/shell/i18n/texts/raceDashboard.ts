import type { Texts } from '../texts';

/** The dashboard of one race. */
export const texts: Texts = {
  'No race progress available': { es: 'No hay datos de la carrera', pt: 'Não há dados da corrida' },
  Overtime: { es: 'Tiempo extra', pt: 'Tempo extra' },
  'Process passings': { es: 'Procesar pasos', pt: 'Processar passagens' },
  'Race status saved': { es: 'Estado de la carrera guardado', pt: 'Estado da corrida salvo' },
  'Reset race': { es: 'Reiniciar carrera', pt: 'Reiniciar corrida' },
  'Reset race?': { es: '¿Reiniciar la carrera?', pt: 'Reiniciar a corrida?' },
  'This deletes all passings for this race, resets participants back to NOT_STARTED, and clears the race start/checkered timestamps.':
    {
      es: 'Se borran todos los pasos de esta carrera, los participantes vuelven a "Sin salir" y se quitan las horas de salida y de bandera a cuadros.',
      pt: 'Todas as passagens desta corrida são apagadas, os participantes voltam a "Não largou" e as horas de largada e da bandeira quadriculada são removidas.',
    },
  'Unable to reset race': {
    es: 'No se pudo reiniciar la carrera',
    pt: 'Não foi possível reiniciar a corrida',
  },
  'participants.status.excludedFromRace': {
    en: 'Excluded from race',
    es: 'Fuera de carrera',
    pt: 'Fora da prova',
  },
  'participants.status.dns': { en: 'DNS', es: 'DNS', pt: 'DNS' },
  'participants.status.dnf': { en: 'DNF', es: 'DNF', pt: 'DNF' },
  'participants.status.dsq': { en: 'DSQ', es: 'DSQ', pt: 'DSQ' },
  'participants.status.dnq': { en: 'DNQ', es: 'DNQ', pt: 'DNQ' },
  'Loading checkpoint progress...': {
    es: 'Cargando los puntos de control...',
    pt: 'Carregando os pontos de controle...',
  },
  'No checkpoint progress available': {
    es: 'No hay datos de los puntos de control',
    pt: 'Não há dados dos pontos de controle',
  },
  'No crossings yet': { es: 'Sin pasos todavía', pt: 'Ainda sem passagens' },
  'Not crossed': { es: 'Sin pasar', pt: 'Não passou' },
  'Open-ended': { es: 'Sin total previsto', pt: 'Sem total previsto' },
  'Checkpoint is not processing passings right now': {
    es: 'El punto de control no procesa pasos ahora',
    pt: 'O ponto de controle não processa passagens agora',
  },
  'Unnamed checkpoint': { es: 'Punto de control sin nombre', pt: 'Ponto de controle sem nome' },
  'Checkpoint status updated': {
    es: 'Estado del punto de control actualizado',
    pt: 'Estado do ponto de controle atualizado',
  },
};
