/*
 * Supplies the wording for setting up races: the empty list, the classical race form, its start
 * policies, the checkpoints of the course, validation messages, and the results of saving or
 * deleting. The groups follow the path of an operator through that work, but the grouping is for
 * readers only, since entries are found by key. The validation texts state rules without enforcing
 * them: START comes first and only once, nothing follows FINISH, and at least one FINISH is
 * required. Whoever changes such a rule in the code that checks it must change the key and its
 * translations here too.
 */
import type { Texts } from '../texts';

/**
 * Keys must match character for character: 'Add ' ends in a space, though its translations don't,
 * and trimming it would break the lookup. `en` replaces a key that shouldn't be shown as it
 * stands, so LAP_GATE reads 'LAP GATE'. SECTOR has null for Spanish, so code reading `es` can't
 * assume a string. Limits are written into the texts: a name of 2 letters falls under the message
 * for fewer than 3, one of 16 under the message for more than 15. Checkpoint roles stay in
 * capitals inside sentences, matching role labels such as 'SALIDA' and 'LARGADA'.
 */
export const texts: Texts = {
  'Races need checkpoints. Create a checkpoint first': {
    es: 'Las carreras necesitan puntos de control. Crea primero un punto de control',
    pt: 'As corridas precisam de pontos de controle. Crie primeiro um ponto de controle',
  },
  'No races defined. Creating races is an essential part of setting up an event': {
    es: 'No hay carreras definidas. Crear carreras es una parte esencial de la preparación de un evento',
    pt: 'Nenhuma corrida definida. Criar corridas é parte essencial da preparação de um evento',
  },
  'Add races': { es: 'Añadir carreras', pt: 'Adicionar corridas' },
  Classical: { es: 'Clásica', pt: 'Clássica' },
  'Create classical race': { es: 'Crear carrera clásica', pt: 'Criar corrida clássica' },
  'Classical start → finish v2': {
    en: 'Classical, from start to finish',
    es: 'Clásica, de salida a meta',
    pt: 'Clássica, da largada à chegada',
  },
  'Race is open and processing passings': {
    es: 'La carrera está abierta y procesa pasadas',
    pt: 'A corrida está aberta e processa passagens',
  },
  'Race start time is not set': {
    es: 'La hora de salida de la carrera no está definida',
    pt: 'A hora de largada da corrida não está definida',
  },
  'Race is closed': { es: 'La carrera está cerrada', pt: 'A corrida está fechada' },

  'Add ': { es: 'Añadir', pt: 'Adicionar' },
  'Edit {{name}}': { es: 'Editar {{name}}', pt: 'Editar {{name}}' },
  'Add new CLASSICAL race': { es: 'Añadir carrera CLÁSICA', pt: 'Adicionar corrida CLÁSSICA' },
  'CLASSICAL race: A traditional race format with an optional START and a required FINISH checkpoint.': {
    es: 'Carrera CLÁSICA: el formato tradicional, con un punto de control de SALIDA opcional y uno de META obligatorio.',
    pt: 'Corrida CLÁSSICA: o formato tradicional, com um ponto de controle de LARGADA opcional e um de CHEGADA obrigatório.',
  },
  'Delete the race "{{name}}"?': {
    es: '¿Eliminar la carrera "{{name}}"?',
    pt: 'Excluir a corrida "{{name}}"?',
  },
  'Its start time, course and segments are deleted, and its participants no longer have a race. Passings that no longer count: {{count}}':
    {
      es: 'Se pierden su hora de salida, su recorrido y sus segmentos, y sus participantes se quedan sin carrera. Pasadas que dejan de contar: {{count}}',
      pt: 'Sua largada, seu percurso e seus segmentos são perdidos, e seus participantes ficam sem corrida. Passagens que deixam de contar: {{count}}',
    },
  'Delete race': { es: 'Eliminar carrera', pt: 'Excluir corrida' },
  'Race name': { es: 'Nombre de la carrera', pt: 'Nome da corrida' },
  'Race name cannot be modified because the event is already published': {
    es: 'El nombre de la carrera no se puede cambiar porque el evento ya está publicado',
    pt: 'O nome da corrida não pode ser alterado porque o evento já está publicado',
  },
  Sport: { es: 'Deporte', pt: 'Esporte' },
  'Race aliases': { es: 'Alias de la carrera', pt: 'Apelidos da corrida' },
  'Comma-separated aliases used to match races during imports': {
    es: 'Alias separados por comas con los que se reconoce la carrera al importar',
    pt: 'Apelidos separados por vírgulas usados para reconhecer a corrida nas importações',
  },
  SAVE: { es: 'GUARDAR', pt: 'SALVAR' },

  'Start policies': { es: 'Políticas de salida', pt: 'Políticas de largada' },
  'If a START is defined, the START POLICIES options becomes available.': {
    en: 'Start policies can be chosen once the race has a START.',
    es: 'Las políticas de salida se pueden elegir cuando hay un punto de SALIDA.',
    pt: 'As políticas de largada ficam disponíveis quando há um ponto de LARGADA.',
  },
  'Auto-create lap 0': { es: 'Crear vuelta 0', pt: 'Criar volta 0' },
  'If lap 0 is missing, synthesize it automatically.': {
    es: 'Si falta la vuelta 0, se crea automáticamente.',
    pt: 'Se faltar a volta 0, ela é criada automaticamente.',
  },
  'Allow finish w/o start': { es: 'Permitir meta sin salida', pt: 'Permitir chegada sem largada' },
  'Allow FINISH/CPs even if lap 0 is missing.': {
    es: 'Acepta la META y los puntos intermedios aunque falte la vuelta 0.',
    pt: 'Aceita a CHEGADA e os pontos intermediários mesmo sem a volta 0.',
  },
  'Disabled because lap 0 is auto-created.': {
    es: 'Desactivado porque la vuelta 0 se crea automáticamente.',
    pt: 'Desativado porque a volta 0 é criada automaticamente.',
  },
  'Auto-select last start time': { es: 'Usar la última salida', pt: 'Usar a última largada' },
  'Validate only the latest START passing (lap 0) per participant.': {
    es: 'Valida solo la última pasada de SALIDA (vuelta 0) de cada participante.',
    pt: 'Valida apenas a última passagem de LARGADA (volta 0) de cada participante.',
  },
  'Disabled because the START checkpoint is also assigned to another lap in this race.': {
    es: 'Desactivado porque el punto de SALIDA también se usa en otra vuelta de esta carrera.',
    pt: 'Desativado porque o ponto de LARGADA também é usado em outra volta desta corrida.',
  },
  'Requires a START checkpoint.': {
    es: 'Requiere un punto de control de SALIDA.',
    pt: 'Requer um ponto de controle de LARGADA.',
  },

  'Add checkpoints to the race': {
    es: 'Añadir puntos de control a la carrera',
    pt: 'Adicionar pontos de controle à corrida',
  },
  'Pick a checkpoint and role...': { es: 'Elige punto y función...', pt: 'Escolha ponto e função...' },
  'Add to race': { es: 'Añadir', pt: 'Adicionar' },
  START: { es: 'SALIDA', pt: 'LARGADA' },
  INTERMEDIATE: { es: 'INTERMEDIO', pt: 'INTERMEDIÁRIO' },
  SECTOR: { es: null, pt: 'SETOR' },
  LAP_GATE: { en: 'LAP GATE', es: 'CONTROL DE VUELTA', pt: 'CONTROLE DE VOLTA' },
  'Checkpoint Name': { es: 'Punto de control', pt: 'Ponto de controle' },
  'Sector #': { es: 'N.º de sector', pt: 'Nº do setor' },
  'Closes lap': { es: 'Cierra la vuelta', pt: 'Fecha a volta' },
  'No checkpoints assigned to the race': {
    es: 'La carrera no tiene puntos de control',
    pt: 'A corrida não tem pontos de controle',
  },

  'Race name must have at least 3 letters': {
    es: 'El nombre de la carrera debe tener al menos 3 letras',
    pt: 'O nome da corrida deve ter pelo menos 3 letras',
  },
  'Race name cannot exceed 15 letters': {
    es: 'El nombre de la carrera no puede superar las 15 letras',
    pt: 'O nome da corrida não pode passar de 15 letras',
  },
  'A sport type is required': { es: 'Hay que elegir un deporte', pt: 'É preciso escolher um esporte' },
  'You have to select one checkpoint from the list': {
    es: 'Elige un punto de control de la lista',
    pt: 'Escolha um ponto de controle da lista',
  },
  'The START checkpoint must be added first': {
    es: 'El punto de SALIDA se añade en primer lugar',
    pt: 'O ponto de LARGADA deve ser adicionado primeiro',
  },
  'You can only have one START checkpoint in the race': {
    es: 'La carrera solo puede tener un punto de SALIDA',
    pt: 'A corrida só pode ter um ponto de LARGADA',
  },
  'No more checkpoints can be added once FINISH is added': {
    es: 'No se pueden añadir más puntos después de la META',
    pt: 'Não é possível adicionar pontos depois da CHEGADA',
  },
  'You should have at least one FINISH checkpoint in the race': {
    es: 'La carrera necesita al menos un punto de META',
    pt: 'A corrida precisa de pelo menos um ponto de CHEGADA',
  },

  'Race created': { es: 'Carrera creada', pt: 'Corrida criada' },
  'Race saved': { es: 'Carrera guardada', pt: 'Corrida salva' },
  'Race deleted': { es: 'Carrera eliminada', pt: 'Corrida excluída' },
  'Refreshing event publication...': {
    es: 'Actualizando la publicación del evento...',
    pt: 'Atualizando a publicação do evento...',
  },
  'Event publication updated': {
    es: 'Publicación del evento actualizada',
    pt: 'Publicação do evento atualizada',
  },
};
