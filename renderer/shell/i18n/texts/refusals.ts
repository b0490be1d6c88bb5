import type { RefusalMessage } from '../../../../backend/refusals';
import type { Texts } from '../texts';

/** Explains the errors of the timing backend and the cloud to the operator. */
export const texts: Texts & Record<RefusalMessage, unknown> = {
  'A race that processes passings cannot be deleted. Close it first.': {
    es: 'No se puede eliminar una carrera que procesa pasadas. Ciérrala primero.',
    pt: 'Não é possível excluir uma corrida que processa passagens. Feche-a primeiro.',
  },
  'The value of "{{name}}" is out of range.': {
    es: 'El valor de "{{name}}" está fuera de rango.',
    pt: 'O valor de "{{name}}" está fora do intervalo permitido.',
  },
  'No participant has this bib.': {
    es: 'Ningún participante tiene este dorsal.',
    pt: 'Nenhum participante tem este número.',
  },
  'This status does not exist.': { es: 'Ese estado no existe.', pt: 'Esse estado não existe.' },
  'Failed to fetch': {
    en: 'The service is not responding',
    es: 'El servicio no responde',
    pt: 'O serviço não responde',
  },
  'The timing backend could not do this.': {
    es: 'El servicio de cronometraje no ha podido hacerlo.',
    pt: 'O serviço de cronometragem não conseguiu fazer isso.',
  },
  CloudUnavailable: {
    en: 'This computer is not connected to the cloud service.',
    es: 'Este ordenador no está conectado al servicio en la nube.',
    pt: 'Este computador não está conectado ao serviço na nuvem.',
  },
  'The event cannot be published: this computer is not connected to the cloud service.': {
    es: 'El evento no se puede publicar: este ordenador no está conectado al servicio en la nube.',
    pt: 'O evento não pode ser publicado: este computador não está conectado ao serviço na nuvem.',
  },
  NotAuthorized: {
    en: 'Your account is not allowed to do this. Sign in again.',
    es: 'Tu cuenta no puede hacer esto. Vuelve a iniciar sesión.',
    pt: 'Sua conta não pode fazer isso. Entre novamente.',
  },

  EventNotFound: { en: 'Event not found!', es: '¡Evento no encontrado!', pt: 'Evento não encontrado!' },
  RaceNotFound: { en: 'Race not found!', es: '¡Carrera no encontrada!', pt: 'Corrida não encontrada!' },
  'The race was not found.': { es: 'No se ha encontrado la carrera.', pt: 'A corrida não foi encontrada.' },
  CheckpointNotFound: {
    en: 'Checkpoint not found!',
    es: '¡Punto de control no encontrado!',
    pt: 'Ponto de controle não encontrado!',
  },
  'The checkpoint was not found.': {
    es: 'No se ha encontrado el punto de control.',
    pt: 'O ponto de controle não foi encontrado.',
  },
  SegmentNotFound: {
    en: 'Segment not found!',
    es: '¡Segmento no encontrado!',
    pt: 'Segmento não encontrado!',
  },
  ParticipantNotFound: {
    en: 'Participant not found!',
    es: '¡Participante no encontrado!',
    pt: 'Participante não encontrado!',
  },
  ParticipantsNotFound: {
    en: 'Participants not found!',
    es: '¡Participantes no encontrados!',
    pt: 'Participantes não encontrados!',
  },
  'The passing was not found.': {
    es: 'No se ha encontrado la pasada.',
    pt: 'A passagem não foi encontrada.',
  },
  'The passings of this participant result in a different status.': {
    es: 'Las pasadas de este participante dan un estado distinto.',
    pt: 'As passagens deste participante resultam em outra situação.',
  },
  'The pause was not found.': { es: 'No se ha encontrado la pausa.', pt: 'A pausa não foi encontrada.' },
  DeviceInUseInAnotherEvent: {
    en: 'The selected device is assigned to a checkpoint in another event',
    es: 'El dispositivo seleccionado está asignado a un punto de control de otro evento',
    pt: 'O dispositivo selecionado está atribuído a um ponto de controle de outro evento',
  },
  DeviceInUseInCurrentEvent: {
    en: 'The selected device is assigned to a checkpoint in the current event',
    es: 'El dispositivo seleccionado está asignado a un punto de control de este evento',
    pt: 'O dispositivo selecionado está atribuído a um ponto de controle deste evento',
  },
  DeviceReservedForShare: {
    en: 'Device reserved for sharing',
    es: 'Dispositivo reservado para compartir',
    pt: 'Dispositivo reservado para compartilhamento',
  },
  DeviceSharedWithAnotherAccount: {
    en: 'Device shared with another account',
    es: 'Dispositivo compartido con otra cuenta',
    pt: 'Dispositivo compartilhado com outra conta',
  },
  FailedToAddDevice: {
    en: 'Failed to add the device. Please try again',
    es: 'No se ha podido añadir el dispositivo. Inténtalo de nuevo',
    pt: 'Não foi possível adicionar o dispositivo. Tente novamente',
  },
  FailedToBindDevice: {
    en: 'Failed to bind the device. Please try again',
    es: 'No se ha podido vincular el dispositivo. Inténtalo de nuevo',
    pt: 'Não foi possível vincular o dispositivo. Tente novamente',
  },
  'The device does not support this command.': {
    es: 'El dispositivo no admite este comando.',
    pt: 'O dispositivo não aceita este comando.',
  },
  'The reader is not connected.': { es: 'El lector no está conectado.', pt: 'O leitor não está conectado.' },
  'The reader "{{name}}" already has this address. Disconnect it first.': {
    es: 'El lector "{{name}}" ya tiene esta dirección. Desconéctalo primero.',
    pt: 'O leitor "{{name}}" já tem este endereço. Desconecte-o primeiro.',
  },
  DeviceNotFound: {
    en: 'Device not found!',
    es: '¡Dispositivo no encontrado!',
    pt: 'Dispositivo não encontrado!',
  },

  GroupMembershipsMustBeRemovedBeforeDeletion: {
    en: 'Before you delete the group, remove its participants from it.',
    es: 'Antes de eliminar el grupo, quita a sus participantes.',
    pt: 'Antes de excluir o grupo, remova seus participantes.',
  },
  PrimaryGroupMustBeMember: {
    en: 'The primary group must be one of the participant’s groups.',
    es: 'El grupo principal debe ser uno de los grupos del participante.',
    pt: 'O grupo principal deve ser um dos grupos do participante.',
  },
  PrimaryGroupRequired: {
    en: 'The participant needs a primary group.',
    es: 'El participante necesita un grupo principal.',
    pt: 'O participante precisa de um grupo principal.',
  },
  'The participant is not in this race.': {
    es: 'El participante no está en esta carrera.',
    pt: 'O participante não está nesta corrida.',
  },
  'The passing belongs to another participant.': {
    es: 'La pasada es de otro participante.',
    pt: 'A passagem é de outro participante.',
  },

  'The group "{{name}}" already exists.': {
    es: 'El grupo "{{name}}" ya existe.',
    pt: 'O grupo "{{name}}" já existe.',
  },
  'The group "{{name}}" does not exist.': {
    es: 'No existe el grupo "{{name}}".',
    pt: 'Não existe o grupo "{{name}}".',
  },
  'The group "{{name}}" already has its own race order segment.': {
    es: 'El grupo "{{name}}" ya tiene su propio segmento de clasificación.',
    pt: 'O grupo "{{name}}" já tem seu próprio segmento de classificação.',
  },
  'The age group "{{name}}" already exists.': {
    es: 'El grupo de edad "{{name}}" ya existe.',
    pt: 'A faixa etária "{{name}}" já existe.',
  },
  'The age group "{{name}}" does not exist.': {
    es: 'No existe el grupo de edad "{{name}}".',
    pt: 'Não existe a faixa etária "{{name}}".',
  },
  'The age group "{{name}}" is in the list twice.': {
    es: 'El grupo de edad "{{name}}" está dos veces en la lista.',
    pt: 'A faixa etária "{{name}}" está duas vezes na lista.',
  },
  'The age group list "{{name}}" already exists.': {
    es: 'La lista de grupos de edad "{{name}}" ya existe.',
    pt: 'A lista de faixas etárias "{{name}}" já existe.',
  },
  'The custom field "{{name}}" already exists.': {
    es: 'El campo personalizado "{{name}}" ya existe.',
    pt: 'O campo personalizado "{{name}}" já existe.',
  },
  'The race "{{name}}" uses this checkpoint.': {
    es: 'La carrera "{{name}}" usa este punto de control.',
    pt: 'A corrida "{{name}}" usa este ponto de controle.',
  },
  'The time "{{name}}" is not valid.': {
    es: 'La hora "{{name}}" no es válida.',
    pt: 'A hora "{{name}}" não é válida.',
  },
  'The device is already in the event.': {
    es: 'El dispositivo ya está en el evento.',
    pt: 'O dispositivo já está no evento.',
  },

  ExistingCheckeredReviewRequired: {
    en: 'Review the existing checkered flag before changing the initial crossing: recorded passings already exist.',
    es: 'Revisa la bandera a cuadros antes de cambiar la pasada inicial: ya hay pasadas registradas.',
    pt: 'Revise a bandeira quadriculada antes de alterar a passagem inicial: já há passagens registradas.',
  },
  'The race has a checkpoint that the event no longer has.': {
    es: 'La carrera tiene un punto de control que ya no está en el evento.',
    pt: 'A corrida tem um ponto de controle que não está mais no evento.',
  },
  'This race already has a race order segment.': {
    es: 'Esta carrera ya tiene un segmento de clasificación.',
    pt: 'Esta corrida já tem um segmento de classificação.',
  },
  'The race is already paused.': { es: 'La carrera ya está en pausa.', pt: 'A corrida já está em pausa.' },
  'The race is not paused.': { es: 'La carrera no está en pausa.', pt: 'A corrida não está em pausa.' },
  'The status was changed after this report.': {
    es: 'El estado se cambió después de este aviso.',
    pt: 'A situação foi alterada depois deste aviso.',
  },
  'This penalty or bonus was already entered by hand.': {
    es: 'Esta penalización o bonificación ya se había introducido a mano.',
    pt: 'Esta penalidade ou este bônus já tinha sido inserido à mão.',
  },
  'In the reference table this chip belongs to bib "{{name}}". Before the start, give that bib another chip first. After the finish, use Time swap.':
    {
      es: 'En la tabla de referencia este chip es del dorsal "{{name}}". Antes de la salida, asigna primero otro chip a ese dorsal. Después de la llegada, elige "Tiempos" en "Intercambiar".',
      pt: 'Na tabela de referência este chip é do número "{{name}}". Antes da largada, dê primeiro outro chip a esse número. Depois da chegada, escolha "Tempos" em "Trocar".',
    },
  'The start time is not valid.': {
    es: 'La hora de salida no es válida.',
    pt: 'A hora de largada não é válida.',
  },
  'A simulation is already running.': {
    es: 'Ya hay una simulación en marcha.',
    pt: 'Já há uma simulação em andamento.',
  },

  '"{{name}}" is not a participant status.': {
    es: '"{{name}}" no es un estado de un participante.',
    pt: '"{{name}}" não é uma situação de um participante.',
  },
  '"{{name}}" is not a way to swap participants.': {
    es: '"{{name}}" no es una forma de intercambiar participantes.',
    pt: '"{{name}}" não é uma forma de trocar participantes.',
  },
  'A custom field needs a label.': {
    es: 'Un campo personalizado necesita un nombre.',
    pt: 'Um campo personalizado precisa de um nome.',
  },
  'A group needs a label.': { es: 'Un grupo necesita un nombre.', pt: 'Um grupo precisa de um nome.' },
  'A name for the age group list is required': {
    es: 'La lista de grupos de edad necesita un nombre',
    pt: 'A lista de faixas etárias precisa de um nome',
  },
  'A passing added by hand is always validated by the user.': {
    es: 'Una pasada añadida a mano siempre queda validada.',
    pt: 'Uma passagem adicionada à mão é sempre validada.',
  },
  'A passing before the start counts only in a classical race that has started.': {
    es: 'Una pasada anterior a la salida solo puede contar en una carrera clásica, y solo cuando esta haya empezado.',
    pt: 'Uma passagem anterior à largada só pode contar em uma corrida clássica, e só depois que ela começar.',
  },
  'A published event cannot be reset.': {
    es: 'Un evento publicado no se puede reiniciar.',
    pt: 'Um evento publicado não pode ser reiniciado.',
  },
  'A simulation cannot have this many readings.': {
    es: 'Una simulación no puede tener tantas lecturas.',
    pt: 'Uma simulação não pode ter tantas leituras.',
  },
  'A start read by a device counts instead of this one. Invalidate that start first.': {
    es: 'En lugar de esta salida cuenta una leída por un dispositivo. Invalida primero aquella.',
    pt: 'Em vez desta largada conta uma lida por um dispositivo. Invalide primeiro aquela.',
  },
  'A value of the type "{{name}}" is missing.': {
    es: 'Falta un valor del tipo "{{name}}".',
    pt: 'Falta um valor do tipo "{{name}}".',
  },
  'An action needs its identifier.': {
    es: 'Una acción necesita su identificador.',
    pt: 'Uma ação precisa do seu identificador.',
  },
  'An age group needs a code.': {
    es: 'Un grupo de edad necesita un código.',
    pt: 'Uma faixa etária precisa de um código.',
  },
  'Every age group needs a code.': {
    es: 'Cada grupo de edad necesita un código.',
    pt: 'Cada faixa etária precisa de um código.',
  },
  'An import never deletes participants.': {
    es: 'Una importación nunca elimina participantes.',
    pt: 'Uma importação nunca exclui participantes.',
  },
  'Only VALIDATED_BY_USER and INVALIDATED_BY_USER can be set by hand.': {
    es: 'A mano, una pasada solo se puede validar o invalidar.',
    pt: 'À mão, uma passagem só pode ser validada ou invalidada.',
  },
  'Only a laps race has a checkered flag.': {
    es: 'Solo una carrera por vueltas tiene bandera a cuadros.',
    pt: 'Só uma corrida por voltas tem bandeira quadriculada.',
  },
  'The race has no checkered flag yet.': {
    es: 'La carrera todavía no tiene bandera a cuadros.',
    pt: 'A corrida ainda não tem bandeira quadriculada.',
  },
  'The notification is not valid.': { es: 'El aviso no es válido.', pt: 'O aviso não é válido.' },
  'No passing was selected.': {
    es: 'No se ha seleccionado ninguna pasada.',
    pt: 'Nenhuma passagem foi selecionada.',
  },
  'The upload mode "{{name}}" does not exist.': {
    es: 'No existe el modo de envío "{{name}}".',
    pt: 'Não existe o modo de envio "{{name}}".',
  },
  'The file could not be used ("{{name}}").': {
    es: 'No se ha podido usar el archivo ("{{name}}").',
    pt: 'Não foi possível usar o arquivo ("{{name}}").',
  },
  CloudOnly: {
    en: 'Only the cloud service can do this.',
    es: 'Solo el servicio en la nube puede hacer esto.',
    pt: 'Só o serviço na nuvem pode fazer isso.',
  },
  CheckpointIsProcessingPassings: {
    en: 'The checkpoint is still processing passings.',
    es: 'El punto de control todavía está procesando pasadas.',
    pt: 'O ponto de controle ainda está processando passagens.',
  },
  CloudEventNotReadyForDeviceBinding: {
    en: 'The event is not ready in the cloud yet. Wait for sync to finish and try again.',
    es: 'El evento todavía no está listo en la nube. Espera a que termine la sincronización e inténtalo de nuevo.',
    pt: 'O evento ainda não está pronto na nuvem. Aguarde o fim da sincronização e tente novamente.',
  },
  'A bib number for the participant is required': {
    es: 'El participante necesita un dorsal',
    pt: 'O participante precisa de um número',
  },
  'A name for the checkpoint is required': {
    es: 'El punto necesita un nombre',
    pt: 'O ponto precisa de um nome',
  },
  'A name for the race is required': {
    es: 'La carrera necesita un nombre',
    pt: 'A corrida precisa de um nome',
  },
  'A name for the segment is required': {
    es: 'El segmento necesita un nombre',
    pt: 'O segmento precisa de um nome',
  },
  'Event name is required': {
    es: 'El nombre del evento es obligatorio',
    pt: 'O nome do evento é obrigatório',
  },
  'Race cannot be deleted. A published event needs at least one race': {
    es: 'La carrera no se puede eliminar. Un evento publicado necesita al menos una carrera',
    pt: 'A corrida não pode ser excluída. Um evento publicado precisa de pelo menos uma corrida',
  },

  'This file is not an exported event.': {
    es: 'Este archivo no es un evento exportado.',
    pt: 'Este arquivo não é um evento exportado.',
  },
  'An exported event is a file whose name ends in ".tar.gz".': {
    es: 'Un evento exportado es un archivo cuyo nombre termina en ".tar.gz".',
    pt: 'Um evento exportado é um arquivo cujo nome termina em ".tar.gz".',
  },
  'The file or folder was not found.': {
    es: 'No se ha encontrado el archivo o la carpeta.',
    pt: 'O arquivo ou a pasta não foi encontrado.',
  },
  'TVK has no permission to open the file.': {
    es: 'TVK no tiene permiso para abrir el archivo.',
    pt: 'O TVK não tem permissão para abrir o arquivo.',
  },
  'The event is too large to export.': {
    es: 'El evento es demasiado grande para exportarlo.',
    pt: 'O evento é grande demais para ser exportado.',
  },
  'The disk is full.': { es: 'El disco está lleno.', pt: 'O disco está cheio.' },

  EventNotPublished: {
    en: 'Publish the event first.',
    es: 'Publica primero el evento.',
    pt: 'Publique primeiro o evento.',
  },
  NoParticipantsToPublish: {
    en: 'There are no participants to publish yet.',
    es: 'Todavía no hay participantes para publicar.',
    pt: 'Ainda não há participantes para publicar.',
  },
  NoProgressToPublish: {
    en: 'There is no race progress to publish yet.',
    es: 'Todavía no hay progreso de carrera para publicar.',
    pt: 'Ainda não há progresso da corrida para publicar.',
  },
  'Select at least one race for this cup': {
    es: 'Selecciona al menos una carrera para esta copa',
    pt: 'Selecione pelo menos uma corrida para esta copa',
  },
  'Team cup name is required': {
    es: 'El nombre de la copa es obligatorio',
    pt: 'O nome da copa é obrigatório',
  },
  'The team cup was not found.': {
    es: 'No se encontró la copa por equipos.',
    pt: 'A copa por equipes não foi encontrada.',
  },
  NoResultsToPublish: {
    en: 'There are no finished results to publish yet.',
    es: 'Todavía no hay resultados finales para publicar.',
    pt: 'Ainda não há resultados finais para publicar.',
  },
};
