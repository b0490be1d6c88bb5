/*
 * Holds Spanish and Portuguese for general-purpose button labels, waiting texts and two error
 * messages, keyed by their English wording.
 */
import type { Texts } from '../../texts';

/**
 * No entry has an `en` text, so the key is the only English wording here. `{{name}}` sits inside
 * quotation marks that belong to the text, so the value should come without its own.
 */
export const texts: Texts = {
  Accept: { es: 'Aceptar', pt: 'Aceitar' },
  Cancel: { es: 'Cancelar', pt: 'Cancelar' },
  Close: { es: 'Cerrar', pt: 'Fechar' },
  'Loading...': { es: 'Cargando...', pt: 'Carregando...' },
  Retry: { es: 'Reintentar', pt: 'Tentar novamente' },
  Save: { es: 'Guardar', pt: 'Salvar' },
  'Wait...': { es: 'Espera...', pt: 'Aguarde...' },
  'No browser could be opened for "{{name}}".': {
    es: 'No se ha podido abrir un navegador para "{{name}}".',
    pt: 'Não foi possível abrir um navegador para "{{name}}".',
  },
  'An error occurred': { es: 'Se ha producido un error', pt: 'Ocorreu um erro' },
};
