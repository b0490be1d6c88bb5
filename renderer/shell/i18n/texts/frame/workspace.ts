/*
 * Names the areas of an open event and words the two choices a user may face while working there.
 * One concerns the welcome guide, which stops opening for that event once closed. The other
 * appears when leaving a course with unsaved edits, and offers to discard them or keep editing.
 * The remaining texts are short tab and navigation labels plus the prompt shown before an area is
 * chosen.
 */
import type { Texts } from '../../texts';

/**
 * No entry has `en`, so each key doubles as its English text, and rewording the English means
 * changing the key here and wherever it is looked up. The long warnings include their final full
 * stop in the key. Both translations of the unsaved-course warning name the route draft and the
 * checkpoint placement, so the user knows that both are lost.
 */
export const texts: Texts = {
  'Untitled Team Cup': { es: 'Copa por equipos sin título', pt: 'Copa por equipes sem título' },
  'Event areas': { es: 'Áreas del evento', pt: 'Áreas do evento' },
  'Event Dashboard': { es: 'Panel del evento', pt: 'Painel do evento' },
  Participants: { es: 'Participantes', pt: 'Participantes' },
  Results: { es: 'Resultados', pt: 'Resultados' },
  Checkpoints: { es: 'Puntos de control', pt: 'Pontos de controle' },
  Races: { es: 'Carreras', pt: 'Corridas' },
  Segments: { es: 'Segmentos', pt: 'Segmentos' },
  'Team Cups': { es: 'Copas por equipos', pt: 'Copas por equipes' },
  Groups: { es: 'Grupos', pt: 'Grupos' },
  'Age groups': { es: 'Grupos de edad', pt: 'Faixas etárias' },
  Devices: { es: 'Dispositivos', pt: 'Dispositivos' },
  Settings: { es: 'Configuración', pt: 'Configurações' },
  'Filter tab': { es: 'Filtrar pestaña', pt: 'Filtrar aba' },
  'Welcome Guide': { es: 'Guía de bienvenida', pt: 'Guia de boas-vindas' },
  'If you close this guide, it will stop opening for this event. You can keep it open as a reference until the setup is ready.':
    {
      es: 'Si cierras esta guía, dejará de abrirse en este evento. Puedes dejarla abierta como referencia hasta terminar la preparación.',
      pt: 'Se você fechar este guia, ele deixará de abrir neste evento. Você pode mantê-lo aberto como referência até terminar a preparação.',
    },
  "Close guide, I'm experienced": {
    es: 'Cerrar, tengo experiencia',
    pt: 'Fechar, tenho experiência',
  },
  'Keep it open': { es: 'Dejar abierta', pt: 'Manter aberto' },
  'Course Designer': { es: 'Diseñador de recorridos', pt: 'Editor de percursos' },
  'This course has unsaved changes. If you continue, your draft route and checkpoint placement updates will be discarded.':
    {
      es: 'Este recorrido tiene cambios sin guardar. Si continúas, se descartarán el borrador de la ruta y la colocación de los puntos de control.',
      pt: 'Este percurso tem alterações não salvas. Se continuar, o rascunho da rota e o posicionamento dos pontos de controle serão descartados.',
    },
  'Discard changes': { es: 'Descartar cambios', pt: 'Descartar alterações' },
  'Keep editing': { es: 'Seguir editando', pt: 'Continuar editando' },
  'Choose an area of your event to begin': {
    es: 'Elige un área de tu evento para empezar',
    pt: 'Escolha uma área do seu evento para começar',
  },
};
