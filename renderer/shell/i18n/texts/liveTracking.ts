/*
 * Covers the predictive live map in Spanish and Portuguese, from the reasons a race cannot be
 * tracked yet to the labels on a tracked participant. The first messages explain what is lacking
 * in the race, its route or its checkpoints; the later ones name participant filters, positions
 * along the course, estimated finish and map controls. The English phrase is the key throughout,
 * with no separate English string, so correcting the English means changing the key here and in
 * the code that looks it up.
 */
import type { Texts } from '../texts';

/**
 * The setup messages describe separate conditions: a classical race, a route of two or more
 * points, a mapped intermediate checkpoint and at least two checkpoints in all. The sequence
 * message compares two orders: if the race visits A before B but B lies at 4 km and A at 6 km on
 * the route, B is the checkpointName and A the previousCheckpointName; swapping the placeholders
 * would blame the wrong point. Short labels change letters too: lap 3 is 'L3' in English and 'V3'
 * otherwise, and 'CP 3' becomes 'PC 3'. The bibs 101, 205, 330 are part of their key, so altering
 * them breaks the lookup.
 */
export const texts: Texts = {
  'Live tracking is only available for classical races.': {
    es: 'El seguimiento en vivo solo está disponible para carreras clásicas.',
    pt: 'O rastreamento ao vivo só está disponível para corridas clássicas.',
  },
  'Draw or import a course route with at least two points.': {
    es: 'Dibuja o importa un recorrido con al menos dos puntos.',
    pt: 'Desenhe ou importe um percurso com pelo menos dois pontos.',
  },
  'Add at least one mapped intermediate checkpoint to enable predictive tracking.': {
    es: 'Añade al menos un punto de control intermedio ubicado en el mapa para activar el seguimiento predictivo.',
    pt: 'Adicione pelo menos um ponto de controle intermediário no mapa para ativar o rastreamento preditivo.',
  },
  'Add at least two checkpoints to this race for live tracking.': {
    es: 'Añade al menos dos puntos de control a esta carrera para el seguimiento en vivo.',
    pt: 'Adicione pelo menos dois pontos de controle a esta corrida para o rastreamento ao vivo.',
  },
  '{{checkpointName}}: {{detail}}': {
    es: '{{checkpointName}}: {{detail}}',
    pt: '{{checkpointName}}: {{detail}}',
  },
  'Checkpoint {{value}}': { es: 'Punto de control {{value}}', pt: 'Ponto de controle {{value}}' },
  'Checkpoint is missing a valid mapped location.': {
    es: 'El punto de control no tiene una ubicación válida en el mapa.',
    pt: 'O ponto de controle não tem uma localização válida no mapa.',
  },
  'Checkpoint is not linked to the route.': {
    es: 'El punto de control no está vinculado a la ruta.',
    pt: 'O ponto de controle não está ligado à rota.',
  },
  '{{checkpointName}} should happen after {{previousCheckpointName}} in the race sequence, but it is currently earlier on the route.':
    {
      es: '{{checkpointName}} debería ir después de {{previousCheckpointName}} en la carrera, pero ahora está antes en la ruta.',
      pt: '{{checkpointName}} deveria vir depois de {{previousCheckpointName}} na corrida, mas agora está antes na rota.',
    },
  Pinned: { es: 'Fijo', pt: 'Fixo' },
  'To go': { es: 'Faltan', pt: 'Faltam' },
  'Live tracking': { es: 'Seguimiento en vivo', pt: 'Rastreamento ao vivo' },
  'No tracked position yet': { es: 'Aún no hay posición', pt: 'Ainda sem posição' },
  'Predictive tracking will appear here after this participant records a valid mapped checkpoint.': {
    es: 'El seguimiento predictivo aparecerá aquí cuando el participante pase por un punto de control ubicado en el mapa.',
    pt: 'O rastreamento preditivo aparecerá aqui quando o participante passar por um ponto de controle no mapa.',
  },
  'Live Map': { es: 'Mapa en vivo', pt: 'Mapa ao vivo' },
  Dashboard: { es: 'Panel', pt: 'Painel' },
  'Open predictive live map': {
    es: 'Abrir el mapa predictivo en vivo',
    pt: 'Abrir o mapa preditivo ao vivo',
  },
  'This race is not ready for predictive tracking yet.': {
    es: 'Esta carrera aún no está lista para el seguimiento predictivo.',
    pt: 'Esta corrida ainda não está pronta para o rastreamento preditivo.',
  },
  'Top 10 overall': { es: 'Top 10 general', pt: 'Top 10 geral' },
  'Top 5 by gender': { es: 'Top 5 por sexo', pt: 'Top 5 por sexo' },
  'Age-group leaders': { es: 'Líderes por grupo de edad', pt: 'Líderes por faixa etária' },
  'Race distribution': { es: 'Distribución de la carrera', pt: 'Distribuição da corrida' },
  participant: { es: 'participante', pt: 'participante' },
  leader: { es: 'líder', pt: 'líder' },
  'No age-group': { es: 'Sin grupo de edad', pt: 'Sem faixa etária' },
  'Race leader': { es: 'Líder de la carrera', pt: 'Líder da corrida' },
  'Mid pack': { es: 'Mitad del pelotón', pt: 'Meio do pelotão' },
  'Race tail': { es: 'Cola de la carrera', pt: 'Fim do pelotão' },
  'Overall leader pack': { es: 'Grupo de cabeza', pt: 'Pelotão de liderança' },
  'Selected participant': { es: 'Participante seleccionado', pt: 'Participante selecionado' },
  'Pos {{value}}': { es: 'Pos. {{value}}', pt: 'Pos. {{value}}' },
  'Distance to go': { es: 'Distancia restante', pt: 'Distância restante' },
  'Predictive finish': { es: 'Llegada estimada', pt: 'Chegada estimada' },
  'in approx {{duration}}': { es: 'en {{duration}} aprox.', pt: 'em cerca de {{duration}}' },
  'Last checkpoint': { es: 'Último punto de control', pt: 'Último ponto de controle' },
  'Next checkpoint': { es: 'Siguiente punto de control', pt: 'Próximo ponto de controle' },
  'Race course': { es: 'Recorrido de la carrera', pt: 'Percurso da corrida' },
  'L{{value}}': { es: 'V{{value}}', pt: 'V{{value}}' },
  'CP {{value}}': { es: 'PC {{value}}', pt: 'PC {{value}}' },
  BETA: { es: 'BETA', pt: 'BETA' },
  'Center map to route': { es: 'Centrar el mapa en la ruta', pt: 'Centralizar o mapa na rota' },
  'Zoom in': { es: 'Acercar', pt: 'Aproximar' },
  'Zoom out': { es: 'Alejar', pt: 'Afastar' },
  'Tracking points': { es: 'Puntos de seguimiento', pt: 'Pontos de rastreamento' },
  'Extra bibs: 101, 205, 330': { es: 'Dorsales extra: 101, 205, 330', pt: 'Números extras: 101, 205, 330' },
  'Added on top of the selected filter': {
    es: 'Se añaden al filtro seleccionado',
    pt: 'Somados ao filtro selecionado',
  },
};
