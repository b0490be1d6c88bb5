/*
 * Holds the Spanish and Portuguese messages shown while a screen loads, waits for its snapshot, is
 * not found or fails to load, keyed by their English text.
 */
import type { Texts } from '../texts';

/**
 * Lookups need the exact punctuation: 'Loading screen...' ends in three full stops, and a single
 * ellipsis character would be a different key.
 */
export const texts: Texts = {
  'Loading screen...': { es: 'Cargando pantalla...', pt: 'Carregando tela...' },
  'Screen not found': { es: 'Pantalla no encontrada', pt: 'Tela não encontrada' },
  'Unable to load the screen. Retry the connection.': {
    es: 'No se pudo cargar la pantalla. Reintenta la conexión.',
    pt: 'Não foi possível carregar a tela. Tente conectar novamente.',
  },
  'Waiting for the screen snapshot. Keep TVK open and connected.': {
    es: 'Esperando los datos de la pantalla. Mantén TVK abierto y conectado.',
    pt: 'Aguardando os dados da tela. Mantenha o TVK aberto e conectado.',
  },
};
