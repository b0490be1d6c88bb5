/*
 * Supplies the Spanish and Portuguese wording for the device screens: status labels, reader and
 * sharing commands, confirmation questions, setup forms with their validation messages, and reader
 * connection and clock warnings. It is one plain object with no logic, so a lookup starts from a
 * key and ends at the wording for one language. Most keys are themselves the English sentence;
 * where the key is a code or differs from the wording to show, the entry carries its own en text.
 * The type import is erased on compilation, so loading this module pulls in nothing else at run
 * time.
 */
import type { Texts } from '../texts';

/**
 * Keys must match the caller's string exactly, case and punctuation included: more and More are
 * separate entries. Keep each {{name}} placeholder unchanged in every language. The count pair
 * holds the singular under the plain key and the plural under _plural, so 1 reads "1 timing device
 * is" and 3 reads "3 timing devices are". Messages that quote a label, such as Connect, In event
 * or In use, must change along with that label's translation. "Cloud devices are managed at" runs
 * on into "your account page"; Portuguese puts the preposition in the second piece, Spanish in the
 * first, so edit both together.
 */
export const texts: Texts = {
  'Not Set': { es: 'Sin definir', pt: 'Não definido' },
  'Configuration pending': { es: 'Configuración pendiente', pt: 'Configuração pendente' },
  Connecting: { es: 'Conectando', pt: 'Conectando' },
  'Pending sync': { es: 'Sincronización pendiente', pt: 'Sincronização pendente' },
  'Stand By': { es: 'En espera', pt: 'Em espera' },
  Listening: { es: 'Escuchando', pt: 'Escutando' },
  Online: { es: 'En línea', pt: 'On-line' },
  Reading: { es: 'Leyendo', pt: 'Lendo' },
  'Reader Error': { es: 'Error del lector', pt: 'Erro do leitor' },
  Unknown_Status: { en: 'Unknown Status', es: 'Estado desconocido', pt: 'Situação desconhecida' },
  Unknown_Device: { en: 'Unknown Device', es: 'Dispositivo desconocido', pt: 'Dispositivo desconhecido' },
  Backup: { es: 'Respaldo', pt: 'Backup' },
  'Antenna ports': { es: 'Puertos de antena', pt: 'Portas de antena' },
  Auto: { es: 'Automático', pt: 'Automático' },
  'Mux time': { es: 'Tiempo de multiplexado', pt: 'Tempo de multiplexação' },
  'Reader managed': { es: 'Lo gestiona el lector', pt: 'Gerenciado pelo leitor' },
  Voltage: { es: 'Tensión', pt: 'Tensão' },
  Charging: { es: 'Cargando', pt: 'Carregando' },
  Not_Charging: { en: 'Not Charging', es: 'No está cargando', pt: 'Não está carregando' },
  more: { es: 'más', pt: 'mais' },
  More: { es: 'Más', pt: 'Mais' },
  Invalid_Date: { en: 'Invalid Date', es: 'Fecha no válida', pt: 'Data inválida' },
  Shared: { es: 'Compartido', pt: 'Compartilhado' },
  'Shared out': { es: 'Cedido', pt: 'Cedido' },
  Reserved: { es: 'Reservado', pt: 'Reservado' },
  'Shared by': { es: 'Compartido por', pt: 'Compartilhado por' },
  'Shared expires': { es: 'El uso compartido caduca en', pt: 'O compartilhamento expira em' },
  'Shared by {{owner}}': { es: 'Compartido por {{owner}}', pt: 'Compartilhado por {{owner}}' },
  'Sharing expires in {{timeLeft}}': {
    es: 'El uso compartido caduca en {{timeLeft}}',
    pt: 'O compartilhamento expira em {{timeLeft}}',
  },
  Configure: { es: 'Configurar', pt: 'Configurar' },
  Connect: { es: 'Conectar', pt: 'Conectar' },
  Disconnect: { es: 'Desconectar', pt: 'Desconectar' },
  Sync_clock: { en: 'Sync Clock', es: 'Sincronizar reloj', pt: 'Sincronizar relógio' },
  Rewind: { es: 'Rebobinar', pt: 'Rebobinar' },
  'Rewinding...': { es: 'Rebobinando...', pt: 'Rebobinando...' },
  'Remove from race': { es: 'Quitar de la carrera', pt: 'Remover da corrida' },
  'Purge passings': { es: 'Purgar pasadas', pt: 'Limpar passagens' },
  'Device Spy': { es: 'Espía del dispositivo', pt: 'Espião do dispositivo' },
  'devices.start': { en: 'Start', es: 'Iniciar', pt: 'Iniciar' },
  Stop: { es: 'Detener', pt: 'Parar' },
  'Start reader 1': { es: 'Iniciar el lector 1', pt: 'Iniciar o leitor 1' },
  'Start reader 2': { es: 'Iniciar el lector 2', pt: 'Iniciar o leitor 2' },
  'Start both readers': { es: 'Iniciar ambos lectores', pt: 'Iniciar os dois leitores' },
  'Stop reader 1': { es: 'Detener el lector 1', pt: 'Parar o leitor 1' },
  'Stop reader 2': { es: 'Detener el lector 2', pt: 'Parar o leitor 2' },
  'Stop both readers': { es: 'Detener ambos lectores', pt: 'Parar os dois leitores' },
  Process: { es: 'Procesar', pt: 'Processar' },
  Process_passings: { en: 'Process passings', es: 'Procesar pasadas', pt: 'Processar passagens' },
  'Processing state unavailable': {
    es: 'Estado de procesamiento no disponible',
    pt: 'Estado de processamento indisponível',
  },
  'Complete device configuration first': {
    es: 'Completa primero la configuración del dispositivo',
    pt: 'Conclua primeiro a configuração do dispositivo',
  },
  INFO_COMMAND_NOT_AVAILABLE: {
    en: 'Command not available from Cloud',
    es: 'Comando no disponible desde la nube',
    pt: 'Comando indisponível pela nuvem',
  },
  INFO_REQUIRES_INTERNET: {
    en: 'This feature requires internet connection',
    es: 'Esta función necesita conexión a internet',
    pt: 'Este recurso requer conexão com a internet',
  },
  SUCCESS_COMMAND_SENT: {
    en: 'SUCCESS: Command sent to Drelix',
    es: 'Comando enviado a Drelix',
    pt: 'Comando enviado ao Drelix',
  },
  ERROR_COMMAND_SENT: {
    en: 'Error: Failed to send command to Drelix',
    es: 'Error: no se ha podido enviar el comando a Drelix',
    pt: 'Erro: não foi possível enviar o comando ao Drelix',
  },
  'Device configuration is pending. Set IP address and port first.': {
    es: 'La configuración del dispositivo está pendiente. Indica primero la dirección IP y el puerto.',
    pt: 'A configuração do dispositivo está pendente. Informe primeiro o endereço IP e a porta.',
  },
  'Local device status updated': {
    es: 'Estado del dispositivo local actualizado',
    pt: 'Situação do dispositivo local atualizada',
  },
  'Cloud device status updated': {
    es: 'Estado del dispositivo en la nube actualizado',
    pt: 'Situação do dispositivo na nuvem atualizada',
  },
  'Local device removed': { es: 'Dispositivo local quitado', pt: 'Dispositivo local removido' },
  'Cloud device removed': { es: 'Dispositivo en la nube quitado', pt: 'Dispositivo na nuvem removido' },
  'Backup file removed': { es: 'Archivo de respaldo quitado', pt: 'Arquivo de backup removido' },
  'Cloud device remove error': {
    es: 'Error al quitar el dispositivo en la nube',
    pt: 'Erro ao remover o dispositivo na nuvem',
  },
  'No passings found to rewind': {
    es: 'No hay pasadas que rebobinar',
    pt: 'Nenhuma passagem encontrada para rebobinar',
  },
  'Found {{passingsCount}} passings to rewind': {
    es: 'Se han encontrado {{passingsCount}} pasadas para rebobinar',
    pt: 'Foram encontradas {{passingsCount}} passagens para rebobinar',
  },
  'Rewind command sent': { es: 'Comando de rebobinado enviado', pt: 'Comando de rebobinar enviado' },
  'Remove the device from the event?': {
    es: '¿Quitar el dispositivo del evento?',
    pt: 'Remover o dispositivo do evento?',
  },
  'The passings captured by the device will not be removed. You can bind the device again anytime.': {
    es: 'Las pasadas registradas por el dispositivo no se eliminarán. Puedes volver a vincularlo cuando quieras.',
    pt: 'As passagens registradas pelo dispositivo não serão removidas. Você pode vinculá-lo novamente quando quiser.',
  },
  'Purge all passings from the device?': {
    es: '¿Purgar todas las pasadas del dispositivo?',
    pt: 'Limpar todas as passagens do dispositivo?',
  },
  'This purge operation cannot be undone. Are you sure you want to proceed?': {
    es: 'Esta purga no se puede deshacer. ¿Seguro que quieres continuar?',
    pt: 'Esta limpeza não pode ser desfeita. Tem certeza de que deseja continuar?',
  },
  'No devices assigned to the event': {
    es: 'No hay dispositivos asignados al evento',
    pt: 'Nenhum dispositivo atribuído ao evento',
  },
  'Add a timing device or Vistrel from the Devices menu to get started.': {
    es: 'Para empezar, añade un dispositivo de cronometraje o una Vistrel desde el menú Dispositivos.',
    pt: 'Para começar, adicione um dispositivo de cronometragem ou uma Vistrel pelo menu Dispositivos.',
  },
  'Monitor timing devices, cameras, and their assigned checkpoints': {
    es: 'Supervisa los dispositivos de cronometraje, las cámaras y sus puntos de control',
    pt: 'Acompanhe os dispositivos de cronometragem, as câmeras e seus pontos de controle',
  },
  'A timing device is a piece of hardware that sends passing information to the software. This passing information primarily contains: Identification of the participant and a Timestamp. In TVK, timing devices are assigned to specific checkpoints to track participant progress throughout the race.':
    {
      es: 'Un dispositivo de cronometraje es un equipo que envía pasadas al programa. Una pasada contiene sobre todo la identificación del participante y una hora. En TVK, los dispositivos se asignan a puntos de control para seguir el avance de los participantes durante la carrera.',
      pt: 'Um dispositivo de cronometragem é um equipamento que envia passagens ao programa. Uma passagem contém principalmente a identificação do participante e um horário. No TVK, os dispositivos são atribuídos a pontos de controle para acompanhar o progresso dos participantes durante a corrida.',
    },
  Assigned: { es: 'Asignados', pt: 'Atribuídos' },
  '{{count}} timing devices are currently processing passings': {
    en: '{{count}} timing device is currently processing passings',
    es: '{{count}} dispositivo de cronometraje está procesando pasadas',
    pt: '{{count}} dispositivo de cronometragem está processando passagens',
  },
  '{{count}} timing devices are currently processing passings_plural': {
    en: '{{count}} timing devices are currently processing passings',
    es: '{{count}} dispositivos de cronometraje están procesando pasadas',
    pt: '{{count}} dispositivos de cronometragem estão processando passagens',
  },
  'Timing online': { es: 'En línea', pt: 'On-line' },
  'Timing reading': { es: 'Leyendo', pt: 'Lendo' },
  'Initial date': { es: 'Fecha inicial', pt: 'Data inicial' },
  'Initial time': { es: 'Hora inicial', pt: 'Hora inicial' },
  'End date': { es: 'Fecha final', pt: 'Data final' },
  'devices.rewindEndTime': { en: 'End time', es: 'Hora final', pt: 'Hora final' },
  'The time difference between the selected timestamps exceeds 24 hours.': {
    es: 'Entre los dos momentos elegidos hay más de 24 horas.',
    pt: 'A diferença entre os horários escolhidos excede 24 horas.',
  },
  'Rewind passings': { es: 'Rebobinar pasadas', pt: 'Rebobinar passagens' },
  'Bring back and analyze previously recorded passings.': {
    es: 'Recupera y analiza pasadas registradas anteriormente.',
    pt: 'Recupere e analise passagens registradas anteriormente.',
  },
  'Reader brand and model is required': {
    es: 'La marca y el modelo del lector son obligatorios',
    pt: 'A marca e o modelo do leitor são obrigatórios',
  },
  'Use 0 or comma-separated antenna ports, for example 1,2': {
    es: 'Usa 0 o puertos de antena separados por comas, por ejemplo 1,2',
    pt: 'Use 0 ou portas de antena separadas por vírgulas, por exemplo 1,2',
  },
  'Mux time must be between 1 and 60000 milliseconds': {
    es: 'El tiempo de multiplexado debe estar entre 1 y 60000 milisegundos',
    pt: 'O tempo de multiplexação deve estar entre 1 e 60000 milissegundos',
  },
  'Invalid Ip address format': {
    es: 'Formato de dirección IP no válido',
    pt: 'Formato de endereço IP inválido',
  },
  'Invalid port number': { es: 'Número de puerto no válido', pt: 'Número de porta inválido' },
  'The device should have at least one assigned checkpoint': {
    es: 'El dispositivo debe tener al menos un punto de control asignado',
    pt: 'O dispositivo deve ter pelo menos um ponto de controle atribuído',
  },
  'Local device updated': { es: 'Dispositivo local actualizado', pt: 'Dispositivo local atualizado' },
  'Local device added': { es: 'Dispositivo local añadido', pt: 'Dispositivo local adicionado' },
  'Cloud device added': { es: 'Dispositivo en la nube añadido', pt: 'Dispositivo na nuvem adicionado' },
  'Local devices are physically connected to the timing computer, either via Ethernet, WiFi, or other methods, and communicate using TCP sockets.':
    {
      es: 'Los dispositivos locales están conectados al ordenador de cronometraje por Ethernet, WiFi u otros medios, y se comunican mediante sockets TCP.',
      pt: 'Os dispositivos locais são conectados ao computador de cronometragem por Ethernet, WiFi ou outros meios, e se comunicam por sockets TCP.',
    },
  'Cloud devices allow for flexible, remote connectivity, leveraging the cloud infrastructure to manage race timing data.':
    {
      es: 'Los dispositivos en la nube se conectan a distancia y de forma flexible, y envían los datos de cronometraje a través de la nube.',
      pt: 'Os dispositivos na nuvem se conectam a distância e de forma flexível, e enviam os dados de cronometragem pela nuvem.',
    },
  'Configure {{device_name}} device': {
    es: 'Configurar el dispositivo {{device_name}}',
    pt: 'Configurar o dispositivo {{device_name}}',
  },
  'Add {{device_name}} device': {
    es: 'Añadir el dispositivo {{device_name}}',
    pt: 'Adicionar o dispositivo {{device_name}}',
  },
  Beta: { es: 'Beta', pt: 'Beta' },
  SOON: { es: 'PRONTO', pt: 'EM BREVE' },
  'This can be configured later.': {
    es: 'Se puede configurar más tarde.',
    pt: 'Isto pode ser configurado depois.',
  },
  'Use this when you know the device, but you will configure its IP address and port later.': {
    es: 'Úsalo si ya conoces el dispositivo, pero configurarás su dirección IP y su puerto más tarde.',
    pt: 'Use quando já conhece o dispositivo, mas vai configurar o endereço IP e a porta depois.',
  },
  'Ip address': { es: 'Dirección IP', pt: 'Endereço IP' },
  'Port number': { es: 'Número de puerto', pt: 'Número da porta' },
  'Reader brand and model': { es: 'Marca y modelo del lector', pt: 'Marca e modelo do leitor' },
  'Select reader': { es: 'Selecciona un lector', pt: 'Selecione um leitor' },
  'Custom reader brand and model': {
    es: 'Otra marca y modelo de lector',
    pt: 'Outra marca e modelo de leitor',
  },
  'Use 0 for all antennas or comma-separated ports, e.g. 1,2': {
    es: 'Usa 0 para todas las antenas o puertos separados por comas, p. ej. 1,2',
    pt: 'Use 0 para todas as antenas ou portas separadas por vírgulas, p. ex. 1,2',
  },
  'Mux time (ms)': { es: 'Tiempo de multiplexado (ms)', pt: 'Tempo de multiplexação (ms)' },
  'When automatic antenna detection (0) is selected, mux time is handled by the reader': {
    es: 'Con la detección automática de antenas (0), el lector gestiona el tiempo de multiplexado',
    pt: 'Com a detecção automática de antenas (0), o leitor gerencia o tempo de multiplexação',
  },
  'Per-antenna dwell time': { es: 'Tiempo de lectura por antena', pt: 'Tempo de leitura por antena' },
  'Assign checkpoint/s': { es: 'Asignar puntos de control', pt: 'Atribuir pontos de controle' },
  'Select...': { es: 'Selecciona...', pt: 'Selecione...' },
  'In event': { es: 'En el evento', pt: 'No evento' },
  'In use': { es: 'En uso', pt: 'Em uso' },
  Available: { es: 'Disponible', pt: 'Disponível' },
  'Selected device is in use in this event (In event).': {
    es: 'El dispositivo seleccionado ya se usa en este evento (En el evento).',
    pt: 'O dispositivo selecionado já está em uso neste evento (No evento).',
  },
  'Selected device is reserved for sharing.': {
    es: 'El dispositivo seleccionado está reservado para compartir.',
    pt: 'O dispositivo selecionado está reservado para compartilhamento.',
  },
  'Selected device is currently shared with another account.': {
    es: 'El dispositivo seleccionado está compartido con otra cuenta.',
    pt: 'O dispositivo selecionado está compartilhado com outra conta.',
  },
  'Selected device is in use in another event (In use).': {
    es: 'El dispositivo seleccionado se usa en otro evento (En uso).',
    pt: 'O dispositivo selecionado está em uso em outro evento (Em uso).',
  },
  'Local devices are only available in Windows & Mac apps': {
    es: 'Los dispositivos locales solo están disponibles en las aplicaciones para Windows y Mac',
    pt: 'Os dispositivos locais só estão disponíveis nos aplicativos para Windows e Mac',
  },
  'Add your first cloud device at': {
    es: 'Añade tu primer dispositivo en la nube en',
    pt: 'Adicione seu primeiro dispositivo na nuvem',
  },
  'Cloud devices are managed at': {
    es: 'Los dispositivos en la nube se gestionan en',
    pt: 'Os dispositivos na nuvem são gerenciados',
  },
  'your account page': { es: 'la página de tu cuenta', pt: 'na página da sua conta' },
  'Cloud devices': { es: 'Dispositivos en la nube', pt: 'Dispositivos na nuvem' },
  'Local devices': { es: 'Dispositivos locales', pt: 'Dispositivos locais' },
  'Device Spy recording started': { es: 'Grabación del espía iniciada', pt: 'Gravação do espião iniciada' },
  'Device Spy recording stopped': { es: 'Grabación del espía detenida', pt: 'Gravação do espião encerrada' },
  'Device Spy recording is not available': {
    es: 'La grabación del espía no está disponible',
    pt: 'A gravação do espião não está disponível',
  },
  'OPEN IN FINDER': { es: 'MOSTRAR EN LA CARPETA', pt: 'MOSTRAR NA PASTA' },
  Record: { es: 'Grabar', pt: 'Gravar' },
  'Waiting for device traffic...': {
    es: 'Esperando tráfico del dispositivo...',
    pt: 'Aguardando tráfego do dispositivo...',
  },
  'Switch Device Spy session?': { es: '¿Cambiar la sesión del espía?', pt: 'Trocar a sessão do espião?' },
  'Recording is active for {{currentDevice}}. Switching Device Spy will stop the current recording and move the live console to {{nextDevice}}.':
    {
      es: 'Se está grabando {{currentDevice}}. Al cambiar, se detendrá la grabación y la consola pasará a {{nextDevice}}.',
      pt: '{{currentDevice}} está sendo gravado. Ao trocar, a gravação será encerrada e o console passará para {{nextDevice}}.',
    },
  'Switch device': { es: 'Cambiar de dispositivo', pt: 'Trocar de dispositivo' },
  'No device responds at the address of the reader.': {
    es: 'Nada responde en la dirección del lector.',
    pt: 'Nada responde no endereço do leitor.',
  },
  'The reader does not connect to this computer.': {
    es: 'El lector no se conecta a este ordenador.',
    pt: 'O leitor não se conecta a este computador.',
  },
  'Another event is using this reader and receives its readings. To use it here, choose Connect.': {
    es: 'Otro evento está usando este lector y recibe sus lecturas. Para cronometrar aquí con él, elige Conectar.',
    pt: 'Outro evento está usando este leitor e recebe as leituras dele. Para cronometrar aqui com ele, escolha Conectar.',
  },
  'The connection to the reader was lost.': {
    es: 'Se ha perdido la conexión con el lector.',
    pt: 'A conexão com o leitor foi perdida.',
  },
  'The port cannot be opened. Another program may be using it.': {
    es: 'No se puede abrir el puerto. Puede que otro programa lo esté usando.',
    pt: 'Não é possível abrir a porta. Outro programa pode estar usando-a.',
  },
  'The device is connected, but does not report its status.': {
    es: 'El dispositivo está conectado, pero no informa de su estado.',
    pt: 'O dispositivo está conectado, mas não informa sua situação.',
  },
  'The device does not speak the reader protocol of TVK.': {
    es: 'El dispositivo no habla el protocolo de lectores de TVK.',
    pt: 'O dispositivo não fala o protocolo de leitores do TVK.',
  },
  'Two addresses connect as this reader: "{{name}}". Only the first is accepted. If the second is the right one, choose Connect.':
    {
      es: 'Dos direcciones se conectan como este lector: "{{name}}". Solo se admite la primera. Si el lector es la segunda, elige Conectar.',
      pt: 'Dois endereços se conectam como este leitor: "{{name}}". Só o primeiro é aceito. Se o leitor for o segundo, escolha Conectar.',
    },
  'Another address connects as this reader: "{{name}}". If the reader has a new address, choose Connect.': {
    es: 'Otra dirección se conecta como este lector: "{{name}}". Si el lector tiene una dirección nueva, elige Conectar.',
    pt: 'Outro endereço se conecta como este leitor: "{{name}}". Se o leitor tiver um novo endereço, escolha Conectar.',
  },
  'The reader is back, but it is not reading. TVK is starting it.': {
    es: 'El lector ha vuelto, pero no lee. TVK lo está iniciando.',
    pt: 'O leitor voltou, mas não lê. O TVK está iniciando-o.',
  },
  'Participants who have passed since {{time}} may be missing.': {
    es: 'Puede que falten participantes que pasaron desde las {{time}}.',
    pt: 'Participantes que passaram desde as {{time}} podem estar faltando.',
  },
  'Some readings have an invalid chip or time and cannot be used.': {
    es: 'Algunas lecturas no se pueden usar: el chip o la hora no son válidos.',
    pt: 'Algumas leituras não podem ser usadas: o chip ou a hora não são válidos.',
  },
  "The reader's clock is {{time}} ahead of this computer's.": {
    es: 'El reloj del lector está adelantado {{time}} respecto al de este ordenador.',
    pt: 'O relógio do leitor está {{time}} adiantado em relação ao deste computador.',
  },
  "The reader's clock is {{time}} behind this computer's.": {
    es: 'El reloj del lector está atrasado {{time}} respecto al de este ordenador.',
    pt: 'O relógio do leitor está {{time}} atrasado em relação ao deste computador.',
  },
  'The clock of "{{name}}" was {{time}} ahead of this computer\'s until it was set.': {
    es: 'El reloj de "{{name}}" estaba adelantado {{time}} respecto al de este ordenador hasta que se ajustó.',
    pt: 'O relógio de "{{name}}" estava {{time}} adiantado em relação ao deste computador até ser ajustado.',
  },
  'The clock of "{{name}}" was {{time}} behind this computer\'s until it was set.': {
    es: 'El reloj de "{{name}}" estaba atrasado {{time}} respecto al de este ordenador hasta que se ajustó.',
    pt: 'O relógio de "{{name}}" estava {{time}} atrasado em relação ao deste computador até ser ajustado.',
  },
  'Readings since {{time}} are fetched when the connection is back.': {
    es: 'Las lecturas desde las {{time}} se recuperarán cuando vuelva la conexión.',
    pt: 'As leituras desde as {{time}} serão buscadas quando a conexão voltar.',
  },
  'Readings cannot be stored. The disk may be full.': {
    es: 'No se pueden guardar las lecturas. Puede que el disco esté lleno.',
    pt: 'Não é possível salvar as leituras. O disco pode estar cheio.',
  },
};
