import type { Texts } from '../texts';

/** Texts for the event dashboard, the views of a checkpoint, the race clocks and the simulator. */
export const texts: Texts = {
  Crossings: { es: 'Pasadas', pt: 'Passagens' },
  'Reset checkpoint': { es: 'Reiniciar punto de control', pt: 'Reiniciar ponto de controle' },
  'Reset checkpoint?': { es: '¿Reiniciar el punto de control?', pt: 'Reiniciar o ponto de controle?' },
  'This deletes all passings for this checkpoint and restores affected participant statuses from their remaining passings.':
    {
      es: 'Esto elimina todas las pasadas de este punto de control y restaura el estado de los participantes afectados según sus pasadas restantes.',
      pt: 'Isto exclui todas as passagens deste ponto de controle e restaura a situação dos participantes afetados a partir das passagens restantes.',
    },
  'Disable checkpoint processing before resetting it': {
    es: 'Cierra el punto de control antes de reiniciarlo',
    pt: 'Feche o ponto de controle antes de reiniciá-lo',
  },
  'Unable to reset checkpoint': {
    es: 'No se pudo reiniciar el punto de control',
    pt: 'Não foi possível reiniciar o ponto de controle',
  },
  'Split progress by checkpoint': {
    es: 'Progreso por punto de control',
    pt: 'Progresso por ponto de controle',
  },
  'Loading split progress...': {
    es: 'Cargando el progreso de los parciales...',
    pt: 'Carregando o progresso das parciais...',
  },
  'Devices contribution': { es: 'Aporte de los dispositivos', pt: 'Contribuição dos dispositivos' },
  'Loading devices contribution...': {
    es: 'Cargando el aporte de los dispositivos...',
    pt: 'Carregando a contribuição dos dispositivos...',
  },
  'No device contribution available': {
    es: 'No hay aportes de dispositivos',
    pt: 'Não há contribuição de dispositivos',
  },
  'Passings composition': { es: 'Composición de las pasadas', pt: 'Composição das passagens' },
  'Loading passings composition...': {
    es: 'Cargando la composición de las pasadas...',
    pt: 'Carregando a composição das passagens...',
  },
  'No passings available': { es: 'No hay pasadas', pt: 'Não há passagens' },
  Source: { es: 'Origen', pt: 'Origem' },
  PASSINGS_DELETED_SUCCESS: {
    en: 'Passings deleted successfully.',
    es: 'Pasadas eliminadas correctamente.',
    pt: 'Passagens excluídas com sucesso.',
  },
  'Unable to refresh passings. Showing the last loaded page.': {
    es: 'No se pudieron actualizar las pasadas. Se muestra la última página cargada.',
    pt: 'Não foi possível atualizar as passagens. Exibindo a última página carregada.',
  },
  'Unable to load passings.': {
    es: 'No se pudieron cargar las pasadas.',
    pt: 'Não foi possível carregar as passagens.',
  },
  'The event statistics could not be loaded.': {
    es: 'No se pudieron cargar las cifras del evento.',
    pt: 'Não foi possível carregar os números do evento.',
  },
  'Refreshing passings': { es: 'Actualizando pasadas', pt: 'Atualizando passagens' },
  'Delete selected passings?': {
    es: '¿Eliminar las pasadas seleccionadas?',
    pt: 'Excluir as passagens selecionadas?',
  },
  'You can exclude passings by changing their status in the participant edit view. The delete operation cannot be undone. Are you sure you want to proceed?':
    {
      es: 'Puedes excluir pasadas cambiando su estado en la vista del participante. La eliminación no se puede deshacer. ¿Quieres continuar?',
      pt: 'Você pode desconsiderar passagens alterando a situação delas na tela do participante. A exclusão não pode ser desfeita. Deseja continuar?',
    },
  'Checkpoint passings report': {
    es: 'Informe de pasadas del punto de control',
    pt: 'Relatório de passagens do ponto de controle',
  },
  'Event passings report': { es: 'Informe de pasadas del evento', pt: 'Relatório de passagens do evento' },
  'Operational overview across passings, races, and checkpoints': {
    es: 'Vista general de pasadas, carreras y puntos de control',
    pt: 'Visão geral de passagens, corridas e pontos de controle',
  },
  'Monitor the live status of the event, review recent passings, and spot operational issues across races and checkpoints.':
    {
      es: 'Sigue el evento en vivo, revisa las últimas pasadas y detecta problemas en carreras y puntos de control.',
      pt: 'Acompanhe o evento ao vivo, revise as últimas passagens e identifique problemas em corridas e pontos de controle.',
    },
  'Loading races progress...': {
    es: 'Cargando el progreso de las carreras...',
    pt: 'Carregando o progresso das corridas...',
  },
  'Reset closed races': { es: 'Reiniciar las carreras cerradas', pt: 'Reiniciar as corridas fechadas' },
  'Reset closed races?': { es: '¿Reiniciar las carreras cerradas?', pt: 'Reiniciar as corridas fechadas?' },
  'This will reset every race that is currently closed, clearing their passings and start state. This action cannot be undone.':
    {
      es: 'Esto reinicia todas las carreras cerradas y borra sus pasadas y su hora de salida. No se puede deshacer.',
      pt: 'Isto reinicia todas as corridas fechadas e apaga suas passagens e sua largada. Não é possível desfazer.',
    },
  'Closed races reset successfully': {
    es: 'Carreras cerradas reiniciadas',
    pt: 'Corridas fechadas reiniciadas',
  },
  'Unable to reset closed races': {
    es: 'No se pudieron reiniciar las carreras cerradas',
    pt: 'Não foi possível reiniciar as corridas fechadas',
  },
  'No races processing passings': {
    es: 'Ninguna carrera procesa pasadas',
    pt: 'Nenhuma corrida processa passagens',
  },
  'Unnamed race': { es: 'Carrera sin nombre', pt: 'Corrida sem nome' },
  OT: { es: 'TE', pt: 'TE' },
  'Showing simulated race time': {
    es: 'Se muestra el tiempo de carrera simulado',
    pt: 'Exibindo o tempo de corrida simulado',
  },
  'Race is not processing passings': {
    es: 'La carrera no procesa pasadas',
    pt: 'A corrida não processa passagens',
  },
  'Time remaining until the race starts': {
    es: 'Tiempo que falta para la salida',
    pt: 'Tempo que falta para a largada',
  },
  'Remaining time before the time trial limit': {
    es: 'Tiempo que falta para el límite',
    pt: 'Tempo que falta para o limite',
  },
  'Countdown paused during a race pause': {
    es: 'Cuenta regresiva detenida por una pausa de la carrera',
    pt: 'Contagem regressiva parada por uma pausa da corrida',
  },
  'Overtime paused during a race pause': {
    es: 'Tiempo extra detenido por una pausa de la carrera',
    pt: 'Tempo extra parado por uma pausa da corrida',
  },
  'Time elapsed since the time trial limit': {
    es: 'Tiempo transcurrido desde el límite',
    pt: 'Tempo decorrido desde o limite',
  },
  'Time elapsed since the race started': {
    es: 'Tiempo transcurrido desde la salida',
    pt: 'Tempo decorrido desde a largada',
  },
  Idle: { es: 'Inactiva', pt: 'Inativa' },
  'Simulation running': { es: 'Simulación en curso', pt: 'Simulação em curso' },
  'Simulation paused': { es: 'Simulación en pausa', pt: 'Simulação pausada' },
  'Simulation completed': { es: 'Simulación completada', pt: 'Simulação concluída' },
  'Simulation cancelled': { es: 'Simulación cancelada', pt: 'Simulação cancelada' },
  'Simulation failed': { es: 'Simulación fallida', pt: 'Simulação falhou' },
  'Paused at {{count}} of {{total}} passings': {
    es: 'En pausa en {{count}} de {{total}} pasadas',
    pt: 'Pausada em {{count}} de {{total}} passagens',
  },
  'Processed {{count}} of {{total}} passings': {
    es: 'Procesadas {{count}} de {{total}} pasadas',
    pt: 'Processadas {{count}} de {{total}} passagens',
  },
  'Cancelled at {{count}} of {{total}} passings': {
    es: 'Cancelada en {{count}} de {{total}} pasadas',
    pt: 'Cancelada em {{count}} de {{total}} passagens',
  },
  'Enqueued {{count}} of {{total}} passings': {
    es: 'Enviadas {{count}} de {{total}} pasadas',
    pt: 'Enviadas {{count}} de {{total}} passagens',
  },
  'Race span: {{minutes}} min': {
    es: 'Duración de la carrera: {{minutes}} min',
    pt: 'Duração da corrida: {{minutes}} min',
  },
  'Ready to simulate': { es: 'Listo para simular', pt: 'Pronto para simular' },
  'Select races and press start': {
    es: 'Elige las carreras y pulsa Iniciar',
    pt: 'Escolha as corridas e pressione Iniciar',
  },
  'Waiting for first simulated passing…': {
    es: 'Esperando la primera pasada simulada…',
    pt: 'Aguardando a primeira passagem simulada…',
  },
  'Simulation scope': { es: 'Alcance de la simulación', pt: 'Alcance da simulação' },
  'Choose the races that will receive simulated passings.': {
    es: 'Elige las carreras que recibirán pasadas simuladas.',
    pt: 'Escolha as corridas que receberão passagens simuladas.',
  },
  'Participants & speed': { es: 'Participantes y velocidad', pt: 'Participantes e velocidade' },
  'Limit the simulation to a subset of participants and adjust the playback speed.': {
    es: 'Limita la simulación a una parte de los participantes y ajusta su velocidad.',
    pt: 'Limite a simulação a uma parte dos participantes e ajuste a velocidade.',
  },
  'Participant subset': { es: 'Participantes simulados', pt: 'Participantes simulados' },
  'Simulation speed': { es: 'Velocidad', pt: 'Velocidade' },
  'Missing read simulation': { es: 'Lecturas perdidas', pt: 'Leituras perdidas' },
  'Simulate missed reads by dropping a percentage of generated passings.': {
    es: 'Simula lecturas perdidas descartando un porcentaje de las pasadas generadas.',
    pt: 'Simule leituras perdidas descartando uma porcentagem das passagens geradas.',
  },
  'No races selected': { es: 'Ninguna carrera elegida', pt: 'Nenhuma corrida escolhida' },
  'No races available for this event': {
    es: 'Este evento no tiene carreras',
    pt: 'Este evento não tem corridas',
  },
  'raceSimulation.errors.selectRace': {
    en: 'Select at least one race to simulate.',
    es: 'Elige al menos una carrera para simular.',
    pt: 'Escolha ao menos uma corrida para simular.',
  },
  'Select races': { es: 'Elegir carreras', pt: 'Escolher corridas' },
  'Search races…': { es: 'Buscar carreras…', pt: 'Buscar corridas…' },
  'Select…': { es: 'Elegir…', pt: 'Escolher…' },
  'Race simulation feature is available for Windows and Mac apps.': {
    es: 'La simulación de carreras está disponible en las aplicaciones para Windows y Mac.',
    pt: 'A simulação de corridas está disponível nos aplicativos para Windows e Mac.',
  },
  'Download now and start simulating your races!': {
    es: '¡Descárgala y empieza a simular tus carreras!',
    pt: 'Baixe agora e comece a simular suas corridas!',
  },
  'Simulate passings for the selected races. Adjust the participant subset, simulation speed and missing reads %. You can pause/cancel the simulation anytime.':
    {
      es: 'Simula pasadas para las carreras elegidas. Ajusta los participantes, la velocidad y el % de lecturas perdidas. Puedes pausar o cancelar en cualquier momento.',
      pt: 'Simule passagens para as corridas escolhidas. Ajuste os participantes, a velocidade e a % de leituras perdidas. Você pode pausar ou cancelar a qualquer momento.',
    },
  'Finish or cancel the simulation to close': {
    es: 'Termina o cancela la simulación para cerrar',
    pt: 'Termine ou cancele a simulação para fechar',
  },
  'Resets this dialog, and deletes the passings, start times and statuses of the races that were simulated last.':
    {
      es: 'Reinicia este diálogo y elimina las pasadas, horas de salida y estados de las últimas carreras simuladas.',
      pt: 'Reinicia este diálogo e exclui as passagens, largadas e situações das últimas corridas simuladas.',
    },
  'Simulate in a race with real passings?': {
    es: '¿Simular en una carrera con pasadas reales?',
    pt: 'Simular em uma corrida com passagens reais?',
  },
  'Simulated passings change the results of real participants. Real passings in the selected races: {{count}}':
    {
      es: 'Las pasadas simuladas cambian los resultados de los participantes a los que pertenecen. Pasadas reales en las carreras elegidas: {{count}}',
      pt: 'As passagens simuladas mudam os resultados dos participantes a quem pertencem. Passagens reais nas corridas escolhidas: {{count}}',
    },
  'Delete real passings too?': {
    es: '¿Eliminar también las pasadas reales?',
    pt: 'Excluir também as passagens reais?',
  },
  'The simulated races also have real passings, which are deleted too: {{count}}': {
    es: 'Las carreras simuladas también tienen pasadas reales, que también se eliminan: {{count}}',
    pt: 'As corridas simuladas também têm passagens reais, que também são excluídas: {{count}}',
  },
  'simulation.start': { en: 'Start', es: 'Iniciar', pt: 'Iniciar' },
  Resume: { es: 'Reanudar', pt: 'Retomar' },
};
