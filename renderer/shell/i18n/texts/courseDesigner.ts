/*
 * Supplies the Spanish and Portuguese wording for drawing or importing a race route, placing
 * checkpoints on a map, setting the race location and saving the course. The table is plain data
 * keyed by the English text, with the translations under es and pt. Names in double braces mark
 * where run-time values go, and they are spelled the same in the key and in both translations.
 * Messages for failed imports and failed location searches are separate entries per cause, so the
 * calling code has to choose the key that fits the failure.
 */
import type { Texts } from '../texts';

/**
 * Translate the words around a placeholder but never its name: with placed 3 and total 5,
 * 'Checkpoints mapped: {{placed}} / {{total}}' reads 'Puntos de control ubicados: 3 / 5' in
 * Spanish, and a renamed placeholder would no longer match the value supplied. No unit follows
 * {{distance}}, nor {{value}} in 'Distance: {{value}}', so the value has to bring its own. The key
 * placeOnMap is an identifier rather than a sentence, which is why it needs en to give 'Place'.
 * The quoted "latitude, longitude" shows an input pattern, and its words are translated too.
 */
export const texts: Texts = {
  'Course is ready for predictive tracking': {
    es: 'El recorrido está listo para el seguimiento predictivo',
    pt: 'O percurso está pronto para o rastreamento preditivo',
  },
  'Course is defined, but it is not ready for predictive tracking yet. {{issue}}': {
    es: 'El recorrido está definido, pero aún no está listo para el seguimiento predictivo. {{issue}}',
    pt: 'O percurso está definido, mas ainda não está pronto para o rastreamento preditivo. {{issue}}',
  },
  'Course Designer becomes available once the event has at least one classical race.': {
    es: 'El diseñador de recorridos estará disponible cuando el evento tenga al menos una carrera clásica.',
    pt: 'O editor de percursos fica disponível quando o evento tiver pelo menos uma corrida clássica.',
  },
  'Save the event first to enable Course Designer.': {
    es: 'Guarda primero el evento para activar el diseñador de recorridos.',
    pt: 'Salve o evento primeiro para ativar o editor de percursos.',
  },
  'Loading course designer...': {
    es: 'Cargando el diseñador de recorridos...',
    pt: 'Carregando o editor de percursos...',
  },
  'Create at least one classical race before opening the course designer. Time-trial and laps races are not supported in this first version.':
    {
      es: 'Crea al menos una carrera clásica antes de abrir el diseñador de recorridos. Esta primera versión no admite contrarrelojes ni carreras por vueltas.',
      pt: 'Crie pelo menos uma corrida clássica antes de abrir o editor de percursos. Esta primeira versão não aceita contrarrelógios nem corridas por voltas.',
    },
  'Replace route': { es: 'Reemplazar la ruta', pt: 'Substituir a rota' },
  'The route you drew is not saved. The imported route will replace it.': {
    es: 'La ruta que dibujaste no está guardada. La ruta importada la reemplazará.',
    pt: 'A rota que você desenhou não está salva. A rota importada vai substituí-la.',
  },
  'Click the map to move {{value}}': {
    es: 'Haz clic en el mapa para mover: {{value}}',
    pt: 'Clique no mapa para mover: {{value}}',
  },
  'Click the map to place {{value}}': {
    es: 'Haz clic en el mapa para ubicar {{value}}',
    pt: 'Clique no mapa para posicionar {{value}}',
  },
  'point {{value}}': { es: 'punto {{value}}', pt: 'ponto {{value}}' },
  'Build the course': { es: 'Crea el recorrido', pt: 'Monte o percurso' },
  'Draw or import the race route and place checkpoints on the map in whichever order works best. You can start with the route and then map checkpoints, or place checkpoints first and route through them afterwards.':
    {
      es: 'Dibuja o importa la ruta y ubica los puntos de control en el orden que prefieras. Puedes empezar por la ruta y luego ubicar los puntos de control, o ubicarlos primero y después trazar la ruta por ellos.',
      pt: 'Desenhe ou importe a rota e posicione os pontos de controle na ordem que preferir. Você pode começar pela rota e depois posicionar os pontos de controle, ou posicioná-los primeiro e depois traçar a rota por eles.',
    },
  'Set race map location': {
    es: 'Definir la ubicación de la carrera',
    pt: 'Definir a localização da corrida',
  },
  'Where is this event based?': { es: '¿Dónde se celebra este evento?', pt: 'Onde acontece este evento?' },
  'Set a race-specific default map position. This overrides the event location for the selected race.': {
    es: 'Define una posición inicial del mapa para esta carrera. Sustituye a la ubicación del evento.',
    pt: 'Defina uma posição inicial do mapa para esta corrida. Ela substitui a localização do evento.',
  },
  'Search the event location to center the map, or upload a GPX/KML file and start from the imported course.':
    {
      es: 'Busca la ubicación del evento para centrar el mapa, o sube un archivo GPX/KML y parte del recorrido importado.',
      pt: 'Busque a localização do evento para centralizar o mapa, ou envie um arquivo GPX/KML e parta do percurso importado.',
    },
  'Race location': { es: 'Ubicación de la carrera', pt: 'Localização da corrida' },
  'Rio de Janeiro, Brazil': { es: 'Río de Janeiro, Brasil', pt: 'Rio de Janeiro, Brasil' },
  'Changing the race location clears the current course draft so you can redraw it in the new area.': {
    es: 'Cambiar la ubicación borra el borrador del recorrido para que lo dibujes en la nueva zona.',
    pt: 'Mudar a localização apaga o rascunho do percurso para que você o desenhe na nova área.',
  },
  'Save location': { es: 'Guardar ubicación', pt: 'Salvar localização' },
  'Upload GPX / KML': { es: 'Subir GPX / KML', pt: 'Enviar GPX / KML' },
  'Use map': { es: 'Usar el mapa', pt: 'Usar o mapa' },
  'The location could not be resolved.': {
    es: 'No se pudo determinar la ubicación.',
    pt: 'Não foi possível determinar a localização.',
  },
  'Event checkpoints': { es: 'Puntos de control del evento', pt: 'Pontos de controle do evento' },
  'Place event checkpoints on the map. Race route should link through the checkpoints it uses.': {
    es: 'Ubica los puntos de control en el mapa. La ruta debe pasar por los que usa la carrera.',
    pt: 'Posicione os pontos de controle no mapa. A rota deve passar pelos que a corrida usa.',
  },
  'Show checkpoints not in current race on map': {
    es: 'Mostrar en el mapa los puntos de control ajenos a esta carrera',
    pt: 'Mostrar no mapa os pontos de controle fora desta corrida',
  },
  Mapped: { es: 'Ubicado', pt: 'No mapa' },
  'Missing location': { es: 'Sin ubicación', pt: 'Sem localização' },
  'Not in race': { es: 'Fuera de la carrera', pt: 'Fora da corrida' },
  'Not placed': { es: 'Sin ubicar', pt: 'Não posicionado' },
  'Not in selected race': { es: 'No está en la carrera seleccionada', pt: 'Não está na corrida selecionada' },
  'Used in selected race': { es: 'Usado en la carrera seleccionada', pt: 'Usado na corrida selecionada' },
  'No map location yet': { es: 'Aún sin ubicación', pt: 'Fora do mapa' },
  placeOnMap: { en: 'Place', es: 'Ubicar', pt: 'Posicionar' },
  'Focus checkpoint': { es: 'Centrar en el punto de control', pt: 'Centralizar no ponto de controle' },
  'Clear map location for {{value}}': {
    es: 'Borrar la ubicación de {{value}}',
    pt: 'Apagar a localização de {{value}}',
  },
  'Move point {{value}}': { es: 'Mover el punto {{value}}', pt: 'Mover o ponto {{value}}' },
  'Delete point {{value}}': { es: 'Eliminar el punto {{value}}', pt: 'Excluir o ponto {{value}}' },
  'Move checkpoint {{value}}': {
    es: 'Mover el punto de control {{value}}',
    pt: 'Mover o ponto de controle {{value}}',
  },
  'Reverse route': { es: 'Invertir la ruta', pt: 'Inverter a rota' },
  'Fit route': { es: 'Ajustar a la ruta', pt: 'Ajustar à rota' },
  'Discard draft': { es: 'Descartar el borrador', pt: 'Descartar o rascunho' },
  'Switch race': { es: 'Cambiar de carrera', pt: 'Trocar de corrida' },
  'This race draft has unsaved changes. If you switch races now, the current route and checkpoint edits will be discarded.':
    {
      es: 'Este borrador tiene cambios sin guardar. Si cambias de carrera ahora, se descartarán los cambios de la ruta y de los puntos de control.',
      pt: 'Este rascunho tem alterações não salvas. Se você trocar de corrida agora, as alterações da rota e dos pontos de controle serão descartadas.',
    },
  'Discard and switch': { es: 'Descartar y cambiar', pt: 'Descartar e trocar' },
  'Clear route': { es: 'Borrar la ruta', pt: 'Apagar a rota' },
  'The selected race route will be cleared so you can start again from scratch.': {
    es: 'Se borrará la ruta de la carrera seleccionada para que empieces de cero.',
    pt: 'A rota da corrida selecionada será apagada para que você recomece do zero.',
  },
  'Save course': { es: 'Guardar el recorrido', pt: 'Salvar o percurso' },
  'Save with live tracking warning': {
    es: 'Guardar con aviso de seguimiento en vivo',
    pt: 'Salvar com aviso de rastreamento ao vivo',
  },
  'This course can be saved, but it is not yet valid for live tracking.': {
    es: 'Este recorrido se puede guardar, pero aún no sirve para el seguimiento en vivo.',
    pt: 'Este percurso pode ser salvo, mas ainda não serve para o rastreamento ao vivo.',
  },
  'Save anyway': { es: 'Guardar de todos modos', pt: 'Salvar mesmo assim' },
  'Review course': { es: 'Revisar el recorrido', pt: 'Revisar o percurso' },
  'Race checkpoints: {{total}}': {
    es: 'Puntos de control de la carrera: {{total}}',
    pt: 'Pontos de controle da corrida: {{total}}',
  },
  'Checkpoints mapped: {{placed}} / {{total}}': {
    es: 'Puntos de control ubicados: {{placed}} / {{total}}',
    pt: 'Pontos de controle no mapa: {{placed}} / {{total}}',
  },
  'Distance: {{value}}': { es: 'Distancia: {{value}}', pt: 'Distância: {{value}}' },
  'Sampled handles': { es: 'Muestra de puntos', pt: 'Amostra de pontos' },
  'This route has many points, so edit handles are sampled to keep the map responsive.': {
    es: 'Esta ruta tiene muchos puntos: solo algunos son editables para que el mapa siga fluido.',
    pt: 'Esta rota tem muitos pontos: só alguns são editáveis para que o mapa continue ágil.',
  },
  'Race {{value}}': { es: 'Carrera {{value}}', pt: 'Corrida {{value}}' },
  'Route point {{value}} · {{distance}} from start': {
    es: 'Punto {{value}} · a {{distance}} de la salida',
    pt: 'Ponto {{value}} · a {{distance}} da largada',
  },
  'Sampled route point {{value}} · {{distance}} from start': {
    es: 'Punto de muestra {{value}} · a {{distance}} de la salida',
    pt: 'Ponto de amostra {{value}} · a {{distance}} da largada',
  },
  'Route imported': { es: 'Ruta importada', pt: 'Rota importada' },
  'Only GPX and KML files are supported.': {
    es: 'Solo se admiten archivos GPX y KML.',
    pt: 'Só são aceitos arquivos GPX e KML.',
  },
  'The route file could not be imported.': {
    es: 'No se pudo importar el archivo de la ruta.',
    pt: 'Não foi possível importar o arquivo da rota.',
  },
  'The route file is too large.': {
    es: 'El archivo de la ruta es demasiado grande.',
    pt: 'O arquivo da rota é grande demais.',
  },
  'The file could not be parsed as valid XML.': {
    es: 'El archivo no es un XML válido.',
    pt: 'O arquivo não é um XML válido.',
  },
  'The imported route has coordinates out of range.': {
    es: 'La ruta importada tiene coordenadas fuera de rango.',
    pt: 'A rota importada tem coordenadas fora do intervalo.',
  },
  'The imported file does not contain a valid route line.': {
    es: 'El archivo importado no contiene una línea de ruta válida.',
    pt: 'O arquivo importado não contém uma linha de rota válida.',
  },
  'The imported file has branched segments. Please upload or draw a single linear course.': {
    es: 'El archivo importado tiene ramificaciones. Sube o dibuja un único recorrido lineal.',
    pt: 'O arquivo importado tem ramificações. Envie ou desenhe um único percurso linear.',
  },
  'The imported file contains disconnected route segments. Please upload one continuous course.': {
    es: 'El archivo importado tiene tramos desconectados. Sube un recorrido continuo.',
    pt: 'O arquivo importado tem trechos desconectados. Envie um percurso contínuo.',
  },
  'The imported file is ambiguous. Please simplify it to one ordered route before importing.': {
    es: 'El archivo importado es ambiguo. Redúcelo a una sola ruta ordenada antes de importarlo.',
    pt: 'O arquivo importado é ambíguo. Reduza-o a uma única rota ordenada antes de importar.',
  },
  'Enter a location before searching.': {
    es: 'Escribe una ubicación antes de buscar.',
    pt: 'Digite uma localização antes de buscar.',
  },
  'The location service is temporarily unavailable.': {
    es: 'El servicio de ubicaciones no está disponible por ahora.',
    pt: 'O serviço de localização está indisponível no momento.',
  },
  'The location could not be found. Try a more complete place name.': {
    es: 'No se encontró la ubicación. Prueba con un nombre más completo.',
    pt: 'A localização não foi encontrada. Tente um nome mais completo.',
  },
  'The location service could not be reached. Try again in a moment or enter "latitude, longitude".': {
    es: 'No se pudo contactar con el servicio de ubicaciones. Inténtalo en un momento o escribe "latitud, longitud".',
    pt: 'Não foi possível acessar o serviço de localização. Tente daqui a pouco ou digite "latitude, longitude".',
  },
  'The location could not be saved right now. Try again in a moment or enter "latitude, longitude".': {
    es: 'No se pudo guardar la ubicación. Inténtalo en un momento o escribe "latitud, longitud".',
    pt: 'Não foi possível salvar a localização. Tente daqui a pouco ou digite "latitude, longitude".',
  },
  'The current course draft was cleared after changing the race location.': {
    es: 'El borrador del recorrido se borró al cambiar la ubicación de la carrera.',
    pt: 'O rascunho do percurso foi apagado ao mudar a localização da corrida.',
  },
  'Race map location saved': { es: 'Ubicación de la carrera guardada', pt: 'Localização da corrida salva' },
  'Event location saved': { es: 'Ubicación del evento guardada', pt: 'Localização do evento salva' },
  'Course designer changes saved': {
    es: 'Cambios del recorrido guardados',
    pt: 'Alterações do percurso salvas',
  },
  'Place checkpoints on the map or define a route with at least two points before saving.': {
    es: 'Ubica puntos de control en el mapa o define una ruta con al menos dos puntos antes de guardar.',
    pt: 'Posicione pontos de controle no mapa ou defina uma rota com pelo menos dois pontos antes de salvar.',
  },
};
