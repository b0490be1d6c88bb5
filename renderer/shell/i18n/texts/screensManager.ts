/*
 * Supplies the Spanish and Portuguese wording for launching and managing spectator screens and
 * interactive kiosks: choosing a type, races, podiums, checkpoints and fields, then listing active
 * ones with their access details and cloud link state. Like the results table it is constant data
 * keyed by English text, with no state and no order of calls. It exports the same name, texts, as
 * its sibling tables, so a module that imports several of them has to rename them or use namespace
 * imports. Screens and kiosks keep separate words throughout, because the two are offered as
 * different things to launch.
 */
import type { Texts } from '../texts';

/**
 * Code reading an entry has to cope with null as well as a string: 'Top {{count}}' has null for
 * both languages, and its key already reads properly in them, so a count of 3 gives "Top 3"
 * everywhere. 'Rows {{count}}' is the opposite case: the key is not the wanted English, so en
 * reorders it, and a count of 10 gives "10 rows", "10 filas" or "10 linhas". Some entries follow
 * meaning rather than words, such as 'Kiosk - Race check', which becomes "Resultados"; the two
 * 'Race Check kiosks' sentences use the same term and should change with it. The word bib is left
 * untranslated.
 */
export const texts: Texts = {
  'Screens & kiosks manager': { es: 'Gestor de pantallas y kioscos', pt: 'Gerenciador de telas e quiosques' },
  'Screen & Kiosk Manager runs on Windows and macOS. Your race laptop is the source of truth, serving LAN links locally, publishing cloud snapshots for screens, and enabling cloud links for kiosks.':
    {
      es: 'El gestor de pantallas y kioscos funciona en Windows y macOS. Tu portátil de carrera es la fuente de los datos: sirve los enlaces de la red local, publica instantáneas en la nube para las pantallas y habilita los enlaces en la nube de los kioscos.',
      pt: 'O gerenciador de telas e quiosques funciona no Windows e no macOS. O seu computador da corrida é a fonte dos dados: serve os links da rede local, publica instantâneos na nuvem para as telas e ativa os links na nuvem dos quiosques.',
    },
  'Launch and manage live screens and interactive kiosks for spectators and athletes.': {
    es: 'Lanza y gestiona pantallas en vivo y kioscos interactivos para espectadores y atletas.',
    pt: 'Lance e gerencie telas ao vivo e quiosques interativos para espectadores e atletas.',
  },
  Screen: { es: 'Pantalla', pt: 'Tela' },
  Kiosk: { es: 'Kiosco', pt: 'Quiosque' },
  'Screen - Last arrivals': { es: 'Pantalla - Últimas llegadas', pt: 'Tela - Últimas chegadas' },
  'Screen - Podiums': { es: 'Pantalla - Podios', pt: 'Tela - Pódios' },
  'Screen - Checkpoint info': { es: 'Pantalla - Punto de control', pt: 'Tela - Ponto de controle' },
  'Screen - Event showcase': { es: 'Pantalla - Resumen del evento', pt: 'Tela - Vitrine do evento' },
  'Kiosk - Bib check': { es: 'Kiosco - Consulta de bib', pt: 'Quiosque - Consulta de bib' },
  'Kiosk - Race check': { es: 'Kiosco - Resultados', pt: 'Quiosque - Resultados' },
  'Screen or kiosk type': { es: 'Tipo de pantalla o kiosco', pt: 'Tipo de tela ou quiosque' },
  'Low-res': { es: 'Baja resolución', pt: 'Baixa resolução' },
  'Bib Check kiosks search across all races': {
    es: 'La consulta de bib busca en todas las carreras',
    pt: 'A consulta de bib pesquisa em todas as corridas',
  },
  'Race Check kiosks search across all races': {
    es: 'La consulta de resultados busca en todas las carreras',
    pt: 'A consulta de resultados pesquisa em todas as corridas',
  },
  'Select one or more races': { es: 'Elige una o más carreras', pt: 'Escolha uma ou mais corridas' },
  'Visible rows': { es: 'Filas visibles', pt: 'Linhas visíveis' },
  'Rows {{count}}': { en: '{{count}} rows', es: '{{count}} filas', pt: '{{count}} linhas' },
  'Pin winner': { es: 'Fijar al ganador', pt: 'Fixar o vencedor' },
  Podiums: { es: 'Podios', pt: 'Pódios' },
  'Age Groups': { es: 'Grupos de edad', pt: 'Faixas etárias' },
  'Select one or more podiums': { es: 'Elige uno o más podios', pt: 'Escolha um ou mais pódios' },
  'Top {{count}}': { es: null, pt: null },
  'Exclude winners': { es: 'Excluir ganadores', pt: 'Excluir vencedores' },
  'Select one or more checkpoints': {
    es: 'Elige uno o más puntos de control',
    pt: 'Escolha um ou mais pontos de controle',
  },
  'Visible fields': { es: 'Campos visibles', pt: 'Campos visíveis' },
  'Choose the registration fields shown after bib lookup': {
    es: 'Elige los datos de inscripción que se muestran al consultar un bib',
    pt: 'Escolha os dados de inscrição mostrados ao consultar um bib',
  },
  'Race Check kiosks search across all races and show live results, rankings, and a timed presentation mode for photo moments.':
    {
      es: 'La consulta de resultados busca en todas las carreras y muestra resultados en vivo, clasificaciones y un modo presentación temporizado para la foto.',
      pt: 'A consulta de resultados pesquisa em todas as corridas e mostra resultados ao vivo, classificações e um modo apresentação temporizado para a fotografia.',
    },
  'Launch new screen': { es: 'Lanzar nueva pantalla', pt: 'Lançar nova tela' },
  'Launch new kiosk': { es: 'Lanzar nuevo kiosco', pt: 'Lançar novo quiosque' },
  'Failed to create screen or kiosk': {
    es: 'No se pudo crear la pantalla o el kiosco',
    pt: 'Não foi possível criar a tela ou o quiosque',
  },
  'Active screens & kiosks': { es: 'Pantallas y kioscos activos', pt: 'Telas e quiosques ativos' },
  'Click on a screen or kiosk to copy launch details to clipboard.': {
    es: 'Haz clic en una pantalla o un kiosco para copiar sus datos de acceso.',
    pt: 'Clique em uma tela ou um quiosque para copiar os seus dados de acesso.',
  },
  'No screens or kiosks launched for this event yet.': {
    es: 'Aún no se han lanzado pantallas ni kioscos para este evento.',
    pt: 'Ainda não há telas nem quiosques neste evento.',
  },
  'Results and rankings': { es: 'Resultados y clasificaciones', pt: 'Resultados e classificações' },
  'and {{count}} more': { es: 'y {{count}} más', pt: 'e mais {{count}}' },
  'LAN info is not available in the web app.': {
    es: 'Los datos de la red local no están disponibles en la aplicación web.',
    pt: 'Os dados da rede local não estão disponíveis no aplicativo web.',
  },
  'Access code': { es: 'Código de acceso', pt: 'Código de acesso' },
  'Enable cloud link': { es: 'Activar el enlace en la nube', pt: 'Ativar o link na nuvem' },
  'Disable cloud link': { es: 'Desactivar el enlace en la nube', pt: 'Desativar o link na nuvem' },
  'Failed to update screen cloud status': {
    es: 'No se pudo cambiar el enlace en la nube de la pantalla',
    pt: 'Não foi possível alterar o link na nuvem da tela',
  },
  Confirm: { es: 'Confirmar', pt: 'Confirmar' },
  'Screen or kiosk info copied to clipboard': {
    es: 'Datos de la pantalla o del kiosco copiados al portapapeles',
    pt: 'Dados da tela ou do quiosque copiados para a área de transferência',
  },
  'Screens & kiosks server': { es: 'Servidor de pantallas y kioscos', pt: 'Servidor de telas e quiosques' },
  'Not available': { es: 'No disponible', pt: 'Não disponível' },
  'Last cloud snapshot': { es: 'Última instantánea en la nube', pt: 'Último instantâneo na nuvem' },
  'Windows and macOS only. Generates LAN links, cloud snapshots, and cloud kiosk links.': {
    es: 'Solo en Windows y macOS. Genera enlaces de red local, instantáneas en la nube y enlaces en la nube para kioscos.',
    pt: 'Somente no Windows e no macOS. Gera links de rede local, instantâneos na nuvem e links na nuvem para quiosques.',
  },
  'Click on the server link to access the screens and kiosks index': {
    es: 'Haz clic en el enlace del servidor para abrir la lista de pantallas y kioscos',
    pt: 'Clique no link do servidor para abrir a lista de telas e quiosques',
  },
  'For displays on another network of this computer': {
    es: 'Para pantallas en otra red de este ordenador',
    pt: 'Para telas em outra rede deste computador',
  },
  'There are too many participants for the cloud. This screen works only on the network of this computer.': {
    es: 'Hay demasiados participantes para la nube: esta pantalla solo funciona en la red de este ordenador.',
    pt: 'Há demasiados participantes para a nuvem: esta tela só funciona na rede deste computador.',
  },
};
