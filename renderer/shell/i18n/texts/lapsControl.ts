/*
 * Supplies the wording for running a laps or time-trial race: what the first reading means, leader
 * progress, setting or clearing the winner, finishing the race and handling pauses. Two kinds of
 * key sit in one flat table. Plain English phrases serve as their own English text and carry only
 * Spanish and Portuguese, while dotted identifiers also carry an English string, since the key is
 * not fit to be shown. Actions such as clearing the winner or starting, ending and deleting a
 * pause have a success and an error message, so a change in terms has to reach both outcomes.
 */
import type { Texts } from '../texts';

/**
 * A dotted key is one property name, not a path: 'racePauseWidget.noPauses' must stay a single
 * string, because nesting it under racePauseWidget would change the shape of the table. The prefix
 * does not tell where a key lives either; the messages for clearing a winner are here, while those
 * for setting one are in participantActions.ts under the same lapsRaceProgress prefix.
 * Placeholders in double braces keep the same name in each language: with count 3, morePauses
 * reads '+3 more pauses', '+3 pausas más' or '+3 pausas'. The three startDisabled texts name
 * different obstacles, so they cannot stand in for one another.
 */
export const texts: Texts = {
  'First reading is a full lap': {
    es: 'La primera lectura es una vuelta',
    pt: 'A primeira leitura é uma volta',
  },
  'First reading is the initial section (no lap)': {
    es: 'La primera lectura es el tramo inicial (sin vuelta)',
    pt: 'A primeira leitura é o trecho inicial (sem volta)',
  },
  'First reading is a full lap (initial reading missing)': {
    es: 'La primera lectura es una vuelta completa (falta la lectura inicial)',
    pt: 'A primeira leitura é uma volta completa (falta a leitura inicial)',
  },
  'Failed to update participant information': {
    es: 'No se pudieron actualizar los datos del participante',
    pt: 'Não foi possível atualizar os dados do participante',
  },
  'contextMenu.setParticipantWinnerGeneric': {
    en: 'Set participant as winner',
    es: 'Marcar al participante como ganador',
    pt: 'Marcar o participante como vencedor',
  },
  'Leader laps vs target': {
    es: 'Vueltas del líder frente al objetivo',
    pt: 'Voltas do líder em relação ao objetivo',
  },
  'Laps completed by race leader': {
    es: 'Vueltas completadas por el líder',
    pt: 'Voltas completadas pelo líder',
  },
  'No laps recorded': { es: 'Sin vueltas registradas', pt: 'Nenhuma volta registrada' },
  'Winner: {{label}}': { es: 'Ganador: {{label}}', pt: 'Vencedor: {{label}}' },
  'Checkered on lap {{lap}}': {
    es: 'Bandera en la vuelta {{lap}}',
    pt: 'Bandeirada na volta {{lap}}',
  },
  'Clear winner': { es: 'Quitar ganador', pt: 'Remover vencedor' },
  'Remove winner': { es: 'Quitar ganador', pt: 'Remover vencedor' },
  'lapsRaceProgress.clearWinnerConfirmation': {
    en: 'This action will remove the checkered state from the race. Do you want to continue?',
    es: 'Esta acción quitará la bandera a cuadros de la carrera. ¿Quieres continuar?',
    pt: 'Esta ação removerá a bandeira quadriculada da corrida. Deseja continuar?',
  },
  'lapsRaceProgress.clearWinnerSuccess': {
    en: 'Winner cleared successfully.',
    es: 'Ganador quitado.',
    pt: 'Vencedor removido.',
  },
  'lapsRaceProgress.clearWinnerError': {
    en: 'Unable to clear winner. Please try again.',
    es: 'No se pudo quitar el ganador. Inténtalo de nuevo.',
    pt: 'Não foi possível remover o vencedor. Tente novamente.',
  },
  'lapsRaceProgress.finishButtonLabel': {
    en: 'Finish TT Race',
    es: 'Finalizar contrarreloj',
    pt: 'Finalizar contrarrelógio',
  },
  'lapsRaceProgress.finishButtonLoading': { en: 'Finishing...', es: 'Finalizando...', pt: 'Finalizando...' },
  'lapsRaceProgress.finishRaceSuccess': {
    en: 'Time trial race finished successfully.',
    es: 'Contrarreloj finalizada.',
    pt: 'Contrarrelógio finalizado.',
  },
  'lapsRaceProgress.finishRaceError': {
    en: 'Unable to finish time trial race. Please try again.',
    es: 'No se pudo finalizar la contrarreloj. Inténtalo de nuevo.',
    pt: 'Não foi possível finalizar o contrarrelógio. Tente novamente.',
  },
  Pauses: { es: 'Pausas', pt: 'Pausas' },
  'racePauseWidget.startPauseButton': { en: 'Start pause', es: 'Iniciar pausa', pt: 'Iniciar pausa' },
  'racePauseWidget.stopPauseButton': { en: 'End pause', es: 'Terminar pausa', pt: 'Encerrar pausa' },
  'racePauseWidget.deletePause': { en: 'Delete pause', es: 'Eliminar pausa', pt: 'Excluir pausa' },
  'racePauseWidget.activePause': { en: 'Active pause', es: 'Pausa activa', pt: 'Pausa ativa' },
  'racePauseWidget.noPauses': {
    en: 'No pauses recorded',
    es: 'Sin pausas registradas',
    pt: 'Nenhuma pausa registrada',
  },
  'racePauseWidget.morePauses': {
    en: '+{{count}} more pauses',
    es: '+{{count}} pausas más',
    pt: '+{{count}} pausas',
  },
  'racePauseWidget.startDisabledNotStarted': {
    en: 'Set the race start time before starting a pause.',
    es: 'Fija la hora de salida antes de iniciar una pausa.',
    pt: 'Defina a hora de largada antes de iniciar uma pausa.',
  },
  'racePauseWidget.startDisabledNotProcessing': {
    en: 'Enable passings processing to manage race pauses.',
    es: 'Activa el procesamiento de pasadas para gestionar las pausas.',
    pt: 'Ative o processamento de passagens para gerenciar as pausas.',
  },
  'racePauseWidget.startDisabledFinished': {
    en: 'Race duration limit reached. Pauses can no longer be started.',
    es: 'Se cumplió el tiempo de la carrera. Ya no se pueden iniciar pausas.',
    pt: 'O tempo da corrida terminou. Não é mais possível iniciar pausas.',
  },
  'racePauseWidget.pauseStartSuccess': { en: 'Pause started.', es: 'Pausa iniciada.', pt: 'Pausa iniciada.' },
  'racePauseWidget.pauseStartError': {
    en: 'Unable to start pause. Please try again.',
    es: 'No se pudo iniciar la pausa. Inténtalo de nuevo.',
    pt: 'Não foi possível iniciar a pausa. Tente novamente.',
  },
  'racePauseWidget.pauseStopSuccess': { en: 'Pause ended.', es: 'Pausa terminada.', pt: 'Pausa encerrada.' },
  'racePauseWidget.pauseStopError': {
    en: 'Unable to end pause. Please try again.',
    es: 'No se pudo terminar la pausa. Inténtalo de nuevo.',
    pt: 'Não foi possível encerrar a pausa. Tente novamente.',
  },
  'racePauseWidget.pauseDeleteSuccess': {
    en: 'Pause removed.',
    es: 'Pausa eliminada.',
    pt: 'Pausa excluída.',
  },
  'racePauseWidget.pauseDeleteError': {
    en: 'Unable to delete pause. Please try again.',
    es: 'No se pudo eliminar la pausa. Inténtalo de nuevo.',
    pt: 'Não foi possível excluir a pausa. Tente novamente.',
  },
};
