/*
 * Holds the translations for product news, release notes, update checks, installer downloads and
 * the update simulator. Two key styles live side by side: plain English sentences, whose entries
 * give only es and pt, and upper-case codes starting with APP_, whose entries also give en. With a
 * code, the English wording can be edited without touching the callers; with a sentence key, the
 * wording is the identifier, and both have to move together. Both styles share one flat object, so
 * a key may appear only once whichever group it belongs to.
 */
import type { Texts } from '../texts';

/**
 * A new APP_ code needs its own en text, since the code is not presentable as English. Release
 * note lines use the singular prefix APP_UPDATE_NOTE_, the rest APP_UPDATES_, so a search for the
 * plural prefix misses them. APP_UPDATES_DESKTOP_VERSION already writes the "v": passing 2.4.0
 * gives "Desktop app v2.4.0", while v2.4.0 would give "vv2.4.0". "{{version}} available" adds no
 * prefix. The \n in APP_UPDATES_EXAMPLE_NOTES separates three lines, which HTML collapses into one
 * unless the styling preserves breaks. Several sentences state behaviour, such as never installing
 * automatically, and must be revised in all languages if that behaviour changes.
 */
export const texts: Texts = {
  'What’s new': { es: 'Novedades', pt: 'Novidades' },
  'Product updates, tutorials, and news from the Cloud': {
    es: 'Actualizaciones, tutoriales y noticias de la nube',
    pt: 'Atualizações, tutoriais e notícias da nuvem',
  },
  'Loading TVK news': { es: 'Cargando novedades de TVK', pt: 'Carregando novidades do TVK' },
  'Cloud news not available at the moment': {
    es: 'Las novedades no están disponibles por ahora',
    pt: 'As novidades não estão disponíveis no momento',
  },
  'Looking for help?': { es: '¿Necesitas ayuda?', pt: 'Precisa de ajuda?' },
  'Open Knowledge Base': { es: 'Abrir la ayuda', pt: 'Abrir a ajuda' },
  Announcement: { es: 'Anuncio', pt: 'Anúncio' },
  Recently: { es: 'Hace poco', pt: 'Há pouco' },
  'Read release notes': { es: 'Leer las notas de la versión', pt: 'Ler as notas da versão' },
  'Watch video': { es: 'Ver vídeo', pt: 'Ver vídeo' },
  'Open tutorial': { es: 'Abrir tutorial', pt: 'Abrir tutorial' },
  'App updates': { es: 'Actualizaciones', pt: 'Atualizações' },
  APP_UPDATES_CLOSE: { en: 'Close app updates', es: 'Cerrar actualizaciones', pt: 'Fechar atualizações' },
  'Release notes': { es: 'Notas de la versión', pt: 'Notas da versão' },
  APP_UPDATES_CURRENT_VERSION: { en: 'Current version', es: 'Versión actual', pt: 'Versão atual' },
  APP_UPDATES_WEB_VERSION: { en: 'Current web version', es: 'Versión web actual', pt: 'Versão web atual' },
  APP_UPDATES_LOADING_NOTES: {
    en: 'Loading published release notes…',
    es: 'Cargando las notas publicadas…',
    pt: 'Carregando as notas publicadas…',
  },
  APP_UPDATES_BUILT_IN_SUMMARY: {
    en: 'Built-in summary. Published release notes are unavailable.',
    es: 'Resumen incluido. Las notas publicadas no están disponibles.',
    pt: 'Resumo incluído. As notas publicadas não estão disponíveis.',
  },
  APP_UPDATES_NOTES_UNAVAILABLE: {
    en: 'Published release notes for this version are unavailable.',
    es: 'Las notas publicadas de esta versión no están disponibles.',
    pt: 'As notas publicadas desta versão não estão disponíveis.',
  },
  APP_UPDATES_UP_TO_DATE: { en: 'TVK is up to date.', es: 'TVK está al día.', pt: 'O TVK está atualizado.' },
  APP_UPDATES_EXAMPLE_NOTES: {
    en: 'Example update — demo data only.\n• Example dashboard improvement.\n• Example reliability fix.',
    es: 'Actualización de ejemplo — solo datos de muestra.\n• Mejora de ejemplo del panel.\n• Corrección de ejemplo.',
    pt: 'Atualização de exemplo — só dados de demonstração.\n• Melhoria de exemplo do painel.\n• Correção de exemplo.',
  },
  APP_UPDATES_DEMO_NOTICE: {
    en: 'Demo data: update checks are disabled in this development build. The example version and notes below are fictional. Downloads are disabled.',
    es: 'Datos de muestra: esta versión de desarrollo no busca actualizaciones. La versión y las notas de abajo son ficticias. No se puede descargar.',
    pt: 'Dados de demonstração: esta versão de desenvolvimento não procura atualizações. A versão e as notas abaixo são fictícias. Não é possível baixar.',
  },
  APP_UPDATES_PREVIEW_CURRENT: { en: 'Up to date', es: 'Al día', pt: 'Atualizado' },
  APP_UPDATES_PREVIEW_AVAILABLE: {
    en: 'Update available',
    es: 'Actualización disponible',
    pt: 'Atualização disponível',
  },
  APP_UPDATES_DESKTOP_APP: {
    en: 'Download the desktop app',
    es: 'Descarga la aplicación de escritorio',
    pt: 'Baixe o aplicativo para computador',
  },
  APP_UPDATES_DESKTOP_DESCRIPTION: {
    en: 'The latest stable desktop app. Downloading does not change this web app.',
    es: 'La última versión estable de escritorio. Descargarla no cambia esta aplicación web.',
    pt: 'A última versão estável para computador. Baixá-la não altera este aplicativo web.',
  },
  APP_UPDATES_INSTALLER_TARGET: { en: 'Installer for', es: 'Instalador para', pt: 'Instalador para' },
  APP_UPDATES_CHOOSE_COMPUTER: {
    en: 'Choose your computer',
    es: 'Elige tu ordenador',
    pt: 'Escolha seu computador',
  },
  APP_UPDATES_CHOOSE_MAC: {
    en: 'Choose Apple silicon or Intel to match your Mac.',
    es: 'Elige Apple silicon o Intel según tu Mac.',
    pt: 'Escolha Apple silicon ou Intel conforme o seu Mac.',
  },
  APP_UPDATES_DESKTOP_VERSION: {
    en: 'Desktop app v{{version}}',
    es: 'Aplicación de escritorio v{{version}}',
    pt: 'Aplicativo para computador v{{version}}',
  },
  APP_UPDATES_NO_INSTALLER: {
    en: 'No published installer is available for this option.',
    es: 'No hay ningún instalador publicado para esta opción.',
    pt: 'Não há instalador publicado para esta opção.',
  },
  APP_UPDATES_WEB_CHECK_FAILED: {
    en: 'Could not load releases from GitHub. Previously loaded information remains available. Try again when connected.',
    es: 'No se pudieron cargar las versiones de GitHub. Lo ya cargado sigue disponible. Reinténtalo con conexión.',
    pt: 'Não foi possível carregar as versões do GitHub. O que já foi carregado continua disponível. Tente de novo com conexão.',
  },
  APP_UPDATE_NOTE_TIMING: {
    en: 'More efficient timing to keep pace with your race.',
    es: 'Cronometraje más eficiente, al ritmo de tu carrera.',
    pt: 'Cronometragem mais eficiente, no ritmo da sua corrida.',
  },
  APP_UPDATE_NOTE_DASHBOARDS: {
    en: 'Smoother dashboards that keep results visible during updates.',
    es: 'Paneles más fluidos que mantienen los resultados a la vista.',
    pt: 'Painéis mais fluidos que mantêm os resultados à vista.',
  },
  APP_UPDATE_NOTE_RANKINGS: {
    en: 'More consistent ranking filters and pagination.',
    es: 'Filtros y páginas de clasificación más coherentes.',
    pt: 'Filtros e páginas de classificação mais consistentes.',
  },
  APP_UPDATE_NOTE_FINISH: {
    en: 'Optimized lap and finish calculations.',
    es: 'Cálculo de vueltas y llegadas optimizado.',
    pt: 'Cálculo de voltas e chegadas otimizado.',
  },
  APP_UPDATE_NOTE_CUPS: {
    en: 'Clearer team cup standings during updates.',
    es: 'Copas por equipos más claras al actualizarse.',
    pt: 'Copas por equipes mais claras ao atualizar.',
  },
  APP_UPDATE_NOTE_TIMEVIZ: {
    en: 'Time Visualization with improved layout and progressive participant loading.',
    es: 'Visualización de tiempos con mejor diseño y carga progresiva.',
    pt: 'Visualização de tempos com melhor layout e carga progressiva.',
  },
  APP_UPDATE_NOTE_GENDER: {
    en: 'Gender statistics consistent with the race total.',
    es: 'Estadísticas por sexo acordes con el total de la carrera.',
    pt: 'Estatísticas por sexo de acordo com o total da corrida.',
  },
  APP_UPDATE_NOTE_RESET: {
    en: 'Views refresh automatically when a race restarts.',
    es: 'Las vistas se actualizan solas al reiniciar una carrera.',
    pt: 'As telas se atualizam sozinhas ao reiniciar uma corrida.',
  },
  APP_UPDATE_NOTE_CONFIG: {
    en: 'Better preservation of changes to events and readers.',
    es: 'Los cambios en eventos y lectores se conservan mejor.',
    pt: 'As alterações em eventos e leitores são mais bem preservadas.',
  },
  APP_UPDATE_NOTE_IMPORTS: {
    en: 'Clearer import confirmations and counts.',
    es: 'Confirmaciones y recuentos de importación más claros.',
    pt: 'Confirmações e contagens de importação mais claras.',
  },
  APP_UPDATE_NOTE_RECOVERY: {
    en: 'Recovery of pending readings after reopening and reconnecting.',
    es: 'Recuperación de lecturas pendientes al reabrir y reconectar.',
    pt: 'Recuperação de leituras pendentes ao reabrir e reconectar.',
  },
  APP_UPDATE_NOTE_SYNC: {
    en: 'More accurate synchronization indicators and status messages.',
    es: 'Indicadores y mensajes de sincronización más precisos.',
    pt: 'Indicadores e mensagens de sincronização mais precisos.',
  },
  APP_UPDATE_NOTE_WATCHDOG: {
    en: 'Improved interface freeze detection and recovery.',
    es: 'Mejor detección y recuperación de bloqueos de la interfaz.',
    pt: 'Melhor detecção e recuperação de travamentos da interface.',
  },
  APP_UPDATE_NOTE_MCP: {
    en: 'MCP pilot: review your personal ChatGPT authorization and permissions from TVK.',
    es: 'Piloto MCP: revisa desde TVK tu vinculación personal con ChatGPT y sus permisos.',
    pt: 'Piloto MCP: revise no TVK sua vinculação pessoal com o ChatGPT e suas permissões.',
  },
  'Windows (64-bit)': { es: 'Windows (64 bits)', pt: 'Windows (64 bits)' },
  'Mac (Apple silicon)': { es: 'Mac (Apple silicon)', pt: 'Mac (Apple silicon)' },
  'Mac (Intel)': { es: 'Mac (Intel)', pt: 'Mac (Intel)' },
  'Loading update information…': {
    es: 'Cargando información de actualizaciones…',
    pt: 'Carregando informações de atualização…',
  },
  'Checking for updates…': { es: 'Buscando actualizaciones…', pt: 'Procurando atualizações…' },
  'Check for updates': { es: 'Buscar actualizaciones', pt: 'Procurar atualizações' },
  'Check for a new version when you are ready.': {
    es: 'Busca una versión nueva cuando quieras.',
    pt: 'Procure uma nova versão quando quiser.',
  },
  'TVK does not check for new versions on this computer.': {
    es: 'TVK no busca versiones nuevas en este ordenador.',
    pt: 'O TVK não procura novas versões neste computador.',
  },
  'Download installer': { es: 'Descargar instalador', pt: 'Baixar instalador' },
  'Version {{version}} is available': {
    es: 'La versión {{version}} está disponible',
    pt: 'A versão {{version}} está disponível',
  },
  '{{version}} available': { es: '{{version}} disponible', pt: '{{version}} disponível' },
  'Installer for {{platform}}': { es: 'Instalador para {{platform}}', pt: 'Instalador para {{platform}}' },
  'The download opens in your browser. When you are ready, close TVK and run the installer.': {
    es: 'La descarga se abre en tu navegador. Cuando quieras, cierra TVK y ejecuta el instalador.',
    pt: 'O download abre no seu navegador. Quando quiser, feche o TVK e execute o instalador.',
  },
  'On Mac, open the DMG and drag TAVIK Korvel into Applications to replace the existing app.': {
    es: 'En Mac, abre el DMG y arrastra TAVIK Korvel a Aplicaciones para reemplazar la aplicación.',
    pt: 'No Mac, abra o DMG e arraste o TAVIK Korvel para Aplicativos para substituir o aplicativo.',
  },
  'TVK never downloads or installs updates automatically.': {
    es: 'TVK nunca descarga ni instala actualizaciones por sí solo.',
    pt: 'O TVK nunca baixa nem instala atualizações sozinho.',
  },
  'View release on GitHub': { es: 'Ver la versión en GitHub', pt: 'Ver a versão no GitHub' },
  'Could not check for updates. Any previously found version is still shown. Try again when connected.': {
    es: 'No se pudo buscar actualizaciones. Se muestra la versión encontrada antes. Reinténtalo con conexión.',
    pt: 'Não foi possível procurar atualizações. A versão encontrada antes continua visível. Tente de novo com conexão.',
  },
  'Could not complete this action. Please try again.': {
    es: 'No se pudo completar la acción. Inténtalo de nuevo.',
    pt: 'Não foi possível concluir a ação. Tente de novo.',
  },
  'Update simulator': { es: 'Simulador de actualizaciones', pt: 'Simulador de atualizações' },
  'Update simulator: local fixtures only. Browser and installer actions are recorded, never executed.': {
    es: 'Simulador de actualizaciones: solo datos locales. Las acciones del navegador y del instalador se registran, no se ejecutan.',
    pt: 'Simulador de atualizações: só dados locais. As ações do navegador e do instalador são registradas, não executadas.',
  },
  'Update scenario': { es: 'Escenario', pt: 'Cenário' },
  'Simulated computer': { es: 'Ordenador simulado', pt: 'Computador simulado' },
  'Simulated installed version: {{version}}': {
    es: 'Versión instalada simulada: {{version}}',
    pt: 'Versão instalada simulada: {{version}}',
  },
  'Captured download request': { es: 'Descarga registrada', pt: 'Download registrado' },
  'Captured release notes request': {
    es: 'Apertura de notas registrada',
    pt: 'Abertura das notas registrada',
  },
  'New version available': { es: 'Hay una versión nueva', pt: 'Há uma nova versão' },
  'No update available': { es: 'No hay actualización', pt: 'Não há atualização' },
  'Offline (keep cached update)': {
    es: 'Sin conexión (conserva la actualización)',
    pt: 'Sem conexão (mantém a atualização)',
  },
  'Failed release check': { es: 'La búsqueda falla', pt: 'A verificação falha' },
  'Missing matching installer': { es: 'Falta el instalador', pt: 'Falta o instalador' },
  'New version already installed': { es: 'Versión nueva ya instalada', pt: 'Nova versão já instalada' },
};
