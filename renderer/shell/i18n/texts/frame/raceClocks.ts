/*
 * Gives the Spanish and Portuguese labels for the race clocks panel and race simulation.
 */
import type { Texts } from '../../texts';

/**
 * Capitals in 'PUBLICADOS' echo the status label in the header texts, so keep both in step.
 */
export const texts: Texts = {
  Simulate: { es: 'Simular', pt: 'Simular' },
  'Race simulation': { es: 'Simulación de carrera', pt: 'Simulação de corrida' },
  'Simulations not available for PUBLISHED events': {
    es: 'No se pueden simular eventos PUBLICADOS',
    pt: 'Não é possível simular eventos PUBLICADOS',
  },
  'Race clocks': { es: 'Relojes', pt: 'Relógios' },
  'Show race clocks': { es: 'Mostrar los relojes de carrera', pt: 'Mostrar os relógios das corridas' },
  'Attach to side': { es: 'Fijar al costado', pt: 'Fixar na lateral' },
};
