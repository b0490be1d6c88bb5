/*
 * Provides the text for acting on participants: the context menu, the form that adds a passing by
 * hand and the dialog that swaps two participants. Menu entries use identifiers and bring their
 * own English; the form and dialog are mostly keyed by the English sentence. The swap texts follow
 * the dialog's course, from choosing a kind of swap and a target bib, through the before and after
 * preview with its compatibility and ranking notes, to the result or the reason it failed.
 * Together they tell the operator which data moves and which stays, so they depend on the swap's
 * actual behaviour.
 */
import type { Texts } from '../texts';

/**
 * Menu keys differ by what they can name: Single takes a label, Bulk a count, Generic neither. The
 * two swaps must not be blurred in translation. After a bib/chip swap of 12 and 34, later readings
 * are exchanged too, while planned starts, statuses and penalties stay with the names; a time swap
 * exchanges only readings that already exist, hence the advice to wait for both finishes, and
 * needs one shared race. 'The selected bib belongs to the current participant' exists with and
 * without a full stop, as two keys. Portuguese uses 'Número' for bib, so 'Número da volta' must
 * keep its qualifier.
 */
export const texts: Texts = {
  'contextMenu.participantActionsSingle': {
    en: 'Participant {{label}}',
    es: 'Participante {{label}}',
    pt: 'Participante {{label}}',
  },
  'contextMenu.participantActionsBulk': {
    en: 'Participants ({{count}})',
    es: 'Participantes ({{count}})',
    pt: 'Participantes ({{count}})',
  },
  'contextMenu.setParticipantWinnerSingle': {
    en: 'Set participant {{label}} as winner',
    es: 'Marcar al participante {{label}} como ganador',
    pt: 'Marcar o participante {{label}} como vencedor',
  },
  'contextMenu.addPassingSingle': {
    en: 'Add passing for {{label}}',
    es: 'Añadir pasada de {{label}}',
    pt: 'Adicionar passagem de {{label}}',
  },
  'contextMenu.addPassingGeneric': { en: 'Add passing', es: 'Añadir pasada', pt: 'Adicionar passagem' },
  'contextMenu.swapParticipantSingle': {
    en: 'Swap participant {{label}}',
    es: 'Intercambiar al participante {{label}}',
    pt: 'Trocar o participante {{label}}',
  },
  'contextMenu.swapParticipantGeneric': {
    en: 'Swap participant',
    es: 'Intercambiar participante',
    pt: 'Trocar participante',
  },
  'contextMenu.setParticipantSingle': {
    en: 'Set participant {{label}} as {{status}}',
    es: 'Marcar al participante {{label}} como {{status}}',
    pt: 'Marcar o participante {{label}} como {{status}}',
  },
  'contextMenu.setParticipantsBulk': {
    en: 'Set {{count}} participants as {{status}}',
    es: 'Marcar {{count}} participantes como {{status}}',
    pt: 'Marcar {{count}} participantes como {{status}}',
  },
  'contextMenu.restoreParticipantSingle': {
    en: 'Restore participant {{label}} status',
    es: 'Restaurar el estado del participante {{label}}',
    pt: 'Restaurar a situação do participante {{label}}',
  },
  'contextMenu.restoreParticipantsBulk': {
    en: 'Restore status for {{count}} participants',
    es: 'Restaurar el estado de {{count}} participantes',
    pt: 'Restaurar a situação de {{count}} participantes',
  },
  'Participant status restored': {
    es: 'Estado del participante restaurado',
    pt: 'Situação do participante restaurada',
  },
  'Failed to restore participant status': {
    es: 'No se ha podido restaurar el estado del participante',
    pt: 'Não foi possível restaurar a situação do participante',
  },
  'lapsRaceProgress.setWinnerError': {
    en: 'Unable to set winner. Please try again.',
    es: 'No se ha podido marcar al ganador. Inténtalo de nuevo.',
    pt: 'Não foi possível marcar o vencedor. Tente novamente.',
  },
  'lapsRaceProgress.setWinnerSuccess': {
    en: 'Winner set successfully.',
    es: 'Ganador marcado.',
    pt: 'Vencedor marcado.',
  },

  'Add new passing': { es: 'Añadir una pasada', pt: 'Adicionar uma passagem' },
  'Manually add a passing for the participant.': {
    es: 'Añade a mano una pasada del participante.',
    pt: 'Adicione à mão uma passagem do participante.',
  },
  Date: { es: 'Fecha', pt: 'Data' },
  Time: { es: 'Hora', pt: 'Hora' },
  NOW: { es: 'AHORA', pt: 'AGORA' },
  'Race time': { es: 'Tiempo de carrera', pt: 'Tempo de corrida' },
  'Lap number': { es: 'Número de vuelta', pt: 'Número da volta' },
  'Laps are numbered by their time.': {
    es: 'Las vueltas se numeran en el orden de sus tiempos.',
    pt: 'As voltas são numeradas pela ordem dos seus tempos.',
  },
  'Checkpoint & lap': { es: 'Punto de control y vuelta', pt: 'Ponto de controle e volta' },
  sector: { es: 'sector', pt: 'setor' },
  'Invalid date format. Use DD.MM.YYYY': {
    es: 'Formato de fecha no válido. Usa DD.MM.AAAA',
    pt: 'Formato de data inválido. Use DD.MM.AAAA',
  },
  'Invalid race time format. Use {{format}}': {
    es: 'Formato de tiempo no válido. Usa {{format}}',
    pt: 'Formato de tempo inválido. Use {{format}}',
  },
  'A checkpoint is required': {
    es: 'Elige un punto de control',
    pt: 'Escolha um ponto de controle',
  },
  'Lap must be a positive number': {
    es: 'La vuelta debe ser un número positivo',
    pt: 'A volta deve ser um número positivo',
  },
  'Passing created': { es: 'Pasada añadida', pt: 'Passagem adicionada' },

  Swap: { es: 'Intercambiar', pt: 'Trocar' },
  'Choose the participant to swap with the current participant.': {
    es: 'Elige con quién se intercambia el participante actual.',
    pt: 'Escolha com quem o participante atual será trocado.',
  },
  'Bib/chip swap': { es: 'Dorsal y chip', pt: 'Número e chip' },
  "For two participants who wear each other's bib and chip. Their next readings are exchanged too.": {
    es: 'Para dos participantes que llevan el dorsal y el chip del otro. También se intercambian sus próximas lecturas.',
    pt: 'Para dois participantes que usam o número e o chip um do outro. Suas próximas leituras também são trocadas.',
  },
  'Planned starts, statuses and penalties stay with the names: {{names}}': {
    es: 'Las salidas previstas, los estados y las penalizaciones no cambian con el dorsal, siguen siendo de: {{names}}',
    pt: 'As largadas previstas, as situações e as penalidades não mudam com o número, continuam sendo de: {{names}}',
  },
  "For two participants who wear only each other's chip. Only existing readings are exchanged, so wait until both have finished.":
    {
      es: 'Para dos participantes que solo llevan el chip del otro. Solo se intercambian las lecturas existentes: espera a que ambos hayan llegado.',
      pt: 'Para dois participantes que só usam o chip um do outro. Só as leituras existentes são trocadas: espere até que ambos tenham chegado.',
    },
  'Time swap': { es: 'Tiempos', pt: 'Tempos' },
  'Target bib': { es: 'Dorsal del otro participante', pt: 'Número do outro participante' },
  Preview: { es: 'Vista previa', pt: 'Pré-visualizar' },
  'Enter a bib number to preview.': {
    es: 'Escribe un dorsal para la vista previa.',
    pt: 'Digite um número para pré-visualizar.',
  },
  'You must enter a different bib number.': {
    es: 'Escribe un dorsal distinto.',
    pt: 'Digite um número diferente.',
  },
  'No participant was found with that bib number.': {
    es: 'Ningún participante tiene ese dorsal.',
    pt: 'Nenhum participante tem esse número.',
  },
  'The selected bib belongs to the current participant.': {
    es: 'El dorsal es del participante actual.',
    pt: 'O número é do participante atual.',
  },
  'Could not load participant preview.': {
    es: 'No se ha podido cargar el participante.',
    pt: 'Não foi possível carregar o participante.',
  },
  'Before swap': { es: 'Antes del cambio', pt: 'Antes da troca' },
  'After swap': { es: 'Después del cambio', pt: 'Depois da troca' },
  Bib: { es: 'Dorsal', pt: 'Número' },
  'No race': { es: 'Sin carrera', pt: 'Sem corrida' },
  'Loading passings compatibility preview...': {
    es: 'Comprobando las pasadas...',
    pt: 'Verificando as passagens...',
  },
  'Cross-race bib swap': {
    es: 'Cambio de dorsal entre carreras',
    pt: 'Troca de número entre corridas',
  },
  'Projected compatibility after swap can change passings rankability.': {
    es: 'Tras el cambio, algunas pasadas pueden dejar de contar o empezar a contar.',
    pt: 'Depois da troca, algumas passagens podem deixar de contar ou passar a contar.',
  },
  'Projected for current participant': {
    es: 'Pasadas del participante actual',
    pt: 'Passagens do participante atual',
  },
  'Projected for target participant': {
    es: 'Pasadas del otro participante',
    pt: 'Passagens do outro participante',
  },
  compatible: { es: 'compatible', pt: 'compatível' },
  compatible_plural: { es: 'compatibles', pt: 'compatíveis' },
  incompatible: { es: 'incompatible', pt: 'incompatível' },
  incompatible_plural: { es: 'incompatibles', pt: 'incompatíveis' },
  'Some projected passings are incompatible with race checkpoints after swap.': {
    es: 'Tras el cambio, algunas pasadas no encajan en los puntos de control de la carrera.',
    pt: 'Depois da troca, algumas passagens não cabem nos pontos de controle da corrida.',
  },
  'Loading ranking preview...': {
    es: 'Calculando las posiciones...',
    pt: 'Calculando as posições...',
  },
  'Ranking preview unavailable': {
    es: 'No hay vista previa de las posiciones',
    pt: 'Não há prévia das posições',
  },
  'Ranking preview': { es: 'Posiciones tras el cambio', pt: 'Posições depois da troca' },
  'Swap completed': { es: 'Intercambio hecho', pt: 'Troca feita' },
  'Bib swap requires both bib numbers': {
    es: 'Para el cambio hacen falta los dos dorsales',
    pt: 'A troca precisa dos dois números',
  },
  'Could not find the selected participant for swap': {
    es: 'No se ha encontrado al participante seleccionado',
    pt: 'O participante selecionado não foi encontrado',
  },
  'The selected bib belongs to the current participant': {
    es: 'El dorsal es del participante actual',
    pt: 'O número é do participante atual',
  },
  'Time swap is only available between participants in the same race.': {
    es: 'Los tiempos solo se intercambian entre participantes de la misma carrera.',
    pt: 'Os tempos só podem ser trocados entre participantes da mesma corrida.',
  },
  'Could not enqueue passings reprocess for swap. Try again.': {
    es: 'No se han podido procesar de nuevo las pasadas. Inténtalo otra vez.',
    pt: 'Não foi possível processar as passagens de novo. Tente outra vez.',
  },
};
