/*
 * Provides the Spanish and Portuguese wording for the form that creates an event: its labels,
 * hints, saving state and validation messages, all keyed by their English text.
 */
import type { Texts } from '../texts';

/**
 * Keys are case-sensitive, so the 'DD.MM.YYYY' pattern and the 'dd.mm.yyyy' inside the format
 * error are independent texts; a change of date format has to reach both, with their translations,
 * where the year letters become A. A badly formatted date and an invalid date have separate
 * messages. The length limits (3 to 50 letters for the name, 20 for the edition) are only wording
 * here and enforce nothing, so they must be kept equal to the limits the form checks.
 */
export const texts: Texts = {
  'Create a new event from scratch': { es: 'Crear un evento desde cero', pt: 'Criar um evento do zero' },
  'Enter your new event name and date. You can modify this information later.': {
    es: 'Introduce el nombre y la fecha del evento. Podrás cambiar estos datos más adelante.',
    pt: 'Digite o nome e a data do evento. Você pode alterar essas informações depois.',
  },
  Edition: { es: 'Edición', pt: 'Edição' },
  'DD.MM.YYYY': { es: 'DD.MM.AAAA', pt: 'DD.MM.AAAA' },
  'Start date': { es: 'Fecha de inicio', pt: 'Data de início' },
  'Event location': { es: 'Lugar del evento', pt: 'Local do evento' },
  'Optional. Example: Rio de Janeiro, Brazil': {
    es: 'Opcional. Ejemplo: Río de Janeiro, Brasil',
    pt: 'Opcional. Exemplo: Rio de Janeiro, Brasil',
  },
  'Saving...': { es: 'Guardando...', pt: 'Salvando...' },
  'Event name must have at least 3 letters': {
    es: 'El nombre del evento debe tener al menos 3 letras',
    pt: 'O nome do evento deve ter pelo menos 3 letras',
  },
  'Event name cannot exceed 50 letters': {
    es: 'El nombre del evento no puede superar las 50 letras',
    pt: 'O nome do evento não pode passar de 50 letras',
  },
  'Edition cannot exceed 20 letters': {
    es: 'La edición no puede superar las 20 letras',
    pt: 'A edição não pode passar de 20 letras',
  },
  'Start date is required': {
    es: 'La fecha de inicio es obligatoria',
    pt: 'A data de início é obrigatória',
  },
  'Invalid date format. Use dd.mm.yyyy': {
    es: 'Formato de fecha no válido. Usa dd.mm.aaaa',
    pt: 'Formato de data inválido. Use dd.mm.aaaa',
  },
  'Invalid date': { es: 'Fecha no válida', pt: 'Data inválida' },
};
