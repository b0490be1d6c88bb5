import type { Texts } from '../texts';

export const texts: Texts = {
  'Tavik kiosk': { es: null, pt: null },
  'This event runs on Tavik technology': { es: null, pt: null },
  'Bib Check': { es: 'Consulta de bib', pt: 'Consulta de bib' },
  'Enter a bib number to instantly check participant registration data.': {
    es: 'Introduce un bib para consultar al instante la inscripción del participante.',
    pt: 'Introduz um bib para consultar de imediato a inscrição do participante.',
  },
  'Registration lookup': { es: 'Consulta de inscripción', pt: 'Consulta de inscrição' },
  'Show keyboard': { es: 'Mostrar teclado', pt: 'Mostrar teclado' },
  'Hide keyboard': { es: 'Ocultar teclado', pt: 'Ocultar teclado' },
  // The kiosks are for participants, so some words differ from those for operators.
  'kiosk.bib': { en: 'Bib', es: 'Bib', pt: 'Bib' },
  'kiosk.bibOf': { en: 'Bib #{{bib}}', es: 'Bib #{{bib}}', pt: 'Bib #{{bib}}' },
  'kiosk.gender': { en: 'Gender', es: 'Género', pt: 'Gênero' },
  'kiosk.ageGroup': { en: 'Age group', es: 'Categoría', pt: 'Categoria' },
  'kiosk.overall': { en: 'Overall', es: 'Global', pt: 'Global' },
  'kiosk.bibNumber': { en: 'Bib number', es: 'Número de bib', pt: 'Número do bib' },
  'kiosk.search': { en: 'Search...', es: 'Buscar...', pt: 'Pesquisar...' },
  'kiosk.lastName': { en: 'Last Name', es: 'Apellido', pt: 'Sobrenome' },
  'First name': { es: 'Nombre', pt: 'Nome' },
  'Ready to search': { es: 'Listo para buscar', pt: 'Pronto para pesquisar' },
  'Type a bib number and tap Search to display registration details.': {
    es: 'Escribe un número de bib y pulsa Buscar para mostrar los datos de inscripción.',
    pt: 'Escreve um número de bib e toca em Pesquisar para mostrar os dados de inscrição.',
  },
  'Enter a bib number.': { es: 'Introduce un número de bib.', pt: 'Introduz um número de bib.' },
  'No registration found for bib #{{bib}}.': {
    es: 'No se encontró inscripción para el bib #{{bib}}.',
    pt: 'Nenhuma inscrição encontrada para o bib #{{bib}}.',
  },
  'Unable to load registration information. Try again.': {
    es: 'No se pudo cargar la información de inscripción. Inténtalo de nuevo.',
    pt: 'Não foi possível carregar as informações de inscrição. Tenta novamente.',
  },
  'Race Check': { es: 'Consulta de resultados', pt: 'Consulta de resultados' },
  'Enter a bib number to display live results, rankings, and a photo-ready presentation mode.': {
    es: 'Introduce un bib para mostrar resultados en vivo, clasificaciones y un modo presentación listo para la foto.',
    pt: 'Introduz um bib para mostrar resultados em direto, classificações e um modo apresentação pronto para fotografia.',
  },
  'Results lookup': { es: 'Consulta de resultados', pt: 'Consulta de resultados' },
  'Cloud mode uses the latest published live snapshot.': {
    es: 'El modo cloud usa la última instantánea en vivo publicada.',
    pt: 'O modo cloud usa a mais recente instantânea em direto publicada.',
  },
  'Local mode loads the latest live results directly from the race laptop.': {
    es: 'El modo local carga los últimos resultados en vivo directamente desde el portátil de carrera.',
    pt: 'O modo local carrega os mais recentes resultados em direto diretamente do portátil da corrida.',
  },
  'Type a bib number and tap Search to display live race results and rankings.': {
    es: 'Escribe un número de bib y pulsa Buscar para mostrar resultados y clasificaciones en vivo.',
    pt: 'Escreve um número de bib e toca em Pesquisar para mostrar resultados e classificações em direto.',
  },
  'Presentation mode': { es: 'Modo presentación', pt: 'Modo apresentação' },
  'Participants found for this bib': {
    es: 'Participantes encontrados para este bib',
    pt: 'Participantes encontrados para este bib',
  },
  'Results found for this bib': {
    es: 'Resultados encontrados para este bib',
    pt: 'Resultados encontrados para este bib',
  },
  'Race result': { es: 'Resultado de carrera', pt: 'Resultado da corrida' },
  'No official time yet': { es: 'Aún no hay tiempo oficial', pt: 'Ainda não há tempo oficial' },
  'Segment breakdown': { es: 'Desglose de segmentos', pt: 'Desagregação de segmentos' },
  Rank: { es: 'Puesto', pt: 'Posição' },
  'Official result': { es: 'Resultado oficial', pt: 'Resultado oficial' },
  'No segment information available for this participant yet.': {
    es: 'Todavía no hay información de segmentos para este participante.',
    pt: 'Ainda não há informação de segmentos disponível para este participante.',
  },
  'Official results': { es: 'Resultados oficiales', pt: 'Resultados oficiais' },
  'Waiting for the latest live results snapshot.': {
    es: 'Esperando la última instantánea de resultados en vivo.',
    pt: 'A aguardar a mais recente instantânea de resultados em direto.',
  },
  'No race result found for bib #{{bib}}.': {
    es: 'No se encontraron resultados para el bib #{{bib}}.',
    pt: 'Nenhum resultado encontrado para o bib #{{bib}}.',
  },
  'Unable to load race results. Try again.': {
    es: 'No se pudieron cargar los resultados. Inténtalo de nuevo.',
    pt: 'Não foi possível carregar os resultados. Tenta novamente.',
  },
};
