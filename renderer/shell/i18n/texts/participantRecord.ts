/*
 * Holds the wording for saving, moving and deleting one participant, from the unsaved-changes
 * prompts through race-change warnings to the final success or failure message. The entries are
 * independent, but several are steps of one exchange: a race change can be announced, qualified by
 * counts of compatible passings, and then confirmed with 'Continue anyway'. No entry has an en
 * text, so the key is the sole place where the English wording stands. Rewording the English
 * therefore means changing the key, and the code that looks it up must change with it or it no
 * longer finds the entry.
 */
import type { Texts } from '../texts';

/**
 * The counts follow their labels in the translations, so no noun has to agree with them: 3
 * compatible and 1 incompatible give "Pasadas que cuentan: compatibles 3, incompatibles 1." Some
 * messages quote a label, such as "Hora de salida individual" and "Hora de largada individual",
 * which are the translations of 'Individual start time' in participants.ts; rename them together
 * or the instruction points to a label the user can't find. Other messages state an outcome, such
 * as nothing saved or edits still available, so they fit just where that outcome holds. The
 * invalid email and phone texts warn without blocking: saving remains possible, notifications are
 * lost.
 */
export const texts: Texts = {
  'Unsaved participant changes': {
    es: 'Cambios del participante sin guardar',
    pt: 'Alterações do participante não salvas',
  },
  'Save or discard your changes before closing the participant.': {
    es: 'Guarda o descarta los cambios antes de cerrar el participante.',
    pt: 'Salve ou descarte as alterações antes de fechar o participante.',
  },
  'Could not save participant changes. Your changes are still available.': {
    es: 'No se han podido guardar los cambios del participante. Tus cambios siguen aquí.',
    pt: 'Não foi possível salvar as alterações do participante. Suas alterações continuam aqui.',
  },
  Discard: { es: 'Descartar', pt: 'Descartar' },
  'Unsaved changes': { es: 'Cambios sin guardar', pt: 'Alterações não salvas' },
  'All changes saved': { es: 'Todo guardado', pt: 'Tudo salvo' },

  'Participant information saved': {
    es: 'Datos del participante guardados',
    pt: 'Dados do participante salvos',
  },
  'Review the race checkered flag before changing the initial reading. No changes were saved. If that reading is missing, choose "Add passing" and enter the start time.':
    {
      es: 'Revisa la bandera a cuadros de la carrera antes de cambiar la lectura inicial. No se ha guardado nada. Si esa lectura falta, elige "Añadir pasada" y ponle la hora de la salida.',
      pt: 'Revise a bandeira quadriculada da corrida antes de mudar a leitura inicial. Nada foi salvo. Se essa leitura falta, escolha "Adicionar passagem" e informe a hora da largada.',
    },
  'Could not find participant to change race': {
    es: 'No se ha encontrado al participante para cambiarlo de carrera',
    pt: 'O participante não foi encontrado para mudar de corrida',
  },
  'Could not enqueue passings reprocess after race change.': {
    es: 'No se han podido recalcular las pasadas tras el cambio de carrera.',
    pt: 'Não foi possível recalcular as passagens depois da mudança de corrida.',
  },
  'Race change warning': { es: 'Cambio de carrera', pt: 'Mudança de corrida' },
  'Race change to "{{race}}" may invalidate existing passings.': {
    es: 'El cambio a la carrera "{{race}}" puede invalidar pasadas que ya existen.',
    pt: 'A mudança para a corrida "{{race}}" pode invalidar passagens que já existem.',
  },
  '{{compatible}} compatible, {{incompatible}} incompatible rankable passings.': {
    es: 'Pasadas que cuentan: compatibles {{compatible}}, incompatibles {{incompatible}}.',
    pt: 'Passagens que contam: compatíveis {{compatible}}, incompatíveis {{incompatible}}.',
  },
  'No rankable passing overlaps with target checkpoints.': {
    es: 'Ninguna pasada que cuenta coincide con los puntos de control de esa carrera.',
    pt: 'Nenhuma passagem que conta coincide com os pontos de controle dessa corrida.',
  },
  'The participant keeps the start time {{time}} in "{{race}}". To start with that race, clear "Individual start time" as well.':
    {
      es: 'El participante conserva la hora de salida {{time}} en "{{race}}". Para que salga con esa carrera, borra también la "Hora de salida individual".',
      pt: 'O participante mantém a hora de largada {{time}} em "{{race}}". Para largar com essa corrida, apague também a "Hora de largada individual".',
    },
  'The participant keeps the time difference of "{{group}}" in "{{race}}". To start with that race, remove or replace this group as well.':
    {
      es: 'El participante conserva la diferencia de tiempo de "{{group}}" en "{{race}}". Para que salga con esa carrera, quita o cambia también ese grupo.',
      pt: 'O participante mantém a diferença de tempo de "{{group}}" em "{{race}}". Para largar com essa corrida, remova ou troque também esse grupo.',
    },
  'Continue anyway': { es: 'Continuar igualmente', pt: 'Continuar assim mesmo' },

  'Participant status restored based on passings': {
    es: 'Estado del participante restaurado según sus pasadas',
    pt: 'Situação do participante restaurada a partir das passagens',
  },
  'Saved in the meantime: {{value}}': {
    es: 'Guardado mientras tanto: {{value}}',
    pt: 'Salvo nesse meio-tempo: {{value}}',
  },
  'Participant note updated': { es: 'Nota del participante guardada', pt: 'Nota do participante salva' },
  'Participant penalty / bonus updated': {
    es: 'Penalización o bonificación guardada',
    pt: 'Penalidade ou bônus salvo',
  },
  'Delete participant?': { es: '¿Eliminar participante?', pt: 'Excluir participante?' },
  'Participant deleted': { es: 'Participante eliminado', pt: 'Participante excluído' },
  'Could not delete participant': {
    es: 'No se ha podido eliminar al participante',
    pt: 'Não foi possível excluir o participante',
  },

  'Participant photo': { es: 'Foto del participante', pt: 'Foto do participante' },
  'Add participant note': { es: 'Añadir una nota', pt: 'Adicionar uma nota' },
  'Add status reason': { es: 'Añadir el motivo del estado', pt: 'Adicionar o motivo da situação' },
  'This participant already has passings in the current race. Saving this race change may produce non-rankable/lost passings if race checkpoints are not compatible.':
    {
      es: 'Este participante ya tiene pasadas en su carrera actual. Si los puntos de control de la nueva no son compatibles, al guardar el cambio algunas pasadas pueden dejar de contar o perderse.',
      pt: 'Este participante já tem passagens na corrida atual. Se os pontos de controle da nova não forem compatíveis, ao salvar a mudança algumas passagens podem deixar de contar ou se perder.',
    },
  Projected: { es: 'Previsión', pt: 'Previsão' },
  'Invalid email for notifications. Participant can be saved, but will not receive email notifications.': {
    es: 'Correo no válido para avisos. Se puede guardar el participante, pero no recibirá avisos por correo.',
    pt: 'E-mail inválido para avisos. O participante pode ser salvo, mas não receberá avisos por e-mail.',
  },
  'Invalid phone number for notifications. Use E.164 format, for example +34600111222. Participant can be saved, but will not receive SMS notifications.':
    {
      es: 'Teléfono no válido para avisos. Usa el formato E.164, por ejemplo +34600111222. Se puede guardar el participante, pero no recibirá avisos por SMS.',
      pt: 'Telefone inválido para avisos. Use o formato E.164, por exemplo +34600111222. O participante pode ser salvo, mas não receberá avisos por SMS.',
    },
};
