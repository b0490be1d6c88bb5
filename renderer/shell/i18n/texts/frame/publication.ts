/*
 * Provides the wording for taking an event out of Draft and for what follows: preconditions, the
 * confirmation, success or failure, the public link and the automatic updates. The texts follow
 * the order a user meets them, from the need for one race and saved settings to the warning that
 * publishing cannot be undone. Several instructions are cut into fragments, which read as one
 * sentence when shown in sequence. Such fragments have to be translated as a group, since word
 * order differs between the languages. Values known only at display time enter through
 * double-brace placeholders.
 */
import type { Texts } from '../../texts';

export const texts: Texts = {
  'Publish to TAVIK Omnivo': { es: 'Publicar en TAVIK Omnivo', pt: 'Publicar no TAVIK Omnivo' },
  'Publish event': { es: 'Publicar evento', pt: 'Publicar evento' },
  'You must have at least one race created to publish the event': {
    es: 'Debes tener al menos una carrera creada para publicar el evento',
    pt: 'É preciso ter pelo menos uma corrida criada para publicar o evento',
  },
  'Save your changes in the settings first': {
    es: 'Guarda primero tus cambios en la configuración',
    pt: 'Salve primeiro suas alterações nas configurações',
  },
  'Take the event out fo Draft?': {
    en: 'Take the event out of Draft?',
    es: '¿Sacar el evento de Borrador?',
    pt: 'Tirar o evento de Rascunho?',
  },
  "Once an event is published, it cannot be reverted to 'Draft,' and the name, edition, and start date become locked. Visibility and settings can be managed in your TAVIK Cloud account.":
    {
      es: 'Una vez publicado, el evento no puede volver a Borrador, y el nombre, la edición y la fecha de inicio quedan bloqueados. La visibilidad y la configuración se gestionan en tu cuenta de TAVIK Cloud.',
      pt: 'Depois de publicado, o evento não pode voltar a Rascunho, e o nome, a edição e a data de início ficam bloqueados. A visibilidade e as configurações são gerenciadas na sua conta TAVIK Cloud.',
    },
  'Event successfully published': {
    es: 'Evento publicado correctamente',
    pt: 'Evento publicado com sucesso',
  },
  'Failed to publish event': {
    es: 'No se ha podido publicar el evento',
    pt: 'Não foi possível publicar o evento',
  },

  'Your event is now published 🎉 🥳': {
    es: 'Tu evento ya está publicado 🎉 🥳',
    pt: 'Seu evento está publicado 🎉 🥳',
  },
  'Your event is now available for all audiences in the TAVIK Omnivo in the following link:': {
    es: 'Tu evento ya está disponible para todo el público en TAVIK Omnivo en el siguiente enlace:',
    pt: 'Seu evento já está disponível para todos os públicos no TAVIK Omnivo no seguinte link:',
  },
  'Available on this computer only': {
    es: 'Disponible solo en este ordenador',
    pt: 'Disponível somente neste computador',
  },
  'Public event site is unavailable in this environment': {
    es: 'El sitio público de eventos no está disponible en este entorno',
    pt: 'O site público de eventos não está disponível neste ambiente',
  },
  'To publish participants list go to the': {
    es: 'Para publicar la lista de participantes ve a la pestaña',
    pt: 'Para publicar a lista de participantes vá à aba',
  },
  'All Participants': { es: 'Todos los participantes', pt: 'Todos os participantes' },
  'tab and press the': { es: 'y pulsa el icono', pt: 'e pressione o ícone' },
  'To publish leaderboard results go to the ': {
    es: 'Para publicar los resultados ve al ',
    pt: 'Para publicar os resultados vá ao ',
  },
  'Results or Team Cups menu': {
    es: 'menú Resultados o Copas por equipos',
    pt: 'menu Resultados ou Copas por equipes',
  },
  'and press the': { es: 'y pulsa el icono', pt: 'e pressione o ícone' },
  icon: { es: '', pt: '' },
  "To manage your event's publication styles and visibility within the TAVIK Omnivo, go to your Cloud account":
    {
      es: 'Para gestionar los estilos de publicación y la visibilidad de tu evento en TAVIK Omnivo, ve a tu cuenta de la nube',
      pt: 'Para gerenciar os estilos de publicação e a visibilidade do seu evento no TAVIK Omnivo, vá à sua conta da nuvem',
    },
  here: { es: 'aquí', pt: 'aqui' },

  'Auto publish': { es: 'Publicación automática', pt: 'Publicação automática' },
  'Enable automatic publication updates': {
    es: 'Activar las actualizaciones automáticas de la publicación',
    pt: 'Ativar as atualizações automáticas da publicação',
  },
  '{{count}} automatic update(s) active': {
    es: 'Actualizaciones automáticas activas: {{count}}',
    pt: 'Atualizações automáticas ativas: {{count}}',
  },
  'Keep public event data updated automatically': {
    es: 'Mantén al día los datos públicos del evento automáticamente',
    pt: 'Mantenha os dados públicos do evento atualizados automaticamente',
  },
  'Race progress': { es: 'Progreso de la carrera', pt: 'Progresso da corrida' },
  'Changes save immediately': {
    es: 'Los cambios se guardan al instante',
    pt: 'As alterações são salvas na hora',
  },
  'Unable to update auto publish': {
    es: 'No se ha podido actualizar la publicación automática',
    pt: 'Não foi possível atualizar a publicação automática',
  },
  'Automatic publication in progress': {
    es: 'Publicación automática en curso',
    pt: 'Publicação automática em andamento',
  },
  'Publication button re-arming in {{time}}': {
    es: 'El botón de publicar se reactiva en {{time}}',
    pt: 'O botão de publicar será reativado em {{time}}',
  },
};
