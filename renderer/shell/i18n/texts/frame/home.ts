import type { Texts } from '../../texts';

/** The home screen with the company's events. */
export const texts: Texts = {
  'It’s race day!': { es: '¡Hoy hay carrera!', pt: 'É dia de corrida!' },
  'Open your event to manage live timing, results, and race-day operations.': {
    es: 'Abre tu evento para gestionar el cronometraje en vivo, los resultados y la operación del día.',
    pt: 'Abra seu evento para gerenciar a cronometragem ao vivo, os resultados e a operação do dia.',
  },
  'Race week is here!': { es: '¡Ha llegado la semana de la carrera!', pt: 'Chegou a semana da corrida!' },
  'Review your race setup, sync your data, and prepare your timing workflow.': {
    es: 'Revisa la configuración de la carrera, sincroniza tus datos y prepara el cronometraje.',
    pt: 'Revise a configuração da corrida, sincronize seus dados e prepare a cronometragem.',
  },
  'Your events': { es: 'Tus eventos', pt: 'Seus eventos' },
  'Pick up where you left off, or create a new event.': {
    es: 'Sigue donde lo dejaste o crea un evento nuevo.',
    pt: 'Continue de onde parou ou crie um novo evento.',
  },
  ALL: { es: 'TODOS', pt: 'TODOS' },
  'Search events': { es: 'Buscar eventos', pt: 'Buscar eventos' },
  'Loading events': { es: 'Cargando eventos', pt: 'Carregando eventos' },
  'No events found': { es: 'No se han encontrado eventos', pt: 'Nenhum evento encontrado' },
  'No date': { es: 'Sin fecha', pt: 'Sem data' },
  Today: { es: 'Hoy', pt: 'Hoje' },
  'This week': { es: 'Esta semana', pt: 'Esta semana' },
  'Create your first event': { es: 'Crea tu primer evento', pt: 'Crie seu primeiro evento' },
  'NEW EVENT': { es: 'NUEVO EVENTO', pt: 'NOVO EVENTO' },
  'IMPORT FROM FILE': { es: 'IMPORTAR DE ARCHIVO', pt: 'IMPORTAR DE ARQUIVO' },
  'Importing...': { es: 'Importando...', pt: 'Importando...' },
  'Import completed': { es: 'Importación completada', pt: 'Importação concluída' },
  'Import failed': { es: 'La importación ha fallado', pt: 'A importação falhou' },
  Passings: { es: 'Pasadas', pt: 'Passagens' },
  Warnings: { es: 'Avisos', pt: 'Avisos' },
  'SIGN OUT': { es: 'CERRAR SESIÓN', pt: 'SAIR' },
};
