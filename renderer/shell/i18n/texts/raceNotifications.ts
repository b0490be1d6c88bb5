import type { Texts } from '../texts';

/** Texts for the dock with the reports of the judges. */
export const texts: Texts = {
  'Race Notifications': { es: 'Avisos de carrera', pt: 'Avisos da corrida' },
  'Race notification': { es: 'Aviso de carrera', pt: 'Aviso da corrida' },
  Judge: { es: 'Juez', pt: 'Juiz' },
  'Unknown judge': { es: 'Juez desconocido', pt: 'Juiz desconhecido' },
  New: { es: 'Nuevo', pt: 'Novo' },
  Detach: { es: 'Desacoplar', pt: 'Desafixar' },
  'Attach to footer': { es: 'Acoplar al pie', pt: 'Fixar no rodapé' },
  Minimize: { es: 'Minimizar', pt: 'Minimizar' },
  Collapse: { es: 'Contraer', pt: 'Recolher' },
  Expand: { es: 'Expandir', pt: 'Expandir' },
  'Race alerts': { es: 'Alertas', pt: 'Alertas' },
  'Team Chat': { es: 'Chat del equipo', pt: 'Chat da equipe' },
  'Last alert': { es: 'Última alerta', pt: 'Último alerta' },
  'No alerts yet': { es: 'Todavía no hay alertas', pt: 'Ainda não há alertas' },
  'Loading alerts...': { es: 'Cargando alertas...', pt: 'Carregando alertas...' },
  'Unable to load alerts': {
    es: 'No se han podido cargar las alertas',
    pt: 'Não foi possível carregar os alertas',
  },
  'No alerts match current filters': {
    es: 'Ninguna alerta coincide con los filtros actuales',
    pt: 'Nenhum alerta corresponde aos filtros atuais',
  },
  'No team chat messages yet': {
    es: 'Todavía no hay mensajes en el chat del equipo',
    pt: 'Ainda não há mensagens no chat da equipe',
  },
  'Bind a Pexla and extend your timing capabilities on race day!': {
    es: '¡Vincula un Pexla y amplía tu cronometraje el día de la carrera!',
    pt: 'Vincule um Pexla e amplie sua cronometragem no dia da corrida!',
  },
  'Type a team chat message': {
    es: 'Escribe un mensaje para el equipo',
    pt: 'Escreva uma mensagem para a equipe',
  },
  Send: { es: 'Enviar', pt: 'Enviar' },
  'Sending...': { es: 'Enviando...', pt: 'Enviando...' },
  'Failed to send team chat message': {
    es: 'No se ha podido enviar el mensaje',
    pt: 'Não foi possível enviar a mensagem',
  },
  'Team chat message cannot exceed 500 characters': {
    es: 'El mensaje no puede superar los 500 caracteres',
    pt: 'A mensagem não pode ter mais de 500 caracteres',
  },
};
