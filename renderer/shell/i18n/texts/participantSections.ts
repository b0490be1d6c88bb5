/*
 * Holds the wording for the rankings, passings, laps and segments shown for one participant,
 * together with the passing actions and their confirmations. Two kinds of key share the table.
 * Phrase keys double as English text, while dotted keys such as 'contextMenu.deletePassing' and
 * 'grid.participantLaps.pace' are identifiers and carry an explicit en text beside es and pt. A
 * new dotted key needs that en text too, since the identifier itself is not something a user can
 * read. Placeholders such as count, status and index are left in the strings for the reader of the
 * table to fill.
 */
import type { Texts } from '../texts';

/**
 * One passing and several have separate keys, and the caller must choose between them by count.
 * With 4 selected, 'contextMenu.deletePassings' gives "Eliminar 4 pasadas"; with 1 it would give
 * "Eliminar 1 pasadas", so the singular key, which has no count, fits there. The two status labels
 * are feminine to agree with "pasada" and "passagem", as "Dejarlas" and "Movê-las" agree with the
 * readings, so they don't suit a masculine noun. 'Segment Rank' has an en text to show a
 * lower-case "rank" while the key keeps its capital. Index is printed as given: 2 yields "Setor
 * 2".
 */
export const texts: Texts = {
  Rankings: { es: 'Clasificaciones', pt: 'Classificações' },
  'Participant excluded from rankings': {
    es: 'Participante fuera de las clasificaciones',
    pt: 'Participante fora das classificações',
  },
  'Participant not found in results': {
    es: 'El participante no está en los resultados',
    pt: 'O participante não está nos resultados',
  },
  'No rankings available': { es: 'No hay clasificaciones', pt: 'Não há classificações' },

  'No passings to show': { es: 'No hay pasadas', pt: 'Não há passagens' },
  'Initial reading missing': { es: 'Falta la lectura inicial', pt: 'Falta a leitura inicial' },
  'Initial reading missing help': {
    es: 'Ayuda sobre la lectura inicial que falta',
    pt: 'Ajuda sobre a leitura inicial que falta',
  },
  'Enable when the initial finish crossing was not recorded. The first recorded finish crossing counts as a complete lap. Saving reprocesses the existing readings; no initial reading is created.':
    {
      es: 'Actívalo cuando no se registró la primera pasada por meta. La primera pasada registrada cuenta entonces como vuelta completa. Al guardar se procesan de nuevo las lecturas; no se crea ninguna lectura inicial.',
      pt: 'Ative quando a primeira passagem pela chegada não foi registrada. A primeira passagem registrada conta então como volta completa. Ao salvar, as leituras são processadas de novo; nenhuma leitura inicial é criada.',
    },
  'Delete participant passing?': {
    es: '¿Eliminar las pasadas del participante?',
    pt: 'Excluir as passagens do participante?',
  },
  'You can exclude passings by changing their status. The delete operation cannot be undone. Are you sure you want to proceed?':
    {
      es: 'Puedes excluir pasadas cambiando su estado. No se puede deshacer la eliminación. ¿Quieres continuar?',
      pt: 'Você pode excluir passagens da contagem mudando a situação delas. A exclusão não pode ser desfeita. Quer continuar?',
    },
  'Passings deleted': { es: 'Pasadas eliminadas', pt: 'Passagens excluídas' },
  'Passing reprocess started': {
    es: 'Se están procesando de nuevo las pasadas',
    pt: 'As passagens estão sendo processadas de novo',
  },
  'Passings that were validated or invalidated by hand stay as they are. To process one of them again, select only that one.':
    {
      es: 'Las pasadas validadas o invalidadas a mano quedan como están. Para procesar de nuevo una de ellas, selecciona solo esa.',
      pt: 'As passagens validadas ou invalidadas à mão ficam como estão. Para processar de novo uma delas, selecione só essa.',
    },
  'Move readings to another checkpoint?': {
    es: '¿Mover lecturas a otro punto de control?',
    pt: 'Mover leituras para outro ponto de controle?',
  },
  'Readings from when the reader was at another checkpoint: {{count}}. Keep them there, unless the reader was set up for the wrong checkpoint.':
    {
      es: 'Lecturas cuyo lector servía entonces a otros puntos de control: {{count}}. Déjalas donde se leyeron, salvo que el lector estuviera mal configurado.',
      pt: 'Leituras cujo leitor atendia então a outros pontos de controle: {{count}}. Deixe-as onde foram lidas, a não ser que o leitor estivesse mal configurado.',
    },
  'Keep them': { es: 'Dejarlas', pt: 'Deixá-las' },
  'Move them': { es: 'Moverlas', pt: 'Movê-las' },
  'Passing status updated': {
    es: 'Estado de las pasadas actualizado',
    pt: 'Situação das passagens atualizada',
  },
  'contextMenu.deletePassing': { en: 'Delete passing', es: 'Eliminar pasada', pt: 'Excluir passagem' },
  'contextMenu.deletePassings': {
    en: 'Delete {{count}} passings',
    es: 'Eliminar {{count}} pasadas',
    pt: 'Excluir {{count}} passagens',
  },
  'contextMenu.reprocessPassing': {
    en: 'Reprocess passing',
    es: 'Procesar de nuevo la pasada',
    pt: 'Processar de novo a passagem',
  },
  'contextMenu.reprocessPassings': {
    en: 'Reprocess {{count}} passings',
    es: 'Procesar de nuevo {{count}} pasadas',
    pt: 'Processar de novo {{count}} passagens',
  },
  'contextMenu.setPassingStatusSingle': {
    en: 'Set passing as {{status}}',
    es: 'Marcar la pasada como {{status}}',
    pt: 'Marcar a passagem como {{status}}',
  },
  'contextMenu.setPassingsStatusBulk': {
    en: 'Set {{count}} passings as {{status}}',
    es: 'Marcar {{count}} pasadas como {{status}}',
    pt: 'Marcar {{count}} passagens como {{status}}',
  },
  'contextMenu.status.validatedByUser': {
    en: 'Validated by user',
    es: 'Validada a mano',
    pt: 'Validada à mão',
  },
  'contextMenu.status.invalidatedByUser': {
    en: 'Invalidated by user',
    es: 'Invalidada a mano',
    pt: 'Invalidada à mão',
  },

  Laps: { es: 'Vueltas', pt: 'Voltas' },
  'No laps to show': { es: 'No hay vueltas', pt: 'Não há voltas' },
  'Unable to load laps data': {
    es: 'No se han podido cargar las vueltas',
    pt: 'Não foi possível carregar as voltas',
  },
  'Initial section': { es: 'Tramo inicial', pt: 'Trecho inicial' },
  'Recorded without adding a lap': {
    es: 'Registrado sin sumar una vuelta',
    pt: 'Registrado sem somar uma volta',
  },
  'grid.participantLaps.lapTime': { en: 'Lap time', es: 'Tiempo de vuelta', pt: 'Tempo de volta' },
  'grid.participantLaps.accumulated': { en: 'Accumulated', es: 'Acumulado', pt: 'Acumulado' },
  'grid.participantLaps.interval': { en: 'Interval', es: 'Intervalo', pt: 'Intervalo' },
  'grid.participantLaps.rank': { en: 'Lap rank', es: 'Puesto en la vuelta', pt: 'Colocação na volta' },
  'grid.participantLaps.posChange': { en: 'Pos. Δ', es: 'Pos. Δ', pt: 'Pos. Δ' },
  'grid.participantLaps.pace': { en: 'Lap pace', es: 'Ritmo de vuelta', pt: 'Ritmo da volta' },
  Sectors: { es: 'Sectores', pt: 'Setores' },
  'Sector {{index}}': { es: 'Sector {{index}}', pt: 'Setor {{index}}' },

  'No segments to show': { es: 'No hay segmentos', pt: 'Não há segmentos' },
  'Unable to load segments data': {
    es: 'No se han podido cargar los segmentos',
    pt: 'Não foi possível carregar os segmentos',
  },
  Segment: { es: 'Segmento', pt: 'Segmento' },
  'Segment {{index}}': { es: 'Segmento {{index}}', pt: 'Segmento {{index}}' },
  'Segment Rank': { en: 'Segment rank', es: 'Puesto', pt: 'Colocação' },
  'End time': { es: 'Hora de llegada', pt: 'Hora de chegada' },
};
