/*
 * Provides the wording for the table that links chip or EPC codes to bibs: viewing and editing
 * rows, previewing a CSV, importing it, and explaining conflicts. The import texts trace a
 * sequence of preparing, uploading, queuing, waiting and importing, with separate messages for a
 * failed upload and for a timeout. This module only holds those texts; which one appears, and
 * when, is decided by the code that asks for it. Conflict messages put the affected chip, bib or
 * race into the sentence through a placeholder, so the operator can find the row to correct.
 */
import type { Texts } from '../texts';

/**
 * No entry has an `en` field, because the keys here are themselves readable English; rewording a
 * key therefore changes the lookup as well as the English sentence. One form serves singular and
 * plural: count 1 gives '1 fila(s) de referencia', and 5 gives '5 fila(s) de referencia'. Progress
 * uses two values, so written 200 and total 1000 give '200 de 1000 fila(s) de referencia'. The
 * placeholder {{name}} has no fixed meaning: it holds a bib, a chip, a race, a rejected value or
 * several chips, depending on the sentence. Bib is 'dorsal' in Spanish but 'número' in Portuguese.
 */
export const texts: Texts = {
  'Reference table': { es: 'Tabla de referencia', pt: 'Tabela de referência' },
  Loaded: { es: 'Cargada', pt: 'Carregada' },
  'Use the event chip/EPC to bib reference table to resolve passings and control chip visibility across the event UI.':
    {
      es: 'Usa la tabla de chips/EPC y dorsales para resolver las pasadas y decidir si se ven los chips en el evento.',
      pt: 'Use a tabela de chips/EPC e números para resolver as passagens e decidir se os chips aparecem no evento.',
    },
  'Matched count': { es: 'Coincidencias', pt: 'Correspondências' },
  'Hide chip columns across the event UI': {
    es: 'Ocultar las columnas de chip en todo el evento',
    pt: 'Ocultar as colunas de chip em todo o evento',
  },
  'Manage table': { es: 'Administrar tabla', pt: 'Gerenciar tabela' },
  'Upload, search, review and edit the event chip/EPC to bib reference table.': {
    es: 'Sube, busca, revisa y edita la tabla de chips/EPC y dorsales del evento.',
    pt: 'Envie, busque, revise e edite a tabela de chips/EPC e números do evento.',
  },
  'Chip / EPC': { es: 'Chip / EPC', pt: 'Chip / EPC' },
  Actions: { es: 'Acciones', pt: 'Ações' },
  Edit: { es: 'Editar', pt: 'Editar' },
  'Upload CSV': { es: 'Subir CSV', pt: 'Enviar CSV' },
  'Clear table': { es: 'Vaciar tabla', pt: 'Limpar tabela' },
  'Filter by chip or bib': { es: 'Filtrar por chip o dorsal', pt: 'Filtrar por chip ou número' },
  'Participant bib matched': { es: 'El dorsal es de un participante', pt: 'O número é de um participante' },
  'CSV preview': { es: 'Vista previa del CSV', pt: 'Pré-visualização do CSV' },
  'Mapped columns': { es: 'Columnas asignadas', pt: 'Colunas associadas' },
  'Accepted rows': { es: 'Filas aceptadas', pt: 'Linhas aceitas' },
  'Upload table': { es: 'Subir tabla', pt: 'Enviar tabela' },
  'Replace table': { es: 'Reemplazar tabla', pt: 'Substituir tabela' },
  'Append to current table': { es: 'Añadir a la tabla actual', pt: 'Acrescentar à tabela atual' },
  'Discard preview': { es: 'Descartar', pt: 'Descartar' },
  'No rows match the current filter': {
    es: 'Ninguna fila coincide con el filtro',
    pt: 'Nenhuma linha corresponde ao filtro',
  },
  'No reference rows available': { es: 'No hay filas de referencia', pt: 'Não há linhas de referência' },
  'No reference table loaded yet': {
    es: 'Aún no se cargó una tabla de referencia',
    pt: 'Nenhuma tabela de referência foi carregada',
  },
  'Chip code is required.': { es: 'Falta el código del chip.', pt: 'O código do chip é obrigatório.' },
  'Bib number is required.': { es: 'Falta el dorsal.', pt: 'O número é obrigatório.' },
  'Unable to auto-detect a chip/EPC column in the uploaded CSV': {
    es: 'No se encontró una columna de chip/EPC en el CSV',
    pt: 'Não foi encontrada uma coluna de chip/EPC no CSV',
  },
  'Unable to auto-detect a bib number column in the uploaded CSV': {
    es: 'No se encontró una columna de dorsal en el CSV',
    pt: 'Não foi encontrada uma coluna de número no CSV',
  },
  'Unable to apply reference table changes': {
    es: 'No se pudieron aplicar los cambios a la tabla de referencia',
    pt: 'Não foi possível aplicar as alterações à tabela de referência',
  },
  'Reading CSV': { es: 'Leyendo el CSV', pt: 'Lendo o CSV' },
  'Saving reference table': { es: 'Guardando la tabla de referencia', pt: 'Salvando a tabela de referência' },
  '{{count}} reference row(s)': {
    es: '{{count}} fila(s) de referencia',
    pt: '{{count}} linha(s) de referência',
  },
  '{{written}} of {{total}} reference row(s)': {
    es: '{{written}} de {{total}} fila(s) de referencia',
    pt: '{{written}} de {{total}} linha(s) de referência',
  },
  'Reference table updated': { es: 'Tabla de referencia actualizada', pt: 'Tabela de referência atualizada' },
  'Reference table updated. Reprocessed {{count}} passing(s).': {
    es: 'Tabla de referencia actualizada. Se reprocesaron {{count}} pasada(s).',
    pt: 'Tabela de referência atualizada. {{count}} passagem(ns) reprocessada(s).',
  },
  'Preparing reference table import': {
    es: 'Preparando la importación de la tabla',
    pt: 'Preparando a importação da tabela',
  },
  'Unable to prepare the reference table import': {
    es: 'No se pudo preparar la importación de la tabla',
    pt: 'Não foi possível preparar a importação da tabela',
  },
  'Uploading reference table': {
    es: 'Subiendo la tabla de referencia',
    pt: 'Enviando a tabela de referência',
  },
  'Reference table upload failed ({{status}})': {
    es: 'No se pudo subir la tabla de referencia ({{status}})',
    pt: 'Falha ao enviar a tabela de referência ({{status}})',
  },
  'Queuing reference table import': {
    es: 'Poniendo la importación en cola',
    pt: 'Colocando a importação na fila',
  },
  'Importing reference table': {
    es: 'Importando la tabla de referencia',
    pt: 'Importando a tabela de referência',
  },
  'Waiting to import reference table': {
    es: 'Esperando para importar la tabla',
    pt: 'Aguardando para importar a tabela',
  },
  'Timed out waiting for the reference table import': {
    es: 'Se agotó la espera de la importación de la tabla',
    pt: 'O tempo de espera da importação da tabela se esgotou',
  },
  'Chip columns were hidden automatically for this event': {
    es: 'Las columnas de chip se ocultaron automáticamente en este evento',
    pt: 'As colunas de chip foram ocultadas automaticamente neste evento',
  },
  'Chip columns are now hidden when reference table data is available': {
    es: 'Las columnas de chip se ocultan mientras haya una tabla de referencia',
    pt: 'As colunas de chip ficam ocultas enquanto houver uma tabela de referência',
  },
  'Chip columns are visible again': {
    es: 'Las columnas de chip vuelven a verse',
    pt: 'As colunas de chip estão visíveis de novo',
  },
  'The bib "{{name}}" has no chip code.': {
    es: 'El dorsal "{{name}}" no tiene código de chip.',
    pt: 'O número "{{name}}" não tem código de chip.',
  },
  'The chip "{{name}}" has no bib.': {
    es: 'El chip "{{name}}" no tiene dorsal.',
    pt: 'O chip "{{name}}" não tem número.',
  },
  'The value "{{name}}" is too long.': {
    es: 'El valor "{{name}}" es demasiado largo.',
    pt: 'O valor "{{name}}" é longo demais.',
  },
  'The chip "{{name}}" has two bibs.': {
    es: 'El chip "{{name}}" está asignado a dos dorsales.',
    pt: 'O chip "{{name}}" está atribuído a dois números.',
  },
  'The chip "{{name}}" had a different bib before.': {
    es: 'El chip "{{name}}" tenía antes otro dorsal.',
    pt: 'O chip "{{name}}" tinha outro número antes.',
  },
  'The race "{{name}}" is still open. Close it before you use its chips again.': {
    es: 'La carrera "{{name}}" sigue abierta. Ciérrala antes de que otros lleven sus chips.',
    pt: 'A corrida "{{name}}" ainda está aberta. Feche-a antes que outros usem seus chips.',
  },
  'The table assigns these chips to different bibs than you did: "{{name}}". Delete the rows that are wrong.':
    {
      es: 'La tabla asigna estos chips a dorsales distintos de los que tú indicaste: "{{name}}". Elimina las filas equivocadas.',
      pt: 'A tabela dá estes chips a números diferentes dos que você indicou: "{{name}}". Exclua as linhas erradas.',
    },
  'The row is no longer in the table.': {
    es: 'La fila ya no está en la tabla.',
    pt: 'A linha não está mais na tabela.',
  },
  'The reference table has too many rows.': {
    es: 'La tabla de referencia tiene demasiadas filas.',
    pt: 'A tabela de referência tem linhas demais.',
  },
  'Reference chips': { es: 'Chips de referencia', pt: 'Chips de referência' },
  '{{count}} linked': { es: '{{count}} vinculado(s)', pt: '{{count}} vinculado(s)' },
  'No active reference rows are linked to this bib yet.': {
    es: 'Aún no hay filas de referencia vinculadas a este dorsal.',
    pt: 'Ainda não há linhas de referência vinculadas a este número.',
  },
  'Set a bib number to inspect which chip codes are linked in the reference table.': {
    es: 'Escribe un dorsal para ver qué chips tiene en la tabla de referencia.',
    pt: 'Informe um número para ver quais chips ele tem na tabela de referência.',
  },
  'A chip that you enter here replaces the one in the reference table. Empty this field when the participant wears that one again.':
    {
      es: 'Un chip que escribas aquí sustituye al de la tabla de referencia. Vacía este campo cuando el participante vuelva a llevar aquel.',
      pt: 'Um chip informado aqui substitui o da tabela de referência. Esvazie este campo quando o participante voltar a usar aquele.',
    },
};
