/*
 * Holds the wording for the participants list and the form that adds people to it: field labels,
 * validation errors, bulk actions, status changes and publication to the cloud. Texts for one
 * action are spread over several entries, for example a menu item, a confirmation question, then a
 * success or failure message, so a change of term should be carried through the whole group. The
 * same ideas also appear in the drawer's table under other keys: 'Lastname' here and 'Last name'
 * there are separate entries that both read "Apellidos" and "Sobrenome", and editing one leaves
 * the other as it was.
 */
import type { Texts } from '../texts';

/**
 * Limits such as 3 letters, 10 characters and four digits are written into the key and both
 * translations, so a changed limit means editing all of them and the lookup. The time format is
 * 24-hour: five past nine in the evening is 21:05:00. Where en is present, English can be reworded
 * there while the key stays fixed for its callers. "Restablecer" (reset) and "Restaurar" (restore
 * from passings) name different actions and must stay distinct. 'None' is feminine and 'All'
 * masculine in both translations, which limits the nouns they can stand for.
 */
export const texts: Texts = {
  'Time difference': { es: 'Diferencia de tiempo', pt: 'Diferença de tempo' },
  'Excluded from rankings': { es: 'Fuera de las clasificaciones', pt: 'Fora das classificações' },
  None: { es: 'Ninguna', pt: 'Nenhuma' },
  'Select a primary timing group': {
    es: 'Elige un grupo de cronometraje principal',
    pt: 'Escolha um grupo de cronometragem principal',
  },
  Add: { es: 'Añadir', pt: 'Adicionar' },
  'Add new participant': { es: 'Añadir participante', pt: 'Adicionar participante' },
  'Adding participants manually is a simple and efficient way to ensure that all relevant details are accurately captured.':
    {
      es: 'Añadir participantes a mano es una forma sencilla de recoger bien todos sus datos.',
      pt: 'Adicionar participantes à mão é uma forma simples de registrar bem todos os dados.',
    },
  'Personal information': { es: 'Datos personales', pt: 'Dados pessoais' },
  Lastname: { es: 'Apellidos', pt: 'Sobrenome' },
  'Date of birth': { es: 'Fecha de nacimiento', pt: 'Data de nascimento' },
  'Registration details': { es: 'Datos de inscripción', pt: 'Dados da inscrição' },
  'Individual start time': { es: 'Hora de salida individual', pt: 'Hora de largada individual' },
  'You can set individual start time for the participant. Start date will be taken from the race date. If you leave this field empty, the participant will start with the rest of the race.':
    {
      es: 'Puedes dar al participante una hora de salida propia. El día es el de la carrera. Si dejas el campo vacío, saldrá con el resto.',
      pt: 'Você pode dar ao participante uma hora de largada própria. O dia é o da corrida. Se deixar o campo vazio, ele largará com os demais.',
    },
  'Bib number': { es: 'Número de dorsal', pt: 'Número de peito' },
  'Chip code': { es: 'Código del chip', pt: 'Código do chip' },
  'Age group code': { es: 'Código del grupo de edad', pt: 'Código da faixa etária' },
  'Contact details': { es: 'Datos de contacto', pt: 'Dados de contato' },
  'Phone number': { es: 'Número de teléfono', pt: 'Número de telefone' },
  'Custom fields': { es: 'Campos personalizados', pt: 'Campos personalizados' },
  'Save and close': { es: 'Guardar y cerrar', pt: 'Salvar e fechar' },
  'Save and reset': { es: 'Guardar y vaciar', pt: 'Salvar e limpar' },
  'Choose what happens after saving': {
    es: 'Elige qué pasa después de guardar',
    pt: 'Escolha o que acontece depois de salvar',
  },
  'A name for the participant is required': {
    es: 'El participante necesita un nombre',
    pt: 'O participante precisa de um nome',
  },
  'Participant name must have at least 3 letters': {
    es: 'El nombre del participante debe tener al menos 3 letras',
    pt: 'O nome do participante deve ter pelo menos 3 letras',
  },
  'Bib number cannot exceed 10 letters or numbers': {
    es: 'El dorsal no puede superar 10 letras o números',
    pt: 'O número não pode passar de 10 letras ou algarismos',
  },
  'Invalid year. Use four digits': {
    es: 'Año no válido. Usa cuatro cifras',
    pt: 'Ano inválido. Use quatro dígitos',
  },
  'Invalid time format. Use HH:MM:SS (24-hour)': {
    es: 'Formato de hora no válido. Usa HH:MM:SS (24 horas)',
    pt: 'Formato de hora inválido. Use HH:MM:SS (24 horas)',
  },
  'New participant added': { es: 'Participante añadido', pt: 'Participante adicionado' },
  'The selected chip code is already in use': {
    es: 'El código de chip elegido ya está en uso',
    pt: 'O código de chip escolhido já está em uso',
  },
  'The selected bib number is already in use': {
    es: 'El dorsal elegido ya está en uso',
    pt: 'O número escolhido já está em uso',
  },
  'Delete selected participants?': {
    es: '¿Eliminar los participantes seleccionados?',
    pt: 'Excluir os participantes selecionados?',
  },
  'This delete operation cannot be undone. Are you sure you want to proceed?': {
    es: 'Esta eliminación no se puede deshacer. ¿Seguro que quieres continuar?',
    pt: 'Esta exclusão não pode ser desfeita. Tem certeza de que quer continuar?',
  },
  'Reset selected participants status?': {
    en: 'Reset the status of the selected participants?',
    es: '¿Restablecer el estado de los participantes seleccionados?',
    pt: 'Redefinir a situação dos participantes selecionados?',
  },
  'This operation will reset the status of the selected participants. Are you sure you want to proceed?': {
    es: 'Esta operación restablecerá el estado de los participantes seleccionados. ¿Seguro que quieres continuar?',
    pt: 'Esta operação redefinirá a situação dos participantes selecionados. Tem certeza de que quer continuar?',
  },
  'No participants to show': {
    es: 'No hay participantes que mostrar',
    pt: 'Não há participantes para mostrar',
  },
  'Refreshing participants': { es: 'Actualizando participantes', pt: 'Atualizando participantes' },
  'contextMenu.deleteParticipantSingle': {
    en: 'Delete participant',
    es: 'Eliminar participante',
    pt: 'Excluir participante',
  },
  'contextMenu.deleteParticipantsBulk': {
    en: 'Delete {{count}} participants',
    es: 'Eliminar {{count}} participantes',
    pt: 'Excluir {{count}} participantes',
  },
  'These participants have valid passings. If you set them to not started, they are removed from the results. Participants: {{count}}':
    {
      es: 'Estos participantes tienen pasadas válidas. Si los marcas como "sin salir", desaparecen de los resultados. Participantes: {{count}}',
      pt: 'Estes participantes têm passagens válidas. Se você os marcar como "não largou", eles saem dos resultados. Participantes: {{count}}',
    },
  'This removes the winner and the checkered flag. Restoring the status does not bring them back, so set the winner again afterwards.':
    {
      es: 'Esto quita el ganador y la bandera a cuadros. Al restaurar el estado no vuelven: marca después de nuevo al ganador.',
      pt: 'Isto remove o vencedor e a bandeira quadriculada. Eles não voltam ao restaurar a situação: depois, marque o vencedor de novo.',
    },
  'Restore status from passings': {
    es: 'Restaurar el estado según las pasadas',
    pt: 'Restaurar a situação a partir das passagens',
  },
  'contextMenu.resetParticipantStatusSingle': {
    en: 'Reset participant status',
    es: 'Restablecer el estado del participante',
    pt: 'Redefinir a situação do participante',
  },
  'contextMenu.resetParticipantsStatusBulk': {
    en: 'Reset status for {{count}} participants',
    es: 'Restablecer el estado de {{count}} participantes',
    pt: 'Redefinir a situação de {{count}} participantes',
  },
  'contextMenu.setParticipantStatusSingle': {
    en: 'Set participant {{label}} as {{status}}',
    es: 'Marcar al participante {{label}} como {{status}}',
    pt: 'Marcar o participante {{label}} como {{status}}',
  },
  'contextMenu.setParticipantsStatusBulk': {
    en: 'Set {{count}} participants as {{status}}',
    es: 'Marcar {{count}} participantes como {{status}}',
    pt: 'Marcar {{count}} participantes como {{status}}',
  },
  'Participants deleted': { es: 'Participantes eliminados', pt: 'Participantes excluídos' },
  'Could not delete the participants': {
    es: 'No se ha podido eliminar a los participantes',
    pt: 'Não foi possível excluir os participantes',
  },
  'Participants status reseted': {
    en: 'Status of the participants reset',
    es: 'Estado de los participantes restablecido',
    pt: 'Situação dos participantes redefinida',
  },
  'No participants selected': {
    es: 'No hay participantes seleccionados',
    pt: 'Nenhum participante selecionado',
  },
  'Participant status updated': {
    es: 'Estado del participante actualizado',
    pt: 'Situação do participante atualizada',
  },
  'Failed to update participant status': {
    es: 'No se ha podido actualizar el estado del participante',
    pt: 'Não foi possível atualizar a situação do participante',
  },
  'Add participants': { es: 'Añadir participantes', pt: 'Adicionar participantes' },
  'New participant': { es: 'Nuevo participante', pt: 'Novo participante' },
  All: { es: 'Todos', pt: 'Todos' },
  'All races': { es: 'Todas las carreras', pt: 'Todas as corridas' },
  'All participants': { es: 'Todos los participantes', pt: 'Todos os participantes' },
  'Manage registrations and participant status for this race': {
    es: 'Gestiona las inscripciones y el estado de los participantes de esta carrera',
    pt: 'Gerencie as inscrições e a situação dos participantes desta corrida',
  },
  'Manage participants across the whole event': {
    es: 'Gestiona los participantes de todo el evento',
    pt: 'Gerencie os participantes de todo o evento',
  },
  'The particpants view allows you to efficiently view, organize, and manage participants. You can filter, group, and take bulk actions':
    {
      en: 'The participants view allows you to efficiently view, organize, and manage participants. You can filter, group, and take bulk actions',
      es: 'La vista de participantes te permite verlos, ordenarlos y gestionarlos. Puedes filtrar, agrupar y actuar sobre varios a la vez',
      pt: 'A vista de participantes permite vê-los, organizá-los e gerenciá-los. Você pode filtrar, agrupar e agir sobre vários de uma vez',
    },
  Registered: { es: 'Inscritos', pt: 'Inscritos' },
  Scope: { es: 'Ámbito', pt: 'Âmbito' },
  Event: { es: 'Evento', pt: 'Evento' },
  'Unable to load participants. Please try again.': {
    es: 'No se han podido cargar los participantes. Inténtalo de nuevo.',
    pt: 'Não foi possível carregar os participantes. Tente novamente.',
  },
  Publish: { es: 'Publicar', pt: 'Publicar' },
  'Publish participants list for this race to Cloud': {
    es: 'Publicar en la nube los participantes de esta carrera',
    pt: 'Publicar na nuvem os participantes desta corrida',
  },
  'Publish participants list to Cloud': {
    es: 'Publicar en la nube la lista de participantes',
    pt: 'Publicar na nuvem a lista de participantes',
  },
  FailedMakeAthletesPublication: {
    es: 'No se ha podido publicar la lista de participantes',
    pt: 'Não foi possível publicar a lista de participantes',
  },
  'notification.participantsPublished': {
    en: 'Participants list published to Cloud',
    es: 'Lista de participantes publicada en la nube',
    pt: 'Lista de participantes publicada na nuvem',
  },
  'toast.publicationDelayDefault': {
    en: 'Changes may take up to a minute to appear in Omnivo',
    es: 'Los cambios pueden tardar un minuto en aparecer en Omnivo',
    pt: 'As mudanças podem levar um minuto para aparecer no Omnivo',
  },
  'toast.publicationLearnMore': { en: 'Learn more', es: 'Más información', pt: 'Saiba mais' },
};
