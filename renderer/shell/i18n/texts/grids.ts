import type { Texts } from '../texts';

/** Texts for column headers and cells, exports, and the statistics beside the grids. */
export const texts: Texts = {
  participantToken: { en: 'Participant Token', es: 'Token de participante', pt: 'Token do participante' },
  passingToken: { en: 'Passing Token', es: 'Token de pasada', pt: 'Token da passagem' },
  raceToken: { en: 'Race Token', es: 'Token de carrera', pt: 'Token da corrida' },
  BIB: { es: 'Dorsal', pt: 'Número' },
  Chip: { es: 'Chip', pt: 'Chip' },
  Name: { es: 'Nombre', pt: 'Nome' },
  'participants.adjustment.column': { en: 'Time adjustment', es: 'Ajuste de tiempo', pt: 'Ajuste de tempo' },
  'participants.adjustment.penaltyValue': {
    en: 'Penalty +{{seconds}}s',
    es: 'Penalización +{{seconds}}s',
    pt: 'Penalidade +{{seconds}}s',
  },
  'participants.adjustment.bonusValue': {
    en: 'Bonus −{{seconds}}s',
    es: 'Bonificación −{{seconds}}s',
    pt: 'Bônus −{{seconds}}s',
  },
  'participants.adjustment.filterLabel': {
    en: 'Time adjustment',
    es: 'Ajuste de tiempo',
    pt: 'Ajuste de tempo',
  },
  'participants.adjustment.timePenalties': {
    en: 'Time penalties',
    es: 'Penalizaciones',
    pt: 'Penalidades',
  },
  'participants.adjustment.timeBonuses': {
    en: 'Time bonuses',
    es: 'Bonificaciones',
    pt: 'Bônus',
  },
  'participants.status.notStarted': { en: 'Not started', es: 'Sin salir', pt: 'Não largou' },
  'participants.status.inRace': { en: 'In race', es: 'En carrera', pt: 'Na corrida' },
  'participants.status.finish': { en: 'Finish', es: 'Meta', pt: 'Chegada' },
  'participants.status.notClassified': { en: 'Excluded', es: 'No clasificados', pt: 'Excluídos' },
  Reason: { es: 'Motivo', pt: 'Motivo' },
  Gender: { es: 'Sexo', pt: 'Sexo' },
  Age_group: { en: 'Age Group', es: 'Grupo de edad', pt: 'Faixa etária' },
  'Age group': { es: 'Grupo de edad', pt: 'Faixa etária' },
  DOB: { es: 'Nacimiento', pt: 'Nascimento' },
  YOB: { es: 'Año nac.', pt: 'Ano nasc.' },
  Group: { es: 'Grupo', pt: 'Grupo' },
  primary: { es: 'principal', pt: 'principal' },
  'Primary timing group': { es: 'Grupo principal', pt: 'Grupo principal' },
  Country: { es: 'País', pt: 'País' },
  City: { es: 'Ciudad', pt: 'Cidade' },
  Club: { es: 'Club', pt: 'Clube' },
  Team: { es: 'Equipo', pt: 'Equipe' },
  Telephone: { es: 'Teléfono', pt: 'Telefone' },
  Race: { es: 'Carrera', pt: 'Corrida' },
  'Race Status': { en: 'Race status', es: 'Estado en carrera', pt: 'Situação na corrida' },
  'Start time': { es: 'Hora de salida', pt: 'Hora de largada' },
  'Penalty & Bonus': { es: 'Penalización y bonificación', pt: 'Penalidade e bônus' },
  Racetime: { es: 'Tiempo', pt: 'Tempo' },
  'Time of the day': { es: 'Hora del día', pt: 'Hora do dia' },
  Status: { es: 'Estado', pt: 'Situação' },
  Type: { es: 'Tipo', pt: 'Tipo' },
  Device: { es: 'Dispositivo', pt: 'Dispositivo' },
  Checkpoint: { es: 'Punto de control', pt: 'Ponto de controle' },
  'grid.participantLaps.lap': { en: 'Lap', es: 'Vuelta', pt: 'Volta' },
  Lap: { es: 'Vuelta', pt: 'Volta' },
  'Closes Lap': { es: 'Cierra la vuelta', pt: 'Fecha a volta' },
  Sector: { es: 'Sector', pt: 'Setor' },
  'Virtual Lap': { es: 'Vuelta virtual', pt: 'Volta virtual' },
  'Segment time': { es: 'Tiempo del segmento', pt: 'Tempo do segmento' },
  Segment_Rank: { en: 'Segment Rank', es: 'Puesto en el segmento', pt: 'Posição no segmento' },
  Global: { es: 'General', pt: 'Geral' },
  'Group ranking time': { es: 'Tiempo de clasificación del grupo', pt: 'Tempo de classificação do grupo' },
  'Group ranking segment': {
    es: 'Segmento de clasificación del grupo',
    pt: 'Segmento de classificação do grupo',
  },
  '{{group}} group rankings use {{segment}} as race order segment': {
    es: 'Las clasificaciones del grupo {{group}} usan {{segment}} como segmento de clasificación',
    pt: 'As classificações do grupo {{group}} usam {{segment}} como segmento de classificação',
  },
  'Official time': { es: 'Tiempo oficial', pt: 'Tempo oficial' },
  Timestamp: { es: 'Fecha y hora', pt: 'Data e hora' },
  '#': { es: '#', pt: '#' },
  'Pos. Δ': { es: 'Pos. Δ', pt: 'Pos. Δ' },
  Pace: { es: 'Ritmo', pt: 'Ritmo' },
  'Lap Pace': { es: 'Ritmo de vuelta', pt: 'Ritmo da volta' },
  'current lap: {{lap}}': { es: 'vuelta actual: {{lap}}', pt: 'volta atual: {{lap}}' },
  'Lap {{lap}}': { es: 'Vuelta {{lap}}', pt: 'Volta {{lap}}' },
  Download_as_PDF: { en: 'Download as PDF', es: 'Descargar como PDF', pt: 'Baixar como PDF' },
  'Print (PDF)': { es: 'Imprimir (PDF)', pt: 'Imprimir (PDF)' },
  'No application can open "{{name}}".': {
    es: 'El sistema no tiene ninguna aplicación para abrir "{{name}}".',
    pt: 'O sistema não tem nenhum aplicativo para abrir "{{name}}".',
  },
  'Nothing can be opened, because "{{name}}" is not installed.': {
    es: 'En este sistema falta "{{name}}", por lo que no se puede abrir nada.',
    pt: 'Falta "{{name}}" neste sistema, por isso nada pode ser aberto.',
  },
  Created: { es: 'Creado', pt: 'Criado' },
  Page: { es: 'Página', pt: 'Página' },
  Searched: { es: 'Búsqueda', pt: 'Busca' },
  'Grouped by': { es: 'Agrupado por', pt: 'Agrupado por' },
  'Refreshing data...': { es: 'Actualizando datos...', pt: 'Atualizando dados...' },
  'Learn more': { es: 'Más información', pt: 'Saiba mais' },
  Female: { es: 'Mujer', pt: 'Feminino' },
  Male: { es: 'Hombre', pt: 'Masculino' },
  'No age group available': { es: 'Sin grupo de edad', pt: 'Sem faixa etária' },
  'No group available': { es: 'Sin grupo', pt: 'Sem grupo' },
  /** Must fit into the middle of a donut chart. */
  'donut.participants': { en: 'Participants', es: 'Inscritos', pt: 'Inscritos' },
  'Race time unknown': { es: 'Tiempo de carrera desconocido', pt: 'Tempo de corrida desconhecido' },
  'This passing has been validated by a user manually': {
    es: 'Un usuario ha validado esta pasada manualmente',
    pt: 'Um usuário validou esta passagem manualmente',
  },
  'This START passing was validated automatically by race policy. This passing is used for ranking calculations':
    {
      es: 'La política de la carrera ha validado esta pasada de SALIDA. Cuenta para las clasificaciones',
      pt: 'A política da corrida validou esta passagem de LARGADA. Ela conta para as classificações',
    },
  'This passing has been invalidated by a user manually. This passing is not used for ranking calculations': {
    es: 'Un usuario ha invalidado esta pasada manualmente. No cuenta para las clasificaciones',
    pt: 'Um usuário invalidou esta passagem manualmente. Ela não conta para as classificações',
  },
  'This START passing was invalidated automatically by race policy because a newer START passing was validated':
    {
      es: 'La política de la carrera ha invalidado esta pasada de SALIDA porque se ha validado una más reciente',
      pt: 'A política da corrida invalidou esta passagem de LARGADA porque uma mais recente foi validada',
    },
  'Race time unknown. There is no start time reference for this passing': {
    es: 'Tiempo de carrera desconocido. Esta pasada no tiene hora de salida de referencia',
    pt: 'Tempo de corrida desconhecido. Esta passagem não tem hora de largada de referência',
  },
  'Race time is negative. The race has not started yet or does not have a valid start time': {
    es: 'El tiempo de carrera es negativo. La carrera no ha empezado o no tiene una hora de salida válida',
    pt: 'O tempo de corrida é negativo. A corrida não começou ou não tem uma hora de largada válida',
  },
  'This passing was captured while the checkpoint was closed. This passing is ignored for ranking calculations':
    {
      es: 'Esta pasada se captó con el punto de control cerrado. No cuenta para las clasificaciones',
      pt: 'Esta passagem foi captada com o ponto de controle fechado. Ela não conta para as classificações',
    },
  'This passing was captured while the participant was not started. This passing is ignored for ranking calculations':
    {
      es: 'Esta pasada se captó cuando el participante no había salido. No cuenta para las clasificaciones',
      pt: 'Esta passagem foi captada antes da largada do participante. Ela não conta para as classificações',
    },
  'This passing was captured while the race was closed. This passing is ignored for ranking calculations': {
    es: 'Esta pasada se captó con la carrera cerrada. No cuenta para las clasificaciones',
    pt: 'Esta passagem foi captada com a corrida fechada. Ela não conta para as classificações',
  },
  'This passing was captured while the device was closed. This passing is ignored for ranking calculations': {
    es: 'Esta pasada se captó con el dispositivo cerrado. No cuenta para las clasificaciones',
    pt: 'Esta passagem foi captada com o dispositivo fechado. Ela não conta para as classificações',
  },
  'Race time is unknown. No race is assigned for this participant so there is no start time reference for this passing':
    {
      es: 'Tiempo de carrera desconocido. El participante no tiene carrera asignada, así que falta la hora de salida de referencia',
      pt: 'Tempo de corrida desconhecido. O participante não tem corrida atribuída, então falta a hora de largada de referência',
    },
  'This passing was captured in a different checkpoint than the ones assigned to the participants race. This passing is not valid for ranking calculations':
    {
      es: 'Esta pasada se captó en un punto de control ajeno a la carrera del participante. No vale para las clasificaciones',
      pt: 'Esta passagem foi captada em um ponto de controle de outra corrida. Ela não vale para as classificações',
    },
  'This passing was captured after the race duration limit was reached. This passing is ignored for ranking calculations':
    {
      es: 'Esta pasada se captó después del tiempo límite de la carrera. No cuenta para las clasificaciones',
      pt: 'Esta passagem foi captada depois do tempo limite da corrida. Ela não conta para as classificações',
    },
  'End Of The Road. This passing was captured after the last lap for this checkpoint. This passing is ignored for ranking calculations':
    {
      es: 'Fin del recorrido. Esta pasada se captó después de la última vuelta en este punto de control. No cuenta para las clasificaciones',
      pt: 'Fim do percurso. Esta passagem foi captada depois da última volta neste ponto de controle. Ela não conta para as classificações',
    },
  'This passing was reprocessed. This passing is ignored for ranking calculations': {
    es: 'Esta pasada se ha vuelto a procesar. No cuenta para las clasificaciones',
    pt: 'Esta passagem foi reprocessada. Ela não conta para as classificações',
  },
  'Passing bounced. This passing is ignnored for ranking calculations due to being captured too soon after a previous valid one':
    {
      en: 'Passing bounced. This passing is ignored for ranking calculations due to being captured too soon after a previous valid one',
      es: 'Pasada repetida. No cuenta para las clasificaciones porque se captó demasiado pronto después de una válida',
      pt: 'Passagem repetida. Ela não conta para as classificações porque foi captada logo depois de uma válida',
    },
  'A synthetic start time was created for this participant. This passing is valid for ranking calculations': {
    es: 'Se ha creado una hora de salida para este participante. La pasada vale para las clasificaciones',
    pt: 'Uma hora de largada foi criada para este participante. A passagem vale para as classificações',
  },
  'A synthetic start time was created for this participant. Passing is valid but the participant has an invalid negative racetime. Check the time discounts for the participant':
    {
      es: 'Se ha creado una hora de salida para este participante. La pasada es válida, pero el tiempo de carrera es negativo. Revisa los descuentos de tiempo del participante',
      pt: 'Uma hora de largada foi criada para este participante. A passagem é válida, mas o tempo de corrida é negativo. Verifique os descontos de tempo do participante',
    },
  'Passing is valid but the participant has an invalid negative racetime. Check the time discounts for the participant.':
    {
      es: 'La pasada es válida, pero el tiempo de carrera es negativo. Revisa los descuentos de tiempo del participante.',
      pt: 'A passagem é válida, mas o tempo de corrida é negativo. Verifique os descontos de tempo do participante.',
    },
};
