/*
 * Supplies the Spanish and Portuguese wording for race segments, covering two ways of making them:
 * reviewing a batch generated from a race's checkpoints before the race is saved, and adding or
 * editing one by hand later. The same table holds the validation messages for both, the save and
 * delete notices, and the warnings shown when a race has no usable race order segment. It is
 * constant data looked up by key, with no logic of its own. Translations address the user directly
 * with instructions such as "Elige" and "Escolha", while messages about required fields use an
 * impersonal form, "Hay que elegir".
 */
import type { Texts } from '../texts';

/**
 * Limits here are written into the sentences, not passed as placeholders: names of 3 to 15
 * letters, order numbers from 0 to 1000, distances above 0. If validation changes one, the key,
 * both translations and the caller's string must change together. For distance, the translations
 * also say whole number, which the key does not. Keys are flat, even 'segmentFilters.ttNotice',
 * and many contain full stops, so a lookup that split keys at dots would miss them. The review
 * text uses a typographic apostrophe in “segment’s”; a straight one is a different key. 'Segments
 * needs races. Create a race first' has an en string that replaces the key's wording.
 */
export const texts: Texts = {
  'Auto-generate all possible segments for this race': {
    es: 'Generar todos los segmentos posibles de esta carrera',
    pt: 'Gerar todos os segmentos possíveis desta corrida',
  },
  'Creates editable segment drafts from the configured checkpoints before saving the race.': {
    es: 'Propone segmentos editables a partir de los puntos de control antes de guardar la carrera.',
    pt: 'Propõe segmentos editáveis a partir dos pontos de controle antes de salvar a corrida.',
  },
  'REVIEW SEGMENTS': { es: 'REVISAR SEGMENTOS', pt: 'REVISAR SEGMENTOS' },
  'No segments could be generated for this race': {
    es: 'No se han podido generar segmentos para esta carrera',
    pt: 'Não foi possível gerar segmentos para esta corrida',
  },
  UnableToCreateUniqueSegmentName: {
    en: 'The segments could not be given different names. Use the checkpoints less often, or create the segments by hand.',
    es: 'No se ha podido dar un nombre distinto a cada segmento. Usa menos veces los puntos de control o crea los segmentos a mano.',
    pt: 'Não foi possível dar um nome diferente a cada segmento. Use menos vezes os pontos de controle ou crie os segmentos à mão.',
  },

  'Review generated segments': { es: 'Revisar los segmentos generados', pt: 'Revisar os segmentos gerados' },
  'Complete each segment’s discipline and length to enable pace calculations. You can also rename or remove segments. Select one segment as the race order segment. You’ll be able to add, edit, or delete segments later from the Segments menu.':
    {
      es: 'Completa la disciplina y la longitud de cada segmento para calcular los ritmos. También puedes cambiarles el nombre o eliminarlos. Elige el segmento de clasificación. Más adelante podrás añadir, editar o eliminar segmentos en el menú Segmentos.',
      pt: 'Complete a disciplina e o comprimento de cada segmento para calcular os ritmos. Você também pode renomear ou remover segmentos. Escolha o segmento de classificação. Depois será possível adicionar, editar ou excluir segmentos no menu Segmentos.',
    },
  'Race order': { es: 'Orden', pt: 'Ordem' },
  'Race order segment': { es: 'Segmento de clasificación', pt: 'Segmento de classificação' },
  'Set as race order segment': {
    es: 'Usar como segmento de clasificación',
    pt: 'Usar como segmento de classificação',
  },
  'Segment name': { es: 'Nombre del segmento', pt: 'Nome do segmento' },
  'From checkpoint': { es: 'Desde el punto', pt: 'Do ponto' },
  'To checkpoint': { es: 'Hasta el punto', pt: 'Até o ponto' },
  Discipline: { es: 'Disciplina', pt: 'Disciplina' },
  'Length (m)': { es: 'Longitud (m)', pt: 'Comprimento (m)' },
  lap: { es: 'vuelta', pt: 'volta' },
  Gunshot: { es: 'Disparo de salida', pt: 'Tiro de largada' },
  'No generated segments selected': { es: 'No queda ningún segmento', pt: 'Nenhum segmento restante' },
  Back: { es: 'Volver', pt: 'Voltar' },
  'Create race': { es: 'Crear carrera', pt: 'Criar corrida' },

  'Segment name must have at least 3 letters': {
    es: 'El nombre del segmento debe tener al menos 3 letras',
    pt: 'O nome do segmento deve ter pelo menos 3 letras',
  },
  'Segment name cannot exceed 15 letters': {
    es: 'El nombre del segmento no puede superar las 15 letras',
    pt: 'O nome do segmento não pode passar de 15 letras',
  },
  'Segment name must be unique': {
    es: 'Otro segmento ya tiene este nombre',
    pt: 'Outro segmento já tem este nome',
  },
  'A valid distance value greater than 0 is required': {
    es: 'La distancia debe ser un número entero mayor que 0',
    pt: 'A distância deve ser um número inteiro maior que 0',
  },
  'Keep at least one generated segment': {
    es: 'Deja al menos un segmento generado',
    pt: 'Mantenha pelo menos um segmento gerado',
  },
  'Select one race order segment': {
    es: 'Elige el segmento de clasificación',
    pt: 'Escolha o segmento de classificação',
  },

  'Add new segment': { es: 'Añadir segmento', pt: 'Adicionar segmento' },
  'Segments measure participant performance and are key to calculating rankings and classifications in CLASSICAL races. The Race Order Segment determines the race rankings.':
    {
      es: 'Los segmentos miden el rendimiento de los participantes y son la base de las clasificaciones en las carreras CLÁSICAS. El segmento de clasificación determina el orden de la carrera.',
      pt: 'Os segmentos medem o desempenho dos participantes e são a base das classificações nas corridas CLÁSSICAS. O segmento de classificação determina a ordem da corrida.',
    },
  'Select race': { es: 'Elige la carrera', pt: 'Escolha a corrida' },
  'Only CLASSICAL races': { es: 'Solo carreras CLÁSICAS', pt: 'Somente corridas CLÁSSICAS' },
  'Distance (or lap length)': { es: 'Distancia (o vuelta)', pt: 'Distância (ou volta)' },
  Units: { es: 'Unidades', pt: 'Unidades' },
  Meters: { es: 'Metros', pt: 'Metros' },
  Kilometers: { es: 'Kilómetros', pt: 'Quilômetros' },
  'Override race order for groups': {
    es: 'Clasificar grupos por este segmento',
    pt: 'Classificar grupos por este segmento',
  },
  'The main race order segment does not need group overrides': {
    es: 'El segmento de clasificación ya clasifica a todos los grupos',
    pt: 'O segmento de classificação já classifica todos os grupos',
  },
  'Selected groups will use this segment for their group ranking': {
    es: 'Los grupos elegidos usan este segmento para su clasificación',
    pt: 'Os grupos escolhidos usam este segmento para a sua classificação',
  },
  'A race is required': { es: 'Hay que elegir una carrera', pt: 'É preciso escolher uma corrida' },
  'An order number is required between 0 and 1000': {
    es: 'El número de orden debe estar entre 0 y 1000',
    pt: 'O número de ordem deve estar entre 0 e 1000',
  },
  'An initial checkpoint is required': {
    es: 'Hay que elegir el punto inicial',
    pt: 'É preciso escolher o ponto inicial',
  },
  'A finish checkpoint is required': {
    es: 'Hay que elegir el punto final',
    pt: 'É preciso escolher o ponto final',
  },
  'A discipline is required': {
    es: 'Hay que elegir una disciplina',
    pt: 'É preciso escolher uma disciplina',
  },
  'A unit is required for the distance': {
    es: 'La distancia necesita una unidad',
    pt: 'A distância precisa de uma unidade',
  },
  'Segment created': { es: 'Segmento creado', pt: 'Segmento criado' },
  'Segment saved': { es: 'Segmento guardado', pt: 'Segmento salvo' },
  'Segment deleted': { es: 'Segmento eliminado', pt: 'Segmento excluído' },

  'New segment': { es: 'Nuevo segmento', pt: 'Novo segmento' },
  'Segments needs races. Create a race first': {
    en: 'Segments need races. Create a race first',
    es: 'Los segmentos necesitan carreras. Crea primero una carrera',
    pt: 'Os segmentos precisam de corridas. Crie primeiro uma corrida',
  },
  'The race order segment starts or ends at a checkpoint that the race no longer passes. Edit it to calculate rankings.':
    {
      es: 'El segmento de clasificación empieza o termina en un punto de control por el que la carrera ya no pasa. Edítalo para calcular las clasificaciones.',
      pt: 'O segmento de classificação começa ou termina em um ponto de controle por onde a corrida não passa mais. Edite-o para calcular as classificações.',
    },
  'This segment starts or ends at a checkpoint that the race no longer passes. Edit it to get its times.': {
    es: 'Este segmento empieza o termina en un punto de control por el que la carrera ya no pasa. Edítalo para obtener sus tiempos.',
    pt: 'Este segmento começa ou termina em um ponto de controle por onde a corrida não passa mais. Edite-o para obter os seus tempos.',
  },
  'Race order segment is missing. Define one segment as race-order to calculate rankings.': {
    es: 'Falta el segmento de clasificación. Elige uno para calcular la clasificación.',
    pt: 'Falta o segmento de classificação. Escolha um para calcular a classificação.',
  },
  'No segments defined for this race': {
    es: 'Esta carrera no tiene segmentos',
    pt: 'Esta corrida não tem segmentos',
  },
  'segmentFilters.ttNotice': {
    en: 'For Laps / Time Trial races, segments are created automatically for each lap.',
    es: 'En las carreras por vueltas o contrarreloj se crea un segmento para cada vuelta.',
    pt: 'Nas corridas por voltas ou contrarrelógio é criado um segmento para cada volta.',
  },
  'Override race order': { es: 'Clasifica al grupo', pt: 'Classifica o grupo' },
};
