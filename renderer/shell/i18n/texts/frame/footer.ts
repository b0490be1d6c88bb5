/*
 * Translates short status texts about connectivity, the timing backend, cloud synchronization and
 * the publishing of results into Spanish and Portuguese. Every key is the English text itself and
 * no entry has an `en`, so changing the English means changing the key here and wherever it is
 * looked up. Many texts are templates whose `{{...}}` parts are filled with live values such as
 * counts, times, durations and labels. The longer sentences explain a state to the user, while the
 * short labels name it or give a figure.
 */
import type { Texts } from '../../texts';

/**
 * Placeholders are matched by name, not position, so a translation may move them: the Portuguese
 * for 'updated {{collection}}: {{list}} ({{source}})' starts with the collection. Surrounding
 * signs belong to the text: a `progress` of 40 gives "Descargando... 40%", so the value must not
 * bring its own percent sign, and 'Published #{{count}}' with 3 becomes "Publicado: 3". Keys mix
 * three dots ('Downloading...') with the single character … ('Loading events…'), and a lookup must
 * use the same one. "Última" and "Próxima" are feminine, agreeing with an implied publication, so
 * check the gender before reusing 'Last' or 'Next' for something else.
 */
export const texts: Texts = {
  'If it does not come back, restart TVK.': {
    es: 'Si no vuelve, reinicia TVK.',
    pt: 'Se não voltar, reinicie o TVK.',
  },
  'We are online!': { es: '¡Ya hay conexión!', pt: 'Estamos conectados!' },
  'Offline since {{since}}': { es: 'Sin conexión desde {{since}}', pt: 'Sem conexão desde {{since}}' },
  'Websocket connected': { es: 'Websocket conectado', pt: 'Websocket conectado' },
  'Websocket disconnected {{error}}': {
    es: 'Websocket desconectado {{error}}',
    pt: 'Websocket desconectado {{error}}',
  },
  'Local network without internet': { es: 'Red local sin internet', pt: 'Rede local sem internet' },
  'Timing backend is not responding': {
    es: 'El servicio de cronometraje no responde',
    pt: 'O serviço de cronometragem não responde',
  },
  'The timing backend is not responding. What you see may be out of date, and nothing can be saved.': {
    es: 'El servicio de cronometraje no responde. Lo que ves puede ser antiguo y no se puede guardar nada.',
    pt: 'O serviço de cronometragem não responde. O que você vê pode ser antigo e nada pode ser salvo.',
  },
  'Chip-Bib reference table loaded ({{count}} row(s))': {
    es: 'Tabla de referencia chip-dorsal cargada ({{count}} fila(s))',
    pt: 'Tabela de referência chip-número carregada ({{count}} linha(s))',
  },
  'added a new record to {{collection}} ({{source}})': {
    es: 'se ha añadido un registro a {{collection}} ({{source}})',
    pt: 'um registro foi adicionado a {{collection}} ({{source}})',
  },
  'removed a record from {{collection}} ({{source}})': {
    es: 'se ha quitado un registro de {{collection}} ({{source}})',
    pt: 'um registro foi removido de {{collection}} ({{source}})',
  },
  'updated {{collection}}: {{list}} ({{source}})': {
    es: 'se ha actualizado {{collection}}: {{list}} ({{source}})',
    pt: '{{collection}} foi atualizado: {{list}} ({{source}})',
  },

  'Sign in to synchronize': { es: 'Inicia sesión para sincronizar', pt: 'Entre para sincronizar' },
  'Unable to load events': {
    es: 'No se han podido cargar los eventos',
    pt: 'Não foi possível carregar os eventos',
  },
  'Retry from the event list.': {
    es: 'Reinténtalo desde la lista de eventos.',
    pt: 'Tente novamente na lista de eventos.',
  },
  'Cloud sync needs attention': {
    es: 'La sincronización requiere atención',
    pt: 'A sincronização requer atenção',
  },
  Offline: { es: 'Sin conexión', pt: 'Sem conexão' },
  'Offline · saved locally': { es: 'Sin conexión · guardado en local', pt: 'Sem conexão · salvo localmente' },
  'Readings are saved on this computer. Cloud confirmation will continue when connected.': {
    es: 'Las lecturas están guardadas en este ordenador. La confirmación de la nube seguirá cuando haya conexión.',
    pt: 'As leituras estão salvas neste computador. A confirmação da nuvem continuará quando houver conexão.',
  },
  'Cloud changes will synchronize when a connection is available.': {
    es: 'Los cambios de la nube se sincronizarán cuando haya conexión.',
    pt: 'As alterações da nuvem serão sincronizadas quando houver conexão.',
  },
  'Cloud sync paused': { es: 'Sincronización en pausa', pt: 'Sincronização em pausa' },
  'Local timing continues. Uploads and downloads are paused.': {
    es: 'El cronometraje local continúa. Las subidas y descargas están en pausa.',
    pt: 'A cronometragem local continua. Os envios e downloads estão em pausa.',
  },
  'Retrying cloud synchronization': {
    es: 'Reintentando la sincronización',
    pt: 'Tentando sincronizar novamente',
  },
  'Checking connection…': { es: 'Comprobando la conexión…', pt: 'Verificando a conexão…' },
  'Downloading...': { es: 'Descargando...', pt: 'Baixando...' },
  'Downloading... {{progress}}%': { es: 'Descargando... {{progress}}%', pt: 'Baixando... {{progress}}%' },
  'Loading events…': { es: 'Cargando eventos…', pt: 'Carregando eventos…' },
  'Starting a fresh synchronization…': {
    es: 'Iniciando una sincronización nueva…',
    pt: 'Iniciando uma nova sincronização…',
  },
  'Publication validation pending': {
    es: 'Validación de la publicación pendiente',
    pt: 'Validação da publicação pendente',
  },
  'Connecting to cloud…': { es: 'Conectando con la nube…', pt: 'Conectando à nuvem…' },
  'No changes pending.': { es: 'No hay cambios pendientes.', pt: 'Não há alterações pendentes.' },
  'All local changes are confirmed in the cloud.': {
    es: 'La nube ha confirmado todos los cambios locales.',
    pt: 'Todas as alterações locais estão confirmadas na nuvem.',
  },
  'Local changes are waiting for cloud confirmation.': {
    es: 'Los cambios locales esperan la confirmación de la nube.',
    pt: 'As alterações locais aguardam a confirmação da nuvem.',
  },
  'View synchronization details': {
    es: 'Ver detalles',
    pt: 'Ver detalhes da sincronização',
  },
  'Synchronization in progress': { es: 'Sincronización en curso', pt: 'Sincronização em andamento' },

  Progress: { es: 'Progreso', pt: 'Progresso' },
  Error: { es: 'Error', pt: 'Erro' },
  Off: { es: 'Desactivado', pt: 'Desativado' },
  Ready: { es: 'Listo', pt: 'Pronto' },
  Dirty: { es: 'Con cambios', pt: 'Com alterações' },
  Published: { es: 'Publicado', pt: 'Publicado' },
  Publishing: { es: 'Publicando', pt: 'Publicando' },
  soon: { es: 'pronto', pt: 'em breve' },
  'N/A': { es: 'N/D', pt: 'N/D' },
  'Auto publish error': { es: 'Error de publicación automática', pt: 'Erro de publicação automática' },
  'Auto publishing {{label}}': {
    es: 'Publicando {{label}} automáticamente',
    pt: 'Publicando {{label}} automaticamente',
  },
  'Publishing {{label}}': { es: 'Publicando {{label}}', pt: 'Publicando {{label}}' },
  'Auto publish {{time}}': { es: 'Publicación automática: {{time}}', pt: 'Publicação automática: {{time}}' },
  'Auto published #{{count}}': {
    es: 'Publicado automáticamente: {{count}}',
    pt: 'Publicado automaticamente: {{count}}',
  },
  'Published #{{count}}': { es: 'Publicado: {{count}}', pt: 'Publicado: {{count}}' },
  'Auto publish #{{count}}': {
    es: 'Publicación automática: {{count}}',
    pt: 'Publicação automática: {{count}}',
  },
  'Auto publish off': { es: 'Publicación automática desactivada', pt: 'Publicação automática desativada' },
  'Auto #{{count}}': { es: 'Automática: {{count}}', pt: 'Automática: {{count}}' },
  'Manual #{{count}}': { es: 'Manual: {{count}}', pt: 'Manual: {{count}}' },
  'Auto off': { es: 'Automática desactivada', pt: 'Automática desativada' },
  'In flight': { es: 'En curso', pt: 'Em andamento' },
  'Guard active': { es: 'Protección activa', pt: 'Proteção ativa' },
  'Queued {{duration}}': { es: 'En cola: {{duration}}', pt: 'Na fila: {{duration}}' },
  '{{count}} affected': { es: '{{count}} afectados', pt: '{{count}} afetados' },
  'Waiting for quiet window': { es: 'Esperando un momento de calma', pt: 'Aguardando um momento de calma' },
  'Updated {{time}}': { es: 'Actualizado: {{time}}', pt: 'Atualizado: {{time}}' },
  'Waiting for local status': { es: 'Esperando el estado local', pt: 'Aguardando a situação local' },
  Next: { es: 'Siguiente', pt: 'Próxima' },
  Last: { es: 'Última', pt: 'Última' },
  Count: { es: 'Total', pt: 'Total' },
  '{{autoCount}} auto / {{manualCount}} manual': {
    es: '{{autoCount}} autom. / {{manualCount}} man.',
    pt: '{{autoCount}} autom. / {{manualCount}} man.',
  },
  'Dirty marks: {{dirtyCount}} · Burst: {{burstAge}}/{{maxWait}} · Quiet: {{quietPeriod}}': {
    es: 'Marcas de cambio: {{dirtyCount}} · Ráfaga: {{burstAge}}/{{maxWait}} · Calma: {{quietPeriod}}',
    pt: 'Marcas de alteração: {{dirtyCount}} · Rajada: {{burstAge}}/{{maxWait}} · Calma: {{quietPeriod}}',
  },
  'Guard: in flight': { es: 'Protección: en curso', pt: 'Proteção: em andamento' },
  'Reasons: {{reasons}}': { es: 'Motivos: {{reasons}}', pt: 'Motivos: {{reasons}}' },
  'Races: {{races}}': { es: 'Carreras: {{races}}', pt: 'Corridas: {{races}}' },
};
