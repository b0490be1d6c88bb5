import type { Texts } from '../texts';

/** Why the timing backend or the cloud refused something, in the words of the operator. */
export const texts: Texts = {
  'A race that processes passings cannot be deleted. Close it first.': {
    es: 'No se puede eliminar una carrera que procesa pasadas. Ciérrala primero.',
    pt: 'Não é possível excluir uma corrida que processa passagens. Feche-a primeiro.',
  },
  'A simulation of so many readings is not possible.': {
    es: 'No es posible una simulación con tantas lecturas.',
    pt: 'Não é possível uma simulação com tantas leituras.',
  },
  'The value of "{{name}}" is out of range.': {
    es: 'El valor de "{{name}}" está fuera de rango.',
    pt: 'O valor de "{{name}}" está fora do intervalo permitido.',
  },
  'Failed to fetch': {
    en: 'The service does not answer',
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
    en: 'Your account may not do this. Sign in again.',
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
  'The pause was not found.': { es: 'No se ha encontrado la pausa.', pt: 'A pausa não foi encontrada.' },
  DeviceNotFound: {
    en: 'Device not found!',
    es: '¡Dispositivo no encontrado!',
    pt: 'Dispositivo não encontrado!',
  },

  GroupMembershipsMustBeRemovedBeforeDeletion: {
    es: 'Antes de eliminar el grupo, quita a sus participantes.',
    pt: 'Antes de excluir o grupo, remova seus participantes.',
  },
  PrimaryGroupMustBeMember: {
    es: 'El grupo principal debe ser uno de los grupos del participante.',
    pt: 'O grupo principal deve ser um dos grupos do participante.',
  },
  PrimaryGroupRequired: {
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
  'There is no group "{{name}}".': {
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
  'There is no age group "{{name}}".': {
    es: 'No existe el grupo de edad "{{name}}".',
    pt: 'Não existe a faixa etária "{{name}}".',
  },
  'The age group "{{name}}" stands in the list twice.': {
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
  'The time "{{name}}" cannot be read.': {
    es: 'No se puede leer la hora "{{name}}".',
    pt: 'Não é possível ler a hora "{{name}}".',
  },
  'The device is already in the event.': {
    es: 'El dispositivo ya está en el evento.',
    pt: 'O dispositivo já está no evento.',
  },

  ExistingCheckeredReviewRequired: {
    en: 'Review the existing checkered flag before changing the initial crossing: recorded passings already exist.',
    es: 'Revisa la bandera a cuadros antes de cambiar el cruce inicial: ya hay pasadas registradas.',
    pt: 'Revise a bandeira quadriculada antes de alterar o cruzamento inicial: já há passagens registradas.',
  },
  'The race has a checkpoint that the event no longer has.': {
    es: 'La carrera tiene un punto de control que ya no está en el evento.',
    pt: 'A corrida tem um ponto de controle que não está mais no evento.',
  },
  'This race already has a race order segment.': {
    es: 'Esta carrera ya tiene un segmento de clasificación.',
    pt: 'Esta corrida já tem um segmento de classificação.',
  },
  'The race is paused already.': { es: 'La carrera ya está en pausa.', pt: 'A corrida já está em pausa.' },
  'The race is not paused.': { es: 'La carrera no está en pausa.', pt: 'A corrida não está em pausa.' },
  'The start time cannot be read.': {
    es: 'No se puede leer la hora de salida.',
    pt: 'Não é possível ler a hora de largada.',
  },
  'A simulation is already running.': {
    es: 'Ya hay una simulación en marcha.',
    pt: 'Já há uma simulação em andamento.',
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
  'The file may not be opened.': {
    es: 'No hay permiso para abrir el archivo.',
    pt: 'Não há permissão para abrir o arquivo.',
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
    pt: 'Ainda não há andamento da corrida para publicar.',
  },
  NoResultsToPublish: {
    en: 'There are no finished results to publish yet.',
    es: 'Todavía no hay resultados finales para publicar.',
    pt: 'Ainda não há resultados finais para publicar.',
  },
};
