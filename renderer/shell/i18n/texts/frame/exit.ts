/*
 * Supplies the wording shown when a user closes the app, leaves an event, finishes live timing or
 * signs out, in English, Spanish and Portuguese. Keys are identifiers grouped by a shared prefix
 * for each situation, and the suffix tells the title, message, hint and button texts apart.
 * Because such a key is not readable text, every entry carries its own `en` beside `es` and `pt`.
 * None of the texts has a placeholder, so they can be shown as they stand.
 */
import type { Texts } from '../../texts';

/**
 * A new entry needs all three languages, since without `en` the only English left would be a key
 * like APP_CLOSE_CONFIRM_TITLE. Button labels name the outcome instead of yes or no: the closing
 * question pairs "Close app" with "Keep syncing", so title, message and buttons have to be
 * reworded as a set. Portuguese uses "Sair" both for leaving and for signing out, which is why the
 * sign-out title spells out "Sair da conta?". The messages also make promises, such as local race
 * data remaining on the device after sign-out, so they must change if that behaviour does. "LIVE"
 * stays untranslated in all languages because it names the badge.
 */
export const texts: Texts = {
  APP_CLOSE_CONFIRM_ACCEPT: { en: 'Close app', es: 'Cerrar la aplicación', pt: 'Fechar o aplicativo' },
  APP_CLOSE_CONFIRM_CANCEL: { en: 'Keep syncing', es: 'Seguir sincronizando', pt: 'Continuar sincronizando' },
  APP_CLOSE_CONFIRM_MESSAGE: {
    en: 'There are uploads or downloads still syncing. Closing now may leave local changes unsynced.',
    es: 'Todavía hay subidas o descargas en curso. Si cierras ahora, puede que queden cambios locales sin sincronizar.',
    pt: 'Ainda há envios ou downloads em andamento. Fechar agora pode deixar alterações locais sem sincronizar.',
  },
  APP_CLOSE_CONFIRM_TITLE: {
    en: 'Close app with sync still pending?',
    es: '¿Cerrar la aplicación con la sincronización pendiente?',
    pt: 'Fechar o aplicativo com a sincronização pendente?',
  },
  OPERATOR_EXIT_CONFIRM_LEAVE: { en: 'Leave anyway', es: 'Salir de todos modos', pt: 'Sair mesmo assim' },
  OPERATOR_EXIT_CONFIRM_MESSAGE: {
    en: 'This event has live operations active and sync is still pending. Leaving now may stop local race operations and leave changes unsynced.',
    es: 'Este evento tiene operaciones en vivo y la sincronización está pendiente. Salir ahora puede detener las operaciones locales de carrera y dejar cambios sin sincronizar.',
    pt: 'Este evento tem operações ao vivo e a sincronização está pendente. Sair agora pode interromper as operações locais de corrida e deixar alterações sem sincronizar.',
  },
  OPERATOR_EXIT_CONFIRM_SELECT_EVENT: {
    en: 'Select event',
    es: 'Cambiar de evento',
    pt: 'Selecionar evento',
  },
  OPERATOR_EXIT_CONFIRM_SIGN_OUT: { en: 'Sign out', es: 'Cerrar sesión', pt: 'Sair' },
  OPERATOR_EXIT_CONFIRM_STAY: { en: 'Stay in event', es: 'Seguir en el evento', pt: 'Permanecer no evento' },
  OPERATOR_EXIT_CONFIRM_TITLE: {
    en: 'Leave with live work still active?',
    es: '¿Salir con trabajo en vivo activo?',
    pt: 'Sair com trabalho ao vivo ativo?',
  },
  LIVE_EVENT_EXIT_AUTO_PUBLISH_ACTIVE: {
    en: 'Auto-publish is active for this published event.',
    es: 'La publicación automática está activa en este evento publicado.',
    pt: 'A publicação automática está ativa neste evento publicado.',
  },
  LIVE_EVENT_EXIT_CONFIRM_MESSAGE: {
    en: 'There are still active races or automatic updates running. Close all races and stop auto-publishing to mark the event as final in the Omnivo.',
    es: 'Todavía hay carreras activas o actualizaciones automáticas en marcha. Cierra todas las carreras y detén la publicación automática para marcar el evento como final en Omnivo.',
    pt: 'Ainda há corridas ativas ou atualizações automáticas em andamento. Feche todas as corridas e pare a publicação automática para marcar o evento como final no Omnivo.',
  },
  LIVE_EVENT_EXIT_CONFIRM_TITLE: {
    en: 'Ready to finish timing?',
    es: '¿Listo para terminar el cronometraje?',
    pt: 'Pronto para encerrar a cronometragem?',
  },
  LIVE_EVENT_EXIT_FINISH_RACES_HINT: {
    en: 'Finished timing? Close the races to publish Finished and remove the LIVE badge.',
    es: '¿Has terminado de cronometrar? Cierra las carreras para publicarlas como finalizadas y quitar la marca LIVE.',
    pt: 'Terminou a cronometragem? Feche as corridas para publicá-las como finalizadas e remover o selo LIVE.',
  },
  LIVE_EVENT_EXIT_RACE_PROCESSING_ACTIVE: {
    en: 'At least one race is currently processing passings.',
    es: 'Al menos una carrera está procesando pasadas.',
    pt: 'Pelo menos uma corrida está processando passagens.',
  },
  SIGN_OUT_CONFIRM_TITLE: { en: 'Sign out?', es: '¿Cerrar sesión?', pt: 'Sair da conta?' },
  SIGN_OUT_CONFIRM_MESSAGE: {
    en: 'Your local race data will remain on this device. Sign in again with the same account to continue.',
    es: 'Los datos locales de tus carreras seguirán en este ordenador. Vuelve a iniciar sesión con la misma cuenta para continuar.',
    pt: 'Os dados locais das suas corridas permanecem neste computador. Entre novamente com a mesma conta para continuar.',
  },
};
