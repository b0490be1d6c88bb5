/*
 * Gives the Spanish and Portuguese wording for the checkpoint list, the form that adds a
 * checkpoint, its validation messages and its result messages. It is one constant table with no
 * logic: a lookup starts from the English sentence as key and ends at the string under es or pt.
 * Where an entry has no en, the key is also the only English wording it holds. The import is
 * type-only, so it is erased on compilation and the table loads nothing at run time.
 */
import type { Texts } from '../texts';

/**
 * Keys match character for character, so rewording one here without changing the code that looks
 * it up makes that lookup miss. The sentence on participants` times shows why en exists: its key
 * keeps a backtick while en carries the typographic apostrophe, so the displayed English can
 * differ without touching the key. Latitude and Longitude hold null for pt, so a reader of the
 * table can't count on a string there. Limits are written into the wording: 3600 seconds stands in
 * the key, es and pt of one entry, and a new maximum means editing all three.
 */
export const texts: Texts = {
  'No checkpoints defined. Checkpoints are essential in TVK': {
    es: 'No hay puntos de control definidos. Son esenciales en TVK',
    pt: 'Nenhum ponto de controle definido. Eles são essenciais no TVK',
  },
  'Add New': { es: 'Añadir', pt: 'Adicionar' },
  'New checkpoint': { es: 'Nuevo punto de control', pt: 'Novo ponto de controle' },
  'Checkpoint is open and processing passings': {
    es: 'El punto de control está abierto y procesa pasadas',
    pt: 'O ponto de controle está aberto e processa passagens',
  },
  'Checkpoint is closed': { es: 'El punto de control está cerrado', pt: 'O ponto de controle está fechado' },
  'Notifications disabled for this checkpoint': {
    es: 'Las notificaciones de este punto de control están desactivadas',
    pt: 'As notificações deste ponto de controle estão desativadas',
  },
  'No races assigned to this checkpoint': {
    es: 'Ninguna carrera usa este punto de control',
    pt: 'Nenhuma corrida usa este ponto de controle',
  },

  'Add new checkpoint': { es: 'Añadir punto de control', pt: 'Adicionar ponto de controle' },
  'Checkpoints represent specific locations on the racecourse where participants` times are recorded.': {
    en: 'Checkpoints represent specific locations on the racecourse where participants’ times are recorded.',
    es: 'Los puntos de control son los lugares del recorrido donde se toman los tiempos de los participantes.',
    pt: 'Os pontos de controle são os locais do percurso onde os tempos dos participantes são registrados.',
  },
  'Bounce time': { es: 'Tiempo de rebote', pt: 'Tempo de rebote' },
  Latitude: { es: 'Latitud', pt: null },
  Longitude: { es: 'Longitud', pt: null },
  'This location belongs to the event checkpoint and can be reused by different races.': {
    es: 'La posición pertenece al punto de control del evento y sirve para varias carreras.',
    pt: 'A posição pertence ao ponto de controle do evento e serve para várias corridas.',
  },
  'Clear map location': { es: 'Borrar la posición', pt: 'Limpar a posição' },
  'Show passings notifications': {
    es: 'Mostrar notificaciones de las pasadas',
    pt: 'Mostrar notificações das passagens',
  },
  'Checkpoint name must have at least 3 letters': {
    es: 'El nombre debe tener al menos 3 letras',
    pt: 'O nome deve ter pelo menos 3 letras',
  },
  'Checkpoint name cannot exceed 15 letters': {
    es: 'El nombre no puede superar las 15 letras',
    pt: 'O nome não pode passar de 15 letras',
  },
  'Bounce time is required': {
    es: 'El tiempo de rebote es obligatorio',
    pt: 'O tempo de rebote é obrigatório',
  },
  'Bounce time must be a positive whole number (seconds)': {
    es: 'El tiempo de rebote debe ser un número entero positivo (segundos)',
    pt: 'O tempo de rebote deve ser um número inteiro positivo (segundos)',
  },
  'Bounce time must be between 1 and 3600 seconds': {
    es: 'El tiempo de rebote debe estar entre 1 y 3600 segundos',
    pt: 'O tempo de rebote deve estar entre 1 e 3600 segundos',
  },
  'Latitude must be a number': { es: 'La latitud debe ser un número', pt: 'A latitude deve ser um número' },
  'Longitude must be a number': {
    es: 'La longitud debe ser un número',
    pt: 'A longitude deve ser um número',
  },
  'Checkpoint created': { es: 'Punto de control creado', pt: 'Ponto de controle criado' },
  'Checkpoint saved': { es: 'Punto de control guardado', pt: 'Ponto de controle salvo' },
  'Checkpoint deleted': { es: 'Punto de control eliminado', pt: 'Ponto de controle excluído' },
};
