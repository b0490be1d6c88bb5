/*
 * Provides the Spanish and Portuguese wording for a guide that leads an organizer from an empty
 * event to live timing and results. The entries follow that path: setup steps and their
 * prerequisites, then cloud publication, optional tools to use before the start, and panels for
 * after it. No entry has an en field, so each key is itself the English text. The prerequisites
 * appear here only as sentences; nothing in this object enforces them or decides which message is
 * shown.
 */
import type { Texts } from '../texts';

/**
 * Placeholders may move within a translation but must keep their names: with count 3 and total 5,
 * "Completed {{count}} of {{total}} setup areas" becomes "3 de 5 áreas de configuración
 * completadas". Labels such as "Available races: {{count}}" put the number last, so they read
 * correctly for 0, 1 or more without plural forms. "local device" and "and can be attached here
 * when available." are lower-case fragments, so their translations stay lower-case too. Keys that
 * look alike are separate: "After race start" and "Post-start tools" share the Spanish "Tras la
 * salida", while "After the race started" has "Después de la salida", so a translation cannot
 * identify its key.
 */
export const texts: Texts = {
  'Welcome to your new event': { es: 'Bienvenido a tu nuevo evento', pt: 'Bem-vindo ao seu novo evento' },
  'TVK events are built in layers: checkpoints first, then races, then segments. Add participants once races exist, connect devices to checkpoints before timing, and then open the race dashboard to run the event live.':
    {
      es: 'Los eventos de TVK se construyen por capas: primero los puntos de control, luego las carreras y después los segmentos. Añade participantes cuando haya carreras, conecta los dispositivos a los puntos de control antes de cronometrar y abre el panel de carrera para llevar el evento en vivo.',
      pt: 'Os eventos do TVK são construídos em camadas: primeiro os pontos de controle, depois as corridas e então os segmentos. Adicione participantes quando houver corridas, conecte os dispositivos aos pontos de controle antes de cronometrar e abra o painel da corrida para conduzir o evento ao vivo.',
    },
  'Ready for timing': { es: 'Listo para cronometrar', pt: 'Pronto para cronometrar' },
  'Setup in progress': { es: 'Configuración en curso', pt: 'Configuração em andamento' },
  'Race readiness': { es: 'Preparación de la carrera', pt: 'Preparação da corrida' },
  'Completed {{count}} of {{total}} setup areas': {
    es: '{{count}} de {{total}} áreas de configuración completadas',
    pt: '{{count}} de {{total}} áreas de configuração concluídas',
  },
  'Next best action': { es: 'Siguiente acción recomendada', pt: 'Próxima ação recomendada' },
  'Create your first checkpoint': {
    es: 'Crea tu primer punto de control',
    pt: 'Crie seu primeiro ponto de controle',
  },
  'Create your first race': { es: 'Crea tu primera carrera', pt: 'Crie sua primeira corrida' },
  'Create your first segment': { es: 'Crea tu primer segmento', pt: 'Crie seu primeiro segmento' },
  'Assign your first timing device': {
    es: 'Asigna tu primer dispositivo de cronometraje',
    pt: 'Atribua seu primeiro dispositivo de cronometragem',
  },
  'Register at least one participant in a race': {
    es: 'Inscribe al menos a un participante en una carrera',
    pt: 'Inscreva pelo menos um participante em uma corrida',
  },
  'Before opening the race dashboard, make sure at least one participant is assigned to one of the event races so timing can start with real race data.':
    {
      es: 'Antes de abrir el panel de carrera, asegúrate de que al menos un participante esté asignado a una de las carreras del evento, para cronometrar con datos reales.',
      pt: 'Antes de abrir o painel da corrida, confirme que pelo menos um participante está atribuído a uma das corridas do evento, para cronometrar com dados reais.',
    },
  'Open the race dashboard': { es: 'Abre el panel de carrera', pt: 'Abra o painel da corrida' },
  Blocked: { es: 'Bloqueado', pt: 'Bloqueado' },
  Recommended: { es: 'Recomendado', pt: 'Recomendado' },
  'Recommended after races': { es: 'Recomendado tras las carreras', pt: 'Recomendado após as corridas' },
  Unavailable: { es: 'No disponible', pt: 'Indisponível' },
  'After race start': { es: 'Tras la salida', pt: 'Após a largada' },
  'Checkpoints are the foundation of the event. Devices attach to checkpoints, races use them, and segments are built from them.':
    {
      es: 'Los puntos de control son la base del evento. Los dispositivos se asignan a ellos, las carreras los usan y los segmentos se construyen con ellos.',
      pt: 'Os pontos de controle são a base do evento. Os dispositivos são atribuídos a eles, as corridas os usam e os segmentos são construídos com eles.',
    },
  'Races combine checkpoints into the participant journeys you will time and rank.': {
    es: 'Las carreras unen puntos de control en los recorridos que vas a cronometrar y clasificar.',
    pt: 'As corridas unem pontos de controle nos percursos que você vai cronometrar e classificar.',
  },
  'Segments calculate time differences between checkpoints and make rankings, splits, and analysis possible.':
    {
      es: 'Los segmentos calculan el tiempo entre puntos de control y hacen posibles las clasificaciones, los parciales y el análisis.',
      pt: 'Os segmentos calculam o tempo entre pontos de controle e tornam possíveis as classificações, as parciais e a análise.',
    },
  'Participants can be added at any time, but it is usually easier once races already exist so assignments are clearer.':
    {
      es: 'Puedes añadir participantes en cualquier momento, pero es más fácil asignarlos cuando ya existen las carreras.',
      pt: 'Você pode adicionar participantes a qualquer momento, mas é mais fácil atribuí-los quando as corridas já existem.',
    },
  'Before timing starts, connect devices to the event and assign them to the checkpoints they will listen to.':
    {
      es: 'Antes de cronometrar, conecta los dispositivos al evento y asígnalos a los puntos de control en los que van a leer.',
      pt: 'Antes de cronometrar, conecte os dispositivos ao evento e atribua-os aos pontos de controle em que vão ler.',
    },
  'Run the race': { es: 'Dirige la carrera', pt: 'Conduza a corrida' },
  'Open a race dashboard to monitor live timing, process race-day actions, and keep the key controls close while the event is running.':
    {
      es: 'Abre un panel de carrera para seguir el cronometraje en vivo, atender las acciones del día y tener a mano los controles principales durante el evento.',
      pt: 'Abra um painel da corrida para acompanhar a cronometragem ao vivo, tratar as ações do dia e ter à mão os principais controles durante o evento.',
    },
  'No checkpoints created yet': { es: 'Aún no hay puntos de control', pt: 'Ainda não há pontos de controle' },
  'No races created yet': { es: 'Aún no hay carreras', pt: 'Ainda não há corridas' },
  '+{{count}} more': { es: '+{{count}} más', pt: '+{{count}} mais' },
  'Current: {{count}}': { es: 'Actual: {{count}}', pt: 'Atual: {{count}}' },
  'Available races: {{count}}': {
    es: 'Carreras disponibles: {{count}}',
    pt: 'Corridas disponíveis: {{count}}',
  },
  'Create checkpoint': { es: 'Crear punto de control', pt: 'Criar ponto de controle' },
  'Create time trial': { es: 'Crear contrarreloj', pt: 'Criar contrarrelógio' },
  'Create segment': { es: 'Crear segmento', pt: 'Criar segmento' },
  'Add participant': { es: 'Añadir participante', pt: 'Adicionar participante' },
  'local device': { es: 'dispositivo local', pt: 'dispositivo local' },
  'cloud device': { es: 'dispositivo en la nube', pt: 'dispositivo na nuvem' },
  'race dashboard': { es: 'panel de carrera', pt: 'painel da corrida' },
  'Choose a race dashboard': { es: 'Elige un panel de carrera', pt: 'Escolha um painel de corrida' },
  'You need at least one checkpoint before creating races.': {
    es: 'Necesitas al menos un punto de control para crear carreras.',
    pt: 'Você precisa de pelo menos um ponto de controle para criar corridas.',
  },
  'You need at least one race before creating segments.': {
    es: 'Necesitas al menos una carrera para crear segmentos.',
    pt: 'Você precisa de pelo menos uma corrida para criar segmentos.',
  },
  'You need at least one checkpoint before assigning devices.': {
    es: 'Necesitas al menos un punto de control para asignar dispositivos.',
    pt: 'Você precisa de pelo menos um ponto de controle para atribuir dispositivos.',
  },
  'You need at least one race before opening the dashboard.': {
    es: 'Necesitas al menos una carrera para abrir el panel.',
    pt: 'Você precisa de pelo menos uma corrida para abrir o painel.',
  },
  'You need at least one participant assigned to a race before opening the dashboard.': {
    es: 'Necesitas al menos un participante asignado a una carrera para abrir el panel.',
    pt: 'Você precisa de pelo menos um participante atribuído a uma corrida para abrir o painel.',
  },
  'Choose a local device': { es: 'Elige un dispositivo local', pt: 'Escolha um dispositivo local' },
  'Choose a cloud device': { es: 'Elige un dispositivo en la nube', pt: 'Escolha um dispositivo na nuvem' },
  'No cloud devices available': {
    es: 'No hay dispositivos en la nube disponibles',
    pt: 'Não há dispositivos na nuvem disponíveis',
  },
  'Local devices work only in the Windows and macOS apps.': {
    es: 'Los dispositivos locales solo funcionan en las aplicaciones de Windows y macOS.',
    pt: 'Os dispositivos locais funcionam apenas nos aplicativos para Windows e macOS.',
  },
  'and can be attached here when available.': {
    es: 'y se pueden añadir aquí cuando estén disponibles.',
    pt: 'e podem ser adicionados aqui quando estiverem disponíveis.',
  },
  'Cloud readiness': { es: 'Preparación en la nube', pt: 'Preparação na nuvem' },
  'Available {{count}} of {{total}} publication steps': {
    es: '{{count}} de {{total}} etapas de publicación disponibles',
    pt: '{{count}} de {{total}} etapas de publicação disponíveis',
  },
  'Publish race results to cloud': {
    es: 'Publicar los resultados de la carrera en la nube',
    pt: 'Publicar os resultados da corrida na nuvem',
  },
  'Additional features': { es: 'Funciones adicionales', pt: 'Recursos adicionais' },
  'Before the race starts': { es: 'Antes de la salida', pt: 'Antes da largada' },
  'These tools become useful once your event structure is in place and help you prepare classifications, testing, and extra scoring formats.':
    {
      es: 'Estas herramientas sirven cuando la estructura del evento está lista y ayudan a preparar clasificaciones, pruebas y otros formatos de puntuación.',
      pt: 'Estas ferramentas são úteis quando a estrutura do evento está pronta e ajudam a preparar classificações, testes e outros formatos de pontuação.',
    },
  'Live follow-up': { es: 'Seguimiento en vivo', pt: 'Acompanhamento ao vivo' },
  'After the race started': { es: 'Después de la salida', pt: 'Depois da largada' },
  'Once timing is underway, these panels help you inspect the flow of the race and review outcomes.': {
    es: 'Con el cronometraje en marcha, estos paneles ayudan a seguir el desarrollo de la carrera y a revisar los resultados.',
    pt: 'Com a cronometragem em andamento, estes painéis ajudam a acompanhar a corrida e a revisar os resultados.',
  },
  'Optional setup': { es: 'Configuración opcional', pt: 'Configuração opcional' },
  'Create age-groups & groups': { es: 'Crear grupos de edad y grupos', pt: 'Criar faixas etárias e grupos' },
  'Define classifications and participant grouping rules at any point in the setup, so assignments and category-based rankings stay organized from the start.':
    {
      es: 'Define clasificaciones y reglas para agrupar participantes en cualquier momento, para que las asignaciones y las clasificaciones por categoría estén en orden desde el principio.',
      pt: 'Defina classificações e regras para agrupar participantes a qualquer momento, para que as atribuições e as classificações por categoria fiquem organizadas desde o início.',
    },
  'Open age groups': { es: 'Abrir grupos de edad', pt: 'Abrir faixas etárias' },
  'Open groups': { es: 'Abrir grupos', pt: 'Abrir grupos' },
  'Optional scoring': { es: 'Puntuación opcional', pt: 'Pontuação opcional' },
  'Add team-based competition rules on top of your races when you want club or team classifications to evolve alongside the event.':
    {
      es: 'Añade a tus carreras reglas de competición por equipos si quieres que las clasificaciones de clubes o equipos avancen con el evento.',
      pt: 'Acrescente às suas corridas regras de competição por equipes se quiser que as classificações de clubes ou equipes evoluam com o evento.',
    },
  'Create team cup': { es: 'Crear copa por equipos', pt: 'Criar copa por equipes' },
  'Optional map setup': { es: 'Mapa opcional', pt: 'Mapa opcional' },
  'Draw or import race routes, place event checkpoints on the map, and prepare the course structure needed for live map features.':
    {
      es: 'Dibuja o importa recorridos, sitúa los puntos de control en el mapa y prepara lo que necesita el mapa en vivo.',
      pt: 'Desenhe ou importe percursos, posicione os pontos de controle no mapa e prepare o que o mapa ao vivo precisa.',
    },
  'Open course designer': { es: 'Abrir diseñador de recorridos', pt: 'Abrir editor de percursos' },
  'Optional testing': { es: 'Prueba opcional', pt: 'Teste opcional' },
  'Launch simulated passings to validate your setup before live timing. This is available once races, segments, and participants exist, and before the event is published.':
    {
      es: 'Lanza pasadas simuladas para validar la configuración antes de cronometrar. Está disponible cuando hay carreras, segmentos y participantes, y antes de publicar el evento.',
      pt: 'Lance passagens simuladas para validar a configuração antes de cronometrar. Fica disponível quando há corridas, segmentos e participantes, e antes de publicar o evento.',
    },
  'Launch simulation': { es: 'Lanzar simulación', pt: 'Iniciar simulação' },
  'Simulation is available only while the event is still in draft.': {
    es: 'La simulación solo está disponible mientras el evento es un borrador.',
    pt: 'A simulação só está disponível enquanto o evento é um rascunho.',
  },
  'You need races, segments, and participants before simulating the event.': {
    es: 'Necesitas carreras, segmentos y participantes para simular el evento.',
    pt: 'Você precisa de corridas, segmentos e participantes para simular o evento.',
  },
  'Simulation is available only before valid passings have been recorded.': {
    es: 'La simulación solo está disponible antes de que se registren pasadas válidas.',
    pt: 'A simulação só está disponível antes de serem registradas passagens válidas.',
  },
  'Live communication': { es: 'Comunicación en vivo', pt: 'Comunicação ao vivo' },
  'Open screens manager': { es: 'Abrir gestor de pantallas', pt: 'Abrir gerenciador de telas' },
  'You need at least one race before creating screens or kiosks.': {
    es: 'Necesitas al menos una carrera para crear pantallas o kioscos.',
    pt: 'Você precisa de pelo menos uma corrida para criar telas ou quiosques.',
  },
  'Bib Check kiosks are already useful with races only. Result screens and race-check kiosks become more informative once participants and live results arrive.':
    {
      es: 'Los kioscos de consulta de dorsal ya sirven solo con carreras. Las pantallas de resultados y los kioscos de consulta de carrera informan más cuando hay participantes y resultados en vivo.',
      pt: 'Os quiosques de consulta de número já são úteis apenas com corridas. As telas de resultados e os quiosques de consulta de corrida informam mais quando há participantes e resultados ao vivo.',
    },
  'Post-start tools': { es: 'Tras la salida', pt: 'Após a largada' },
  Analyze: { es: 'Analizar', pt: 'Analisar' },
  'Inspect split evolution and time behavior once passings start arriving, using the event segment visualizations.':
    {
      es: 'Examina la evolución de los parciales y de los tiempos en los gráficos de segmentos cuando empiecen a llegar pasadas.',
      pt: 'Examine a evolução das parciais e dos tempos nos gráficos de segmentos quando as passagens começarem a chegar.',
    },
  'Open analysis': { es: 'Abrir análisis', pt: 'Abrir análise' },
  'Choose a race to analyze': {
    es: 'Elige la carrera que quieres analizar',
    pt: 'Escolha a corrida a analisar',
  },
  'Analysis becomes most useful once the race has started or valid passings have been recorded.': {
    es: 'El análisis es más útil cuando la carrera ha empezado o hay pasadas válidas.',
    pt: 'A análise é mais útil quando a corrida já começou ou há passagens válidas.',
  },
  'Live map': { es: 'Mapa en vivo', pt: 'Mapa ao vivo' },
  'Predictive Tracking': { es: 'Seguimiento predictivo', pt: 'Rastreamento preditivo' },
  'Follow the leaders on the course map using predictive tracking once at least one classical race has a trackable mapped route.':
    {
      es: 'Sigue a los líderes en el mapa con el seguimiento predictivo cuando al menos una carrera clásica tenga un recorrido apto.',
      pt: 'Acompanhe os líderes no mapa com o rastreamento preditivo quando pelo menos uma corrida clássica tiver um percurso apto.',
    },
  'Open predictive tracking': { es: 'Abrir seguimiento predictivo', pt: 'Abrir rastreamento preditivo' },
  'Choose a race live map': {
    es: 'Elige el mapa en vivo de una carrera',
    pt: 'Escolha o mapa ao vivo de uma corrida',
  },
  'Predictive Tracking becomes available once at least one classical race has a predictive-tracking-ready course.':
    {
      es: 'El seguimiento predictivo está disponible cuando al menos una carrera clásica tiene un recorrido preparado para él.',
      pt: 'O rastreamento preditivo fica disponível quando pelo menos uma corrida clássica tem um percurso preparado para ele.',
    },
  'Results & Podiums': { es: 'Resultados y podios', pt: 'Resultados e pódios' },
  'Open the results panels to monitor classifications and podium-ready standings as the event progresses.': {
    es: 'Abre los paneles de resultados para seguir las clasificaciones y los podios a medida que avanza el evento.',
    pt: 'Abra os painéis de resultados para acompanhar as classificações e os pódios à medida que o evento avança.',
  },
  'Open results': { es: 'Abrir resultados', pt: 'Abrir resultados' },
  'Choose a race results view': {
    es: 'Elige los resultados de una carrera',
    pt: 'Escolha os resultados de uma corrida',
  },
  'Results and podiums are intended for the moment the race is live or has already received passings.': {
    es: 'Los resultados y los podios son para cuando la carrera está en marcha o ya ha recibido pasadas.',
    pt: 'Os resultados e os pódios são para quando a corrida está em andamento ou já recebeu passagens.',
  },
};
