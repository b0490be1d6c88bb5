/*
 * Supplies Spanish and Portuguese wording for the segment, time and lap visualizations, including
 * their loading, empty and error messages. Most entries use the full English sentence as the key,
 * so the key serves both as identifier and as English text. Two dotted keys, used for chart
 * labels, are not readable English and therefore carry an en field as well. The data is a constant
 * object with no logic: a caller's string has to equal a key character for character to reach its
 * translations.
 */
import type { Texts } from '../texts';

/**
 * Editing an English key is a rename, so the string used by its callers must change with it;
 * rewording es or pt is not. Exact matching covers punctuation: "Loading segments…" uses the
 * single ellipsis character, and "participant’s" in the Race-Segment text has a curly apostrophe
 * while "participants'" in the Time Visualization text has a straight one. The two long segment
 * definitions differ in "can be used" and "is used", and the second adds a call to create a race
 * order segment. Placeholder names must stay identical in every language: segment "Bike" and time
 * "12:30" turn "{{segment}}: {{time}}" into "Bike: 12:30".
 */
export const texts: Texts = {
  'No participants match the search': {
    es: 'Ningún participante coincide con la búsqueda',
    pt: 'Nenhum participante corresponde à busca',
  },
  'No participants match the selected demographics filter': {
    es: 'Ningún participante coincide con el filtro demográfico seleccionado',
    pt: 'Nenhum participante corresponde ao filtro demográfico selecionado',
  },
  'Stacked View': { es: 'Vista apilada', pt: 'Vista empilhada' },
  'Grouped View': { es: 'Vista agrupada', pt: 'Vista agrupada' },
  'Bar Chart View': { es: 'Vista de gráfico de barras', pt: 'Vista de gráfico de barras' },
  'Loading participants…': { es: 'Cargando participantes…', pt: 'Carregando participantes…' },
  'Time (minutes)': { es: 'Tiempo (minutos)', pt: 'Tempo (minutos)' },
  'Unable to load segments': {
    es: 'No se pudieron cargar los segmentos',
    pt: 'Não foi possível carregar os segmentos',
  },
  'Loading segments…': { es: 'Cargando segmentos…', pt: 'Carregando segmentos…' },
  'A segment is defined as the time difference between two checkpoints, which can be used to determine rankings, track progress, and create meaningful statistics for the event. Segments are vital in race classification and play a significant role in ensuring accurate results':
    {
      es: 'Un segmento es la diferencia de tiempo entre dos puntos de control, y puede servir para establecer clasificaciones, seguir el progreso y obtener estadísticas útiles del evento. Los segmentos son esenciales para clasificar una carrera y para que los resultados sean exactos',
      pt: 'Um segmento é a diferença de tempo entre dois pontos de controle, e pode servir para definir classificações, acompanhar o progresso e obter estatísticas úteis do evento. Os segmentos são essenciais para classificar uma corrida e para que os resultados sejam exatos',
    },
  'A segment is defined as the time difference between two checkpoints, which is used to determine rankings, track progress, and create meaningful statistics for the event. Segments are vital in race classification and play a significant role in ensuring accurate results. Create a race order segment for this race to calculate results.':
    {
      es: 'Un segmento es la diferencia de tiempo entre dos puntos de control, y sirve para establecer clasificaciones, seguir el progreso y obtener estadísticas útiles del evento. Los segmentos son esenciales para clasificar una carrera y para que los resultados sean exactos. Crea un segmento de clasificación para calcular los resultados de esta carrera.',
      pt: 'Um segmento é a diferença de tempo entre dois pontos de controle, e serve para definir classificações, acompanhar o progresso e obter estatísticas úteis do evento. Os segmentos são essenciais para classificar uma corrida e para que os resultados sejam exatos. Crie um segmento de classificação para calcular os resultados desta corrida.',
    },
  'Loaded participants': { es: 'Participantes cargados', pt: 'Participantes carregados' },
  'Grid View': { es: 'Vista de tabla', pt: 'Vista de tabela' },
  'Laps visualization': { es: 'Visualización de vueltas', pt: 'Visualização de voltas' },
  'Review lap-by-lap gaps, intervals, and split consistency': {
    es: 'Revisa diferencias, intervalos y regularidad vuelta a vuelta',
    pt: 'Revise diferenças, intervalos e regularidade volta a volta',
  },
  'The Laps Visualization feature lets you review lap-by-lap performance, showing cumulative gaps, intervals, and sector splits for each participant. It is ideal to confirm lap closures and spot inconsistencies in time trial races.':
    {
      es: 'La visualización de vueltas muestra el rendimiento vuelta a vuelta, con las diferencias acumuladas, los intervalos y los parciales por sector de cada participante. Es ideal para confirmar el cierre de las vueltas y detectar incoherencias en carreras contrarreloj.',
      pt: 'A visualização de voltas mostra o desempenho volta a volta, com as diferenças acumuladas, os intervalos e as parciais por setor de cada participante. É ideal para confirmar o fechamento das voltas e encontrar incoerências em corridas contrarrelógio.',
    },
  Rows: { es: 'Filas', pt: 'Linhas' },
  'Time visualization': { es: 'Visualización de tiempos', pt: 'Visualização de tempos' },
  'Compare segment progress and detect timing anomalies': {
    es: 'Compara el progreso por segmentos y detecta anomalías de cronometraje',
    pt: 'Compare o progresso por segmento e detecte anomalias de cronometragem',
  },
  "The Time Visualization feature allows you to see the time representation of each race segment graphically, providing a clear overview of participants' progress. This tool uses a bar graph, with distinct colors representing different race segments for each competitor, making it an excellent resource for spotting discrepancies such as missed laps or incorrect times":
    {
      es: 'La visualización de tiempos representa gráficamente el tiempo de cada segmento y da una visión clara del progreso de los participantes. Cada competidor tiene una barra con un color por segmento, lo que permite detectar discrepancias como vueltas perdidas o tiempos incorrectos',
      pt: 'A visualização de tempos representa graficamente o tempo de cada segmento e dá uma visão clara do progresso dos participantes. Cada competidor tem uma barra com uma cor por segmento, o que permite encontrar discrepâncias como voltas perdidas ou tempos incorretos',
    },
  'Not defined': { es: 'Sin definir', pt: 'Não definido' },
  'Override segments': { es: 'Segmentos propios de grupos', pt: 'Segmentos próprios de grupos' },
  'timeChart.status': { en: '[{{status}}]', es: '[{{status}}]', pt: '[{{status}}]' },
  'timeChart.segmentLine': {
    en: '{{segment}}: {{time}}',
    es: '{{segment}}: {{time}}',
    pt: '{{segment}}: {{time}}',
  },
  'All segments': { es: 'Todos los segmentos', pt: 'Todos os segmentos' },
  'No passings recorded for this race': {
    es: 'No hay pasadas registradas en esta carrera',
    pt: 'Não há passagens registradas nesta corrida',
  },
  'Send passings to start visualizing the timing data': {
    es: 'Envía pasadas para empezar a ver los tiempos',
    pt: 'Envie passagens para começar a ver os tempos',
  },
  'Enable at least one segment label to display the chart': {
    es: 'Activa al menos un segmento para ver el gráfico',
    pt: 'Ative pelo menos um segmento para ver o gráfico',
  },
  'Lap report': { es: 'Informe de vueltas', pt: 'Relatório de voltas' },
  'Unable to load lap visualization': {
    es: 'No se pudo cargar la visualización de vueltas',
    pt: 'Não foi possível carregar a visualização de voltas',
  },
  'Verify the network connection and try again.': {
    es: 'Comprueba la conexión de red e inténtalo de nuevo.',
    pt: 'Verifique a conexão de rede e tente novamente.',
  },
  'No laps recorded for this race': {
    es: 'No hay vueltas registradas en esta carrera',
    pt: 'Não há voltas registradas nesta corrida',
  },
  'Send passings or close laps to start visualizing lap timings.': {
    es: 'Envía pasadas o cierra vueltas para empezar a ver sus tiempos.',
    pt: 'Envie passagens ou feche voltas para começar a ver os tempos delas.',
  },
  'Enable at least one lap label to display the chart': {
    es: 'Activa al menos una vuelta para ver el gráfico',
    pt: 'Ative pelo menos uma volta para ver o gráfico',
  },
  'Refreshing segment data': {
    es: 'Actualizando los datos del segmento',
    pt: 'Atualizando os dados do segmento',
  },
  'Review lap split results, gaps, and progression for this segment': {
    es: 'Revisa los parciales, las diferencias y la progresión en este segmento',
    pt: 'Revise as parciais, as diferenças e a progressão neste segmento',
  },
  'Inspect times, rankings, and progression for this part of the race': {
    es: 'Consulta tiempos, posiciones y progresión en esta parte de la carrera',
    pt: 'Consulte tempos, posições e progressão nesta parte da corrida',
  },
  'The Race-Segment View provides detailed insight into each participant’s performance within a specific segment of the race. This view is particularly important in multi-sport events, such as duathlons or triathlons, where performance can vary significantly across different segments':
    {
      es: 'La vista de segmento detalla el rendimiento de cada participante en un segmento concreto de la carrera. Es especialmente importante en eventos multideporte, como duatlones o triatlones, donde el rendimiento puede variar mucho de un segmento a otro',
      pt: 'A vista de segmento detalha o desempenho de cada participante em um segmento específico da corrida. É especialmente importante em eventos multiesportivos, como duatlos ou triatlos, em que o desempenho pode variar muito de um segmento para outro',
    },
  Classification: { es: 'Clasificación', pt: 'Classificação' },
  'This segment is used to determine the race classification order.': {
    es: 'Este segmento determina el orden de clasificación de la carrera.',
    pt: 'Este segmento determina a ordem de classificação da corrida.',
  },
  'Group override': { es: 'Clasifica a los grupos', pt: 'Classifica os grupos' },
  '{{groups}} group rankings use this segment as race order segment': {
    es: 'Los grupos {{groups}} usan este segmento como segmento de clasificación',
    pt: 'Os grupos {{groups}} usam este segmento como segmento de classificação',
  },
};
