/*
 * Holds the wording for the event list: the race-day and race-week greetings, search and empty
 * states, import results, the resync dialog and the desktop download links. It is a plain constant
 * with no logic, and its type-only import is erased on compilation, so loading it runs nothing
 * else. Two kinds of key sit side by side. Ordinary labels use their English sentence as the key,
 * while the resync dialog uses symbolic names and therefore spells out its English under `en`. The
 * resync texts form one sequence: a title, a confirmation message, a general failure line and then
 * the reasons that can accompany a refusal.
 */
import type { Texts } from '../../texts';

/**
 * Symbolic keys need `en`, because a name such as RESYNC_FAILED is not readable text; RESYNC
 * itself is a readable label and has none. Reason keys are RESYNC_REASON_ followed by a code:
 * PENDING_TOKEN gives RESYNC_REASON_PENDING_TOKEN, and RESYNC_BUSY gives
 * RESYNC_REASON_RESYNC_BUSY, so the doubled word belongs to the key. Object keys match character
 * by character: 'It’s race day!' has a curly apostrophe, and a lookup with a straight one finds
 * nothing. The confirmation message promises that sign-in, preferences and a recovery copy
 * survive, so all three languages must change together if that behaviour changes.
 */
export const texts: Texts = {
  'It’s race day!': { es: '¡Hoy hay carrera!', pt: 'É dia de corrida!' },
  'Open your event to manage live timing, results, and race-day operations.': {
    es: 'Abre tu evento para gestionar el cronometraje en vivo, los resultados y la operación del día.',
    pt: 'Abra seu evento para gerenciar a cronometragem ao vivo, os resultados e a operação do dia.',
  },
  'Race week is here!': { es: '¡Ha llegado la semana de la carrera!', pt: 'Chegou a semana da corrida!' },
  'Review your race setup, sync your data, and prepare your timing workflow.': {
    es: 'Revisa la configuración de la carrera, sincroniza tus datos y prepara el cronometraje.',
    pt: 'Revise a configuração da corrida, sincronize seus dados e prepare a cronometragem.',
  },
  'Your events': { es: 'Tus eventos', pt: 'Seus eventos' },
  'Pick up where you left off, or create a new event.': {
    es: 'Sigue donde lo dejaste o crea un evento nuevo.',
    pt: 'Continue de onde parou ou crie um novo evento.',
  },
  ALL: { es: 'TODOS', pt: 'TODOS' },
  'Search events': { es: 'Buscar eventos', pt: 'Buscar eventos' },
  'The web app shows only the account that is open in TVK on this computer. Sign in there with this account.':
    {
      es: 'La aplicación web solo muestra la cuenta que está abierta en TVK en este ordenador. Inicia sesión allí con esta cuenta.',
      pt: 'O aplicativo web mostra apenas a conta que está aberta no TVK neste computador. Entre lá com esta conta.',
    },
  'Loading events': { es: 'Cargando eventos', pt: 'Carregando eventos' },
  'No events found': { es: 'No se han encontrado eventos', pt: 'Nenhum evento encontrado' },
  'No date': { es: 'Sin fecha', pt: 'Sem data' },
  Today: { es: 'Hoy', pt: 'Hoje' },
  'This week': { es: 'Esta semana', pt: 'Esta semana' },
  'Create your first event': { es: 'Crea tu primer evento', pt: 'Crie seu primeiro evento' },
  'NEW EVENT': { es: 'NUEVO EVENTO', pt: 'NOVO EVENTO' },
  RESYNC: { es: 'RESINCRONIZAR', pt: 'RESSINCRONIZAR' },
  RESYNC_CONFIRM_TITLE: {
    en: 'Reset local cache and resync?',
    es: '¿Reiniciar los datos locales y volver a sincronizar?',
    pt: 'Redefinir os dados locais e sincronizar novamente?',
  },
  RESYNC_CONFIRM_MESSAGE: {
    en: 'Replace the local replica with a fresh download from the cloud? Disconnect readers and finish all pending work first. Your sign-in and preferences are kept. A local recovery copy is retained.',
    es: '¿Reemplazar la réplica local por una descarga nueva de la nube? Antes, desconecta los lectores y termina todo el trabajo pendiente. Tu sesión y tus preferencias se conservan, y queda una copia local de recuperación.',
    pt: 'Substituir a réplica local por um novo download da nuvem? Antes, desconecte os leitores e termine todo o trabalho pendente. Sua sessão e suas preferências são mantidas, e uma cópia local de recuperação é guardada.',
  },
  RESYNC_FAILED: {
    en: 'Unable to start resync',
    es: 'No se ha podido iniciar la resincronización',
    pt: 'Não foi possível iniciar a ressincronização',
  },
  RESYNC_REASON_PENDING_TOKEN: {
    en: 'Sign in before starting a fresh synchronization.',
    es: 'Inicia sesión antes de iniciar una sincronización nueva.',
    pt: 'Entre antes de iniciar uma nova sincronização.',
  },
  RESYNC_REASON_RESYNC_NOT_READY: {
    en: 'Wait for the cloud connection and startup checks to be ready.',
    es: 'Espera a que la conexión con la nube y las comprobaciones iniciales estén listas.',
    pt: 'Aguarde a conexão com a nuvem e as verificações iniciais ficarem prontas.',
  },
  RESYNC_REASON_RESYNC_REQUIRES_LIVE: {
    en: 'Resume LIVE synchronization before starting a fresh download.',
    es: 'Reanuda la sincronización en vivo antes de iniciar una descarga nueva.',
    pt: 'Retome a sincronização ao vivo antes de iniciar um novo download.',
  },
  RESYNC_REASON_RESYNC_BUSY: {
    en: 'Disconnect readers and stop simulations or other local work before resyncing.',
    es: 'Desconecta los lectores y detén las simulaciones u otros trabajos locales antes de resincronizar.',
    pt: 'Desconecte os leitores e pare simulações ou outros trabalhos locais antes de ressincronizar.',
  },
  RESYNC_REASON_RESYNC_PENDING_DATA: {
    en: 'Upload or recover pending local work before replacing the replica.',
    es: 'Sube o recupera el trabajo local pendiente antes de reemplazar la réplica.',
    pt: 'Envie ou recupere o trabalho local pendente antes de substituir a réplica.',
  },
  RESYNC_REASON_RESYNC_RECOVERY_REQUIRED: {
    en: 'The replica was preserved for recovery. Restart TVK normally before continuing.',
    es: 'La réplica se ha conservado para recuperarla. Reinicia TVK normalmente antes de continuar.',
    pt: 'A réplica foi preservada para recuperação. Reinicie o TVK normalmente antes de continuar.',
  },
  'IMPORT FROM FILE': { es: 'IMPORTAR', pt: 'IMPORTAR' },
  'Importing...': { es: 'Importando...', pt: 'Importando...' },
  'Import completed': { es: 'Importación completada', pt: 'Importação concluída' },
  'Import failed': { es: 'La importación ha fallado', pt: 'A importação falhou' },
  Passings: { es: 'Pasadas', pt: 'Passagens' },
  Warnings: { es: 'Avisos', pt: 'Avisos' },
  'SIGN OUT': { es: 'CERRAR SESIÓN', pt: 'SAIR' },

  'Prefer the desktop app for offline race timing?': {
    es: '¿Prefieres la aplicación de escritorio para cronometrar sin internet?',
    pt: 'Prefere o aplicativo de desktop para cronometrar sem internet?',
  },
  'Download for Mac Apple silicon': {
    es: 'Descargar para Mac con Apple silicon',
    pt: 'Baixar para Mac com Apple silicon',
  },
  'Download for Mac Intel': { es: 'Descargar para Mac con Intel', pt: 'Baixar para Mac com Intel' },
  'Download for Windows': { es: 'Descargar para Windows', pt: 'Baixar para Windows' },
  'Other downloads': { es: 'Otras descargas', pt: 'Outros downloads' },
};
