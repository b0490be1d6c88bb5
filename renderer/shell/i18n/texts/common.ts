/*
 * Maps general button labels and one generic error message from their English text to Spanish and
 * Portuguese.
 */
import type { Texts } from '../texts';

/**
 * These labels name no particular screen or object, so a change to one shows wherever its key is
 * used.
 */
export const texts: Texts = {
  Cancel: { es: 'Cancelar', pt: 'Cancelar' },
  Close: { es: 'Cerrar', pt: 'Fechar' },
  Retry: { es: 'Reintentar', pt: 'Tentar novamente' },
  Save: { es: 'Guardar', pt: 'Salvar' },
  'An error occurred': { es: 'Se ha producido un error', pt: 'Ocorreu um erro' },
};
