/*
 * Supplies the Spanish and Portuguese wording for race results: podium filters and their widget,
 * finisher counts, the competitiveness figures, publishing to the cloud and the empty or failed
 * states. It is a single constant table with no logic, so data goes one way: a caller looks up a
 * key and takes the string for its language. Most keys are the English sentence itself, which is
 * why their entries hold just es and pt. Keys that are identifiers rather than sentences, such as
 * FailedToSavePodiumSettings, carry an en string too. The type-only import is erased on
 * compilation, so this table loads nothing from '../texts' at run time.
 */
import type { Texts } from '../texts';

/**
 * Keys must match the caller's string character for character, including case and the
 * single-character ellipsis in 'Loading results…'; rewording English at one end alone makes the
 * lookup miss. Names inside {{ }} are part of the contract and stay untranslated, though they may
 * move: '{{scope}} {{group}} podium only' puts both in brackets in Spanish and Portuguese. With
 * available 6 and filled 4, the podium count reads "6 podios disponibles, 4 completos". Minimum
 * finisher numbers arrive as {{count}}, so a changed threshold needs no new text. 'Ranking
 * segment' and the race order segment message share one translated term, "Segmento de
 * clasificación".
 */
export const texts: Texts = {
  NONE: { es: 'NINGUNO', pt: 'NENHUM' },
  'Podium filled': { es: 'Podio completo', pt: 'Pódio completo' },
  'Gender winners excluded from age group podiums': {
    es: 'Ganadores por sexo excluidos de los podios por grupo de edad',
    pt: 'Vencedores por sexo excluídos dos pódios por faixa etária',
  },
  Filled: { es: 'Completos', pt: 'Completos' },
  'Ranking segment': { es: 'Segmento de clasificación', pt: 'Segmento de classificação' },
  'Expand podiums widget': { es: 'Desplegar los podios', pt: 'Expandir os pódios' },
  'Collapse podiums widget': { es: 'Plegar los podios', pt: 'Recolher os pódios' },
  'No finishers': { es: 'Nadie ha llegado', pt: 'Nenhum concluinte' },
  Top: { es: 'Top', pt: 'Top' },
  'Exclude winners from age group podiums': {
    es: 'Excluir a los ganadores de los podios por grupo de edad',
    pt: 'Excluir os vencedores dos pódios por faixa etária',
  },
  'No finishers to show for this podium': {
    es: 'Nadie ha llegado aún para este podio',
    pt: 'Não há concluintes para este pódio',
  },
  '{{scope}} {{group}} podium only': {
    es: 'Solo este podio ({{scope}}: {{group}})',
    pt: 'Somente este pódio ({{scope}}: {{group}})',
  },
  'Current {{scope}} podium only': {
    es: 'Solo el podio actual por {{scope}}',
    pt: 'Somente o pódio atual por {{scope}}',
  },
  'Overall podium only': { es: 'Solo el podio general', pt: 'Somente o pódio geral' },
  'All podiums': { es: 'Todos los podios', pt: 'Todos os pódios' },
  'All {{scope}} podiums': { es: 'Todos los podios ({{scope}})', pt: 'Todos os pódios ({{scope}})' },
  'Only filled podium': { es: 'Solo el podio completo', pt: 'Somente o pódio completo' },
  'Only filled {{scope}} podiums': {
    es: 'Solo los podios completos ({{scope}})',
    pt: 'Somente os pódios completos ({{scope}})',
  },
  'No finishers to show': { es: 'Nadie ha llegado aún', pt: 'Não há concluintes' },
  'Refreshing results': { es: 'Actualizando los resultados', pt: 'Atualizando os resultados' },
  FailedToSavePodiumSettings: {
    en: 'The podium settings could not be saved.',
    es: 'No se pudo guardar la configuración de los podios.',
    pt: 'Não foi possível salvar as configurações dos pódios.',
  },
  FailedMakeResultsPublication: {
    en: 'The results could not be published.',
    es: 'No se pudieron publicar los resultados.',
    pt: 'Não foi possível publicar os resultados.',
  },
  'Loading results…': { es: 'Cargando resultados…', pt: 'Carregando resultados…' },
  'No race order segment defined for this race': {
    es: 'Esta carrera no tiene segmento de clasificación',
    pt: 'Esta corrida não tem segmento de classificação',
  },
  'Calculated rankings, podiums, and classified results': {
    es: 'Clasificaciones, podios y resultados calculados',
    pt: 'Classificações, pódios e resultados calculados',
  },
  'The Race-Result View provides comprehensive access to the calculated race results for each race. This view is designed to give users an in-depth look at participant rankings, timing, and performance metrics for a specific race':
    {
      es: 'La vista de resultados da acceso completo a los resultados calculados de cada carrera. Muestra en detalle las clasificaciones, los tiempos y el rendimiento de los participantes de una carrera',
      pt: 'A vista de resultados dá acesso completo aos resultados calculados de cada corrida. Mostra em detalhe as classificações, os tempos e o desempenho dos participantes de uma corrida',
    },
  Finishers: { es: 'En meta', pt: 'Concluintes' },
  'Still in race': { es: 'Aún en carrera', pt: 'Ainda na corrida' },
  '{{available}} podiums available, {{filled}} filled': {
    es: '{{available}} podios disponibles, {{filled}} completos',
    pt: '{{available}} pódios disponíveis, {{filled}} completos',
  },
  'Unable to load podiums': {
    es: 'No se pudieron cargar los podios',
    pt: 'Não foi possível carregar os pódios',
  },
  'Publish race results to Cloud': {
    es: 'Publicar los resultados de la carrera en la nube',
    pt: 'Publicar os resultados da corrida na nuvem',
  },
  'Winner: {{time}}': { es: 'Ganador: {{time}}', pt: 'Vencedor: {{time}}' },
  'Middle 50% finished between {{from}} and {{to}}': {
    es: 'El 50% central llegó entre {{from}} y {{to}}',
    pt: 'Os 50% centrais chegaram entre {{from}} e {{to}}',
  },
  'Median finisher: {{time}}': { es: 'Mediana: {{time}}', pt: 'Mediana: {{time}}' },
  'Last finisher: {{time}}': { es: 'Último en llegar: {{time}}', pt: 'Último a chegar: {{time}}' },
  Competitiveness: { es: 'Competitividad', pt: 'Competitividade' },
  'No finishers for the current filter': {
    es: 'Nadie ha llegado con el filtro actual',
    pt: 'Não há concluintes com o filtro atual',
  },
  'At least {{count}} finishers are needed to show competitiveness': {
    es: 'Hacen falta al menos {{count}} llegadas para mostrar la competitividad',
    pt: 'São necessários pelo menos {{count}} concluintes para mostrar a competitividade',
  },
  'At least {{count}} finishers with the same number of laps as the winner are needed': {
    es: 'Hacen falta al menos {{count}} llegadas con tantas vueltas como el ganador',
    pt: 'São necessários pelo menos {{count}} concluintes com tantas voltas como o vencedor',
  },
  'No races to show results. Create a race first': {
    es: 'No hay carreras con resultados. Crea primero una carrera',
    pt: 'Não há corridas com resultados. Crie primeiro uma corrida',
  },
};
