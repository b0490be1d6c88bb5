import type { Texts } from '../texts';

/** Texts for the notices about the processing of an event's data. */
export const texts: Texts = {
  'Event clone ready': { es: 'Copia del evento lista', pt: 'Cópia do evento pronta' },
  'Passing rewind queued': { es: 'Rebobinado de pasadas en cola', pt: 'Rebobinagem de passagens na fila' },
  'Checkpoint reset complete': { es: 'Punto de control reiniciado', pt: 'Ponto de controle reiniciado' },
  'Device purge complete': { es: 'Purga del dispositivo completada', pt: 'Limpeza do dispositivo concluída' },
  'Cleanup complete': { es: 'Limpieza completada', pt: 'Limpeza concluída' },
  'Passing reprocess queued': {
    es: 'Reproceso de pasadas en cola',
    pt: 'Reprocessamento de passagens na fila',
  },
  'Race data unchanged': { es: 'Datos de carrera sin cambios', pt: 'Dados da corrida inalterados' },
  'Race data updated': { es: 'Datos de carrera actualizados', pt: 'Dados da corrida atualizados' },
  'Event data ready': { es: 'Datos del evento listos', pt: 'Dados do evento prontos' },
  'Event clone needs attention': {
    es: 'La copia del evento requiere atención',
    pt: 'A cópia do evento requer atenção',
  },
  'Cleanup needs attention': { es: 'La limpieza requiere atención', pt: 'A limpeza requer atenção' },
  'Passing rewind needs attention': {
    es: 'El rebobinado de pasadas requiere atención',
    pt: 'A rebobinagem de passagens requer atenção',
  },
  'Race data update needs attention': {
    es: 'La actualización de la carrera requiere atención',
    pt: 'A atualização da corrida requer atenção',
  },
  'Event data preparation needs attention': {
    es: 'La preparación del evento requiere atención',
    pt: 'A preparação do evento requer atenção',
  },
  'Device purge ready': { es: 'Purga del dispositivo lista', pt: 'Limpeza do dispositivo pronta' },
  'Checkpoint reset ready': {
    es: 'Reinicio del punto de control listo',
    pt: 'Reinício do ponto de controle pronto',
  },
  'Reset ready': { es: 'Reinicio listo', pt: 'Reinício pronto' },
  'Cloning event': { es: 'Copiando el evento', pt: 'Copiando o evento' },
  'Rewinding passings': { es: 'Rebobinando pasadas', pt: 'Rebobinando passagens' },
  'Updating race data': { es: 'Actualizando datos de carrera', pt: 'Atualizando dados da corrida' },
  'Preparing event data': { es: 'Preparando datos del evento', pt: 'Preparando dados do evento' },
  'The event clone could not be completed': {
    es: 'No se pudo completar la copia del evento',
    pt: 'Não foi possível concluir a cópia do evento',
  },
  'Race is ready, but old passings cleanup needs attention': {
    es: 'La carrera está lista, pero la limpieza de pasadas antiguas requiere atención',
    pt: 'A corrida está pronta, mas a limpeza de passagens antigas requer atenção',
  },
  'Panels will continue loading on demand': {
    es: 'Los paneles seguirán cargándose al abrirlos',
    pt: 'Os painéis continuarão carregando ao serem abertos',
  },
  rows: { es: 'filas', pt: 'linhas' },
  pages: { es: 'páginas', pt: 'páginas' },
  participants: { es: 'participantes', pt: 'participantes' },
  'Preparing race dashboards': { es: 'Preparando paneles de carrera', pt: 'Preparando painéis de corrida' },
  'Copying participants': { es: 'Copiando participantes', pt: 'Copiando participantes' },
  'Preparing cloned event': { es: 'Preparando el evento copiado', pt: 'Preparando o evento copiado' },
  'Rows will refresh as rewind processing finishes': {
    es: 'Las filas se actualizarán al terminar el rebobinado',
    pt: 'As linhas serão atualizadas ao terminar a rebobinagem',
  },
  'Old passings cleanup complete': {
    es: 'Limpieza de pasadas antiguas completada',
    pt: 'Limpeza de passagens antigas concluída',
  },
  'Rows will refresh as reprocessing finishes': {
    es: 'Las filas se actualizarán al terminar el reproceso',
    pt: 'As linhas serão atualizadas ao terminar o reprocessamento',
  },
  'No recalculation was applied': { es: 'No se recalculó nada', pt: 'Nada foi recalculado' },
  'Applying passing status change': {
    es: 'Cambiando el estado de las pasadas',
    pt: 'Alterando a situação das passagens',
  },
  'Deleting selected passings': {
    es: 'Eliminando las pasadas seleccionadas',
    pt: 'Excluindo as passagens selecionadas',
  },
  'Preparing passing reprocess': {
    es: 'Preparando el reproceso de pasadas',
    pt: 'Preparando o reprocessamento de passagens',
  },
  'Adding manual passing': { es: 'Añadiendo pasada manual', pt: 'Adicionando passagem manual' },
  'Changing participant race': {
    es: 'Cambiando la carrera del participante',
    pt: 'Alterando a corrida do participante',
  },
  'Deleting participant': { es: 'Eliminando participante', pt: 'Excluindo participante' },
  'Resetting event data': { es: 'Reiniciando los datos del evento', pt: 'Reiniciando os dados do evento' },
  'Resetting race data': { es: 'Reiniciando los datos de la carrera', pt: 'Reiniciando os dados da corrida' },
  'Resetting checkpoint data': {
    es: 'Reiniciando los datos del punto de control',
    pt: 'Reiniciando os dados do ponto de controle',
  },
  'Preparing device purge': {
    es: 'Preparando la purga del dispositivo',
    pt: 'Preparando a limpeza do dispositivo',
  },
  'Preparing device rewind': {
    es: 'Preparando el rebobinado del dispositivo',
    pt: 'Preparando a rebobinagem do dispositivo',
  },
  'Dispatching rewind passings': {
    es: 'Enviando las pasadas rebobinadas',
    pt: 'Enviando as passagens rebobinadas',
  },
  'Cleaning up old passings in the background': {
    es: 'Limpiando pasadas antiguas en segundo plano',
    pt: 'Limpando passagens antigas em segundo plano',
  },
  'Cleaning up checkpoint passings in the background': {
    es: 'Limpiando pasadas del punto de control en segundo plano',
    pt: 'Limpando passagens do ponto de controle em segundo plano',
  },
  'Cleaning up device passings in the background': {
    es: 'Limpiando pasadas del dispositivo en segundo plano',
    pt: 'Limpando passagens do dispositivo em segundo plano',
  },
  'Reset needs attention': { es: 'El reinicio requiere atención', pt: 'O reinício requer atenção' },
  'Updating participant status': {
    es: 'Actualizando el estado del participante',
    pt: 'Atualizando a situação do participante',
  },
  'Resetting participant status': {
    es: 'Restableciendo el estado del participante',
    pt: 'Redefinindo a situação do participante',
  },
  'Restoring participant status': {
    es: 'Restaurando el estado del participante',
    pt: 'Restaurando a situação do participante',
  },
  'Swapping participant data': {
    es: 'Intercambiando datos de participantes',
    pt: 'Trocando dados de participantes',
  },
  'Saving recalculated race snapshots': {
    es: 'Guardando las carreras recalculadas',
    pt: 'Salvando as corridas recalculadas',
  },
  'Loading event snapshots': {
    es: 'Cargando los datos guardados del evento',
    pt: 'Carregando os dados salvos do evento',
  },
  'Waiting for local sync to settle': {
    es: 'Esperando a que termine la sincronización local',
    pt: 'Aguardando o fim da sincronização local',
  },
  'Processing race passings': { es: 'Procesando pasadas de carrera', pt: 'Processando passagens da corrida' },
  'Building checkpoint and event summaries': {
    es: 'Creando resúmenes de puntos de control y del evento',
    pt: 'Criando resumos dos pontos de controle e do evento',
  },
  'Finalizing event data': { es: 'Finalizando los datos del evento', pt: 'Finalizando os dados do evento' },
  'Preparing live action cache': { es: 'Preparando las acciones en vivo', pt: 'Preparando as ações ao vivo' },
  'Participants and race dashboards are ready': {
    es: 'Los participantes y los paneles de carrera están listos',
    pt: 'Os participantes e os painéis de corrida estão prontos',
  },
  'Rankings, segments, and dashboards are up to date': {
    es: 'Clasificaciones, segmentos y paneles están al día',
    pt: 'Classificações, segmentos e painéis estão em dia',
  },
  'Recalculating rankings and segments': {
    es: 'Recalculando clasificaciones y segmentos',
    pt: 'Recalculando classificações e segmentos',
  },
  'Dashboards, results, and live actions are ready': {
    es: 'Paneles, resultados y acciones en vivo están listos',
    pt: 'Painéis, resultados e ações ao vivo estão prontos',
  },
  'Preparing dashboards in the background': {
    es: 'Preparando paneles en segundo plano',
    pt: 'Preparando painéis em segundo plano',
  },
};
