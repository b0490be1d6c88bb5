/*
 * Supplies the Spanish and Portuguese wording for the event title bar and its menus, keyed by the
 * string that the interface looks up.
 */
import type { Texts } from '../../texts';

/**
 * Keys are the English wording itself, so most entries carry no `en`. 'Get Help' is the exception:
 * its `en` makes the label 'Help' while the key stays longer.
 */
export const texts: Texts = {
  'Tavik logo': { es: 'Logotipo de Tavik', pt: 'Logotipo da Tavik' },
  'Unable to load event': {
    es: 'No se ha podido cargar el evento',
    pt: 'Não foi possível carregar o evento',
  },
  'Untitled event': { es: 'Evento sin título', pt: 'Evento sem título' },
  DRAFT: { es: 'BORRADOR', pt: 'RASCUNHO' },
  PUBLISHED: { es: 'PUBLICADO', pt: 'PUBLICADO' },
  'Open in your cloud account': { es: 'Abrir en tu cuenta de la nube', pt: 'Abrir na sua conta da nuvem' },

  'Open menu': { es: 'Abrir menú', pt: 'Abrir menu' },
  'Close menu': { es: 'Cerrar menú', pt: 'Fechar menu' },
  'Quick actions': { es: 'Acciones rápidas', pt: 'Ações rápidas' },
  'Screens & kiosks': { es: 'Pantallas y kioscos', pt: 'Ecrãs e quiosques' },
  'Select Event': { es: 'Cambiar Evento', pt: 'Selecionar Evento' },
  'Get Help': { en: 'Help', es: 'Ayuda', pt: 'Ajuda' },
  'Sign out': { es: 'Cerrar sesión', pt: 'Sair' },
};
