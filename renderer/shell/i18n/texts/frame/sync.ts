/*
 * Covers the wording for cloud synchronization and for timing devices. The first part labels the
 * status display: connection state, upload and download progress, queue size and the switch
 * between live and paused. The next part turns sync failures into a sentence that says what the
 * user can do or that a retry will follow. The last part reports on readers, with short state
 * names, message templates and notices about readings that are being fetched or may be missing.
 * Templates and state names work together, since a device message has a slot for a status as well
 * as for the device name.
 */
import type { Texts } from '../../texts';

/**
 * Case and punctuation separate entries: 'Connected' and CONNECTED are two keys, and
 * 'Connecting...' ends in three full stops while 'Uploading changes…' ends in a single ellipsis
 * character. Translations may move a placeholder but must keep its name: received 40 and total 120
 * give '40 de 120 cambios recibidos'. If `device_status` is filled with the Spanish text of
 * READING and `name` with 'A', the result is 'Dispositivo A | Nuevo estado: Leyendo'. The two
 * notices on returning readers differ in meaning: one says readings since `time` are being
 * fetched, the other that those between `time` and `until` may be missing.
 */
export const texts: Texts = {
  'Cloud sync status': { es: 'Estado de la sincronización', pt: 'Situação da sincronização' },
  'Last completed sync': { es: 'Última sincronización completa:', pt: 'Última sincronização completa:' },
  'Upload progress': { es: 'Progreso de subida', pt: 'Progresso do envio' },
  'Download progress': { es: 'Progreso de descarga', pt: 'Progresso do download' },
  Upload: { es: 'Subida', pt: 'Envio' },
  Download: { es: 'Descarga', pt: 'Download' },
  Never: { es: 'Nunca', pt: 'Nunca' },
  Paused: { es: 'En pausa', pt: 'Em pausa' },
  Queue: { es: 'Cola', pt: 'Fila' },
  Unknown: { es: 'Desconocido', pt: 'Desconhecido' },
  'Local only': { es: 'Solo local', pt: 'Somente local' },
  'Events stay on this computer.': {
    es: 'Los eventos se quedan en este ordenador.',
    pt: 'Os eventos ficam neste computador.',
  },
  Connected: { es: 'Conectado', pt: 'Conectado' },
  'Connecting...': { es: 'Conectando...', pt: 'Conectando...' },
  Disconnected: { es: 'Desconectado', pt: 'Desconectado' },
  'Needs attention': { es: 'Requiere atención', pt: 'Requer atenção' },
  Retrying: { es: 'Reintentando', pt: 'Tentando novamente' },
  'Waiting for connection': { es: 'Esperando conexión', pt: 'Aguardando conexão' },
  'Up to date': { es: 'Al día', pt: 'Em dia' },
  'Not syncing': { es: 'Sin sincronizar', pt: 'Sem sincronizar' },
  'Uploading changes…': { es: 'Subiendo cambios…', pt: 'Enviando alterações…' },
  'Cloud confirmation pending': {
    es: 'Confirmación de la nube pendiente',
    pt: 'Confirmação da nuvem pendente',
  },
  'Preparing downloaded data…': {
    es: 'Preparando los datos descargados…',
    pt: 'Preparando os dados baixados…',
  },
  'Queue size unavailable': { es: 'Tamaño de la cola no disponible', pt: 'Tamanho da fila indisponível' },
  '{{count}} changes pending': { es: '{{count}} cambios pendientes', pt: '{{count}} alterações pendentes' },
  '{{received}} of {{total}} changes received': {
    es: '{{received}} de {{total}} cambios recibidos',
    pt: '{{received}} de {{total}} alterações recebidas',
  },
  'Latest cloud changes received on this computer.': {
    es: 'Este ordenador tiene los últimos cambios de la nube.',
    pt: 'Este computador tem as últimas alterações da nuvem.',
  },
  'Cloud changes are received on this computer.': {
    es: 'Los cambios de la nube se reciben en este ordenador.',
    pt: 'As alterações da nuvem são recebidas neste computador.',
  },
  'Upload support code': { es: 'Código de soporte de la subida', pt: 'Código de suporte do envio' },
  'Sync mode': { es: 'Modo de sincronización', pt: 'Modo de sincronização' },
  'Uploads and downloads are paused': {
    es: 'Las subidas y descargas están en pausa',
    pt: 'Os envios e downloads estão em pausa',
  },
  'Uploads and downloads stay live': {
    es: 'Las subidas y descargas siguen activas',
    pt: 'Os envios e downloads seguem ativos',
  },
  Live: { es: 'En vivo', pt: 'Ao vivo' },
  Pause: { es: 'Pausar', pt: 'Pausar' },

  'Local storage needs attention. Keep TVK open and check available disk space and access.': {
    es: 'El almacenamiento local requiere atención. Mantén TVK abierto y revisa el espacio en disco y los permisos.',
    pt: 'O armazenamento local requer atenção. Mantenha o TVK aberto e verifique o espaço em disco e as permissões.',
  },
  'Cannot reach the sync server. Check your internet connection.': {
    es: 'No se puede llegar al servidor de sincronización. Revisa la conexión a internet.',
    pt: 'Não foi possível acessar o servidor de sincronização. Verifique a conexão com a internet.',
  },
  'Sync server refused the connection. Please try again.': {
    es: 'El servidor de sincronización ha rechazado la conexión. Inténtalo de nuevo.',
    pt: 'O servidor de sincronização recusou a conexão. Tente novamente.',
  },
  'Sync timed out. We will keep trying.': {
    es: 'La sincronización ha tardado demasiado. Seguiremos intentándolo.',
    pt: 'A sincronização demorou demais. Continuaremos tentando.',
  },
  'Authentication failed. Please sign in again.': {
    es: 'Ha fallado la autenticación. Vuelve a iniciar sesión.',
    pt: 'Falha na autenticação. Entre novamente.',
  },
  'Cloud rejected the synchronization request. Check the diagnostic report.': {
    es: 'La nube ha rechazado la solicitud de sincronización. Revisa el informe de diagnóstico.',
    pt: 'A nuvem rejeitou a solicitação de sincronização. Verifique o relatório de diagnóstico.',
  },
  'Connection dropped. Reconnecting...': {
    es: 'Se ha perdido la conexión. Reconectando...',
    pt: 'A conexão caiu. Reconectando...',
  },
  'Cloud upload is retrying an already-synced change.': {
    es: 'La subida está reintentando un cambio ya sincronizado.',
    pt: 'O envio está repetindo uma alteração já sincronizada.',
  },
  'Upload failed. We will retry automatically.': {
    es: 'Ha fallado la subida. Se reintentará automáticamente.',
    pt: 'Falha no envio. Tentaremos novamente de forma automática.',
  },
  'Download interrupted. We will retry automatically.': {
    es: 'Descarga interrumpida. Se reintentará automáticamente.',
    pt: 'Download interrompido. Tentaremos novamente de forma automática.',
  },
  'Sync error. We will keep trying.': {
    es: 'Error de sincronización. Seguiremos intentándolo.',
    pt: 'Erro de sincronização. Continuaremos tentando.',
  },
  'Preparing LOCAL session…': { es: 'Preparando la sesión LOCAL…', pt: 'Preparando a sessão LOCAL…' },
  DEVICE_STATUS_CHANGED: {
    en: 'Device {{name}} | Status changed to {{device_status}}',
    es: 'Dispositivo {{name}} | Nuevo estado: {{device_status}}',
    pt: 'Dispositivo {{name}} | Nova situação: {{device_status}}',
  },
  CONNECTING: { es: 'Conectando', pt: 'Conectando' },
  CONNECTED: { es: 'Conectado', pt: 'Conectado' },
  READING: { es: 'Leyendo', pt: 'Lendo' },
  STAND_BY: { es: 'En espera', pt: 'Em espera' },
  LISTENING: { es: 'Escuchando', pt: 'Escutando' },
  DISCONNECTED: { es: 'Desconectado', pt: 'Desconectado' },
  READER_ERROR: { es: 'Error del lector', pt: 'Erro do leitor' },
  DEVICE_ERROR: {
    en: 'Device {{name}} | {{error}}',
    es: 'Dispositivo {{name}} | {{error}}',
    pt: 'Dispositivo {{name}} | {{error}}',
  },
  '{{name}} is back. Its readings since {{time}} are being fetched.': {
    es: '{{name}} ha vuelto. Se está recuperando lo que leyó desde las {{time}}.',
    pt: '{{name}} voltou. O que ele leu desde as {{time}} está sendo buscado.',
  },
  '{{name}} is reading again. Participants who passed it from {{time}} to {{until}} may be missing.': {
    es: '{{name}} vuelve a leer. Puede que falte quien pasó por él desde las {{time}} hasta las {{until}}.',
    pt: '{{name}} voltou a ler. Quem passou por ele das {{time}} às {{until}} pode estar faltando.',
  },
  'Cannot sync clocks because NTP sync is active': {
    es: 'No se pueden sincronizar los relojes porque la sincronización NTP está activa',
    pt: 'Não é possível sincronizar os relógios porque a sincronização NTP está ativa',
  },
};
