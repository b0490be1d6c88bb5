import type { Texts } from '../texts';

export const texts: Texts = {
  '{{file}} is too large.': { es: '{{file}} es demasiado grande.', pt: '{{file}} é grande demais.' },
  '{{file}} is not a text file.': {
    es: '{{file}} no es un archivo de texto.',
    pt: '{{file}} não é um arquivo de texto.',
  },
  '{{file}} is empty.': { es: '{{file}} está vacío.', pt: '{{file}} está vazio.' },
  '{{file}} could not be read.': { es: 'No se pudo leer {{file}}.', pt: 'Não foi possível ler {{file}}.' },
  '{{file}} has too many columns.': {
    es: '{{file}} tiene demasiadas columnas.',
    pt: '{{file}} tem colunas demais.',
  },
  '{{file}}: a quotation mark in row {{name}} is not closed properly. The rows after it may be missing.': {
    es: '{{file}}: unas comillas de la fila {{name}} no se cierran bien. Pueden faltar las filas siguientes.',
    pt: '{{file}}: aspas da linha {{name}} não fecham corretamente. As linhas seguintes podem faltar.',
  },
  '{{file}}: the header row is repeated. It was left out.': {
    es: '{{file}}: la fila de encabezados se repite. Se omitió.',
    pt: '{{file}}: a linha de cabeçalho se repete. Ela foi omitida.',
  },
  '{{file}}: two columns are named {{name}}.': {
    es: '{{file}}: dos columnas se llaman {{name}}.',
    pt: '{{file}}: duas colunas se chamam {{name}}.',
  },
  '{{file}}: {{count}} row(s) have more or fewer cells than the first.': {
    es: '{{file}}: {{count}} fila(s) tienen más o menos celdas que la primera.',
    pt: '{{file}}: {{count}} linha(s) têm mais ou menos células que a primeira.',
  },
  '{{file}}: {{count}} row(s) without a passing were left out.': {
    es: '{{file}}: {{count}} fila(s) no contienen una pasada y se omitieron.',
    pt: '{{file}}: {{count}} linha(s) não contêm passagem e foram omitidas.',
  },
  'Upload CSV files': { es: 'Subir archivos CSV', pt: 'Enviar arquivos CSV' },
  'Upload TXT files': { es: 'Subir archivos TXT', pt: 'Enviar arquivos TXT' },
  'Browse…': { es: 'Examinar…', pt: 'Procurar…' },
  File: { es: 'Archivo', pt: 'Arquivo' },
  Import: { es: 'Importar', pt: 'Importar' },
  'Select Files': { es: 'Seleccionar archivos', pt: 'Selecionar arquivos' },
  'Match Columns': { es: 'Asignar columnas', pt: 'Associar colunas' },
  'Review & Import': { es: 'Revisar e importar', pt: 'Revisar e importar' },
  'Review & Process': { es: 'Revisar y procesar', pt: 'Revisar e processar' },
  'Are column headers available?': { es: '¿Hay encabezados de columna?', pt: 'Há cabeçalhos de coluna?' },
  '(ignore)': { es: '(ignorar)', pt: '(ignorar)' },
  'CSV file': { es: 'Archivo CSV', pt: 'Arquivo CSV' },
  'TXT file': { es: 'Archivo TXT', pt: 'Arquivo TXT' },
  'Select file format': { es: 'Formato de archivo', pt: 'Formato de arquivo' },
  'Select date format': { es: 'Formato de fecha', pt: 'Formato de data' },
  'Select time format': { es: 'Formato de hora', pt: 'Formato de hora' },
  'The import stopped after {{processed}} of {{total}} rows, which are saved. Import again to complete it.': {
    es: 'La importación se interrumpió tras {{processed}} de {{total}} filas, que están guardadas. Importa de nuevo para completarla.',
    pt: 'A importação parou após {{processed}} de {{total}} linhas, que estão salvas. Importe de novo para completá-la.',
  },
  'Import list': { es: 'Importar lista', pt: 'Importar lista' },
  'New participants from list': {
    es: 'Nuevos participantes desde una lista',
    pt: 'Novos participantes de uma lista',
  },
  'No participants defined. Import from file or add them manually': {
    es: 'No hay participantes. Impórtalos desde un archivo o añádelos a mano',
    pt: 'Não há participantes. Importe de um arquivo ou adicione manualmente',
  },
  'Import new participants from file': {
    es: 'Importar nuevos participantes desde un archivo',
    pt: 'Importar novos participantes de um arquivo',
  },
  'You can import participants in bluk using a CSV or TXT file. Upload your file/s and configure importation parameters.':
    {
      en: 'You can import participants in bulk using a CSV or TXT file. Upload your files and configure how they are read.',
      es: 'Puedes importar muchos participantes con un archivo CSV o TXT. Sube tus archivos y configura la importación.',
      pt: 'Você pode importar muitos participantes com um arquivo CSV ou TXT. Envie seus arquivos e configure a importação.',
    },
  'Assign race': { es: 'Asignar carrera', pt: 'Atribuir corrida' },
  'Get from file': { es: 'Tomar del archivo', pt: 'Obter do arquivo' },
  'Age Group': { es: 'Grupo de edad', pt: 'Faixa etária' },
  'Start Time': { es: 'Hora de salida', pt: 'Hora de largada' },
  'Date Of Birth (DOB)': { es: 'Fecha de nacimiento', pt: 'Data de nascimento' },
  'Year Of Birth (YOB)': { es: 'Año de nacimiento', pt: 'Ano de nascimento' },
  'Columns matched automatically: {{columns}}': {
    es: 'Columnas asignadas automáticamente: {{columns}}',
    pt: 'Colunas associadas automaticamente: {{columns}}',
  },
  'Bib number column is used as index to update existing information.': {
    es: 'La columna del dorsal sirve de índice para actualizar la información existente.',
    pt: 'A coluna do número serve de índice para atualizar as informações existentes.',
  },
  'You have to upload an import file to continue': {
    es: 'Tienes que subir un archivo para continuar',
    pt: 'Você precisa enviar um arquivo para continuar',
  },
  'You have to select the BIB identification column': {
    es: 'Tienes que seleccionar la columna del dorsal',
    pt: 'Você precisa selecionar a coluna do número',
  },
  'You have to select at least the column for BIB value plus one': {
    es: 'Tienes que seleccionar al menos la columna del dorsal y una más',
    pt: 'Você precisa selecionar ao menos a coluna do número e mais uma',
  },
  'You have to select the Race column when getting race from file': {
    es: 'Tienes que seleccionar la columna de la carrera para tomarla del archivo',
    pt: 'Você precisa selecionar a coluna da corrida para obtê-la do arquivo',
  },
  'You have to select the date format for the DOB information': {
    es: 'Tienes que seleccionar el formato de la fecha de nacimiento',
    pt: 'Você precisa selecionar o formato da data de nascimento',
  },
  'There are {{count}} participants ready to import.': {
    en: 'There is {{count}} participant ready to import.',
    es: 'Hay {{count}} participante listo para importar.',
    pt: 'Há {{count}} participante pronto para importar.',
  },
  'There are {{count}} participants ready to import._plural': {
    en: 'There are {{count}} participants ready to import.',
    es: 'Hay {{count}} participantes listos para importar.',
    pt: 'Há {{count}} participantes prontos para importar.',
  },
  'There are {{count}} participants ready to import to race:': {
    en: 'There is {{count}} participant ready to import to race:',
    es: 'Hay {{count}} participante listo para importar a la carrera:',
    pt: 'Há {{count}} participante pronto para importar para a corrida:',
  },
  'There are {{count}} participants ready to import to race:_plural': {
    en: 'There are {{count}} participants ready to import to race:',
    es: 'Hay {{count}} participantes listos para importar a la carrera:',
    pt: 'Há {{count}} participantes prontos para importar para a corrida:',
  },
  'There are {{count}} participants ready to import. No race selected.': {
    en: 'There is {{count}} participant ready to import. No race selected.',
    es: 'Hay {{count}} participante listo para importar. Sin carrera seleccionada.',
    pt: 'Há {{count}} participante pronto para importar. Nenhuma corrida selecionada.',
  },
  'There are {{count}} participants ready to import. No race selected._plural': {
    en: 'There are {{count}} participants ready to import. No race selected.',
    es: 'Hay {{count}} participantes listos para importar. Sin carrera seleccionada.',
    pt: 'Há {{count}} participantes prontos para importar. Nenhuma corrida selecionada.',
  },
  'Unique BIBs ready: {{uniqueCount}} | Duplicate BIB rows skipped: {{duplicateCount}}': {
    es: 'Dorsales únicos listos: {{uniqueCount}} | Filas con dorsal repetido omitidas: {{duplicateCount}}',
    pt: 'Números únicos prontos: {{uniqueCount}} | Linhas com número repetido omitidas: {{duplicateCount}}',
  },
  'Importing participants: {{processed}} / {{total}}': {
    es: 'Importando participantes: {{processed}} / {{total}}',
    pt: 'Importando participantes: {{processed}} / {{total}}',
  },
  'Notification contact warnings: {{emailCount}} invalid email(s), {{phoneCount}} invalid phone number(s). Import is allowed, but those participants will not receive notifications through invalid channels.':
    {
      es: 'Avisos de contacto: {{emailCount}} correo(s) y {{phoneCount}} teléfono(s) no válidos. Se puede importar, pero esos participantes no recibirán notificaciones por los canales no válidos.',
      pt: 'Avisos de contato: {{emailCount}} e-mail(s) e {{phoneCount}} telefone(s) inválidos. É possível importar, mas esses participantes não receberão notificações pelos canais inválidos.',
    },
  'Phone numbers normalized to E.164: {{count}}': {
    es: 'Teléfonos normalizados a E.164: {{count}}',
    pt: 'Telefones normalizados para E.164: {{count}}',
  },
  'Dates of birth that are not in the format {{format}} and are left out: {{count}}': {
    es: 'Fechas de nacimiento que no tienen el formato {{format}} y se omiten: {{count}}',
    pt: 'Datas de nascimento que não têm o formato {{format}} e são omitidas: {{count}}',
  },
  'Invalid years of birth, which are left out: {{count}}': {
    es: 'Años de nacimiento no válidos, que se omiten: {{count}}',
    pt: 'Anos de nascimento inválidos, que são omitidos: {{count}}',
  },
  'Start times that are not in the format HH:MM:SS and are left out: {{count}}': {
    es: 'Horas de salida que no tienen el formato HH:MM:SS y se omiten: {{count}}',
    pt: 'Horas de largada que não estão no formato HH:MM:SS e são omitidas: {{count}}',
  },
  'Chips that several participants have, of whom only one is imported: {{names}}': {
    es: 'Chips que tienen varios participantes, de los que solo se importa uno: {{names}}',
    pt: 'Chips que estão com vários participantes, dos quais só um é importado: {{names}}',
  },
  'Genders that this event does not recognize: {{names}}. Enter the words of your list for men and women under "Gender mapping" in Settings.':
    {
      es: 'Valores de sexo que este evento no reconoce: {{names}}. Escribe las palabras de tu lista para hombres y mujeres en "Sexo de los participantes", en Configuración.',
      pt: 'Valores de sexo que este evento não reconhece: {{names}}. Digite as palavras da sua lista para homens e mulheres em "Sexo dos participantes", em Configurações.',
    },
  'Chips that the reference table gives to other bibs: {{names}}. The table decides who gets their readings. If the list is right, first correct or clear the table under "Manage table" in Settings.':
    {
      es: 'Chips que la tabla de referencia asigna a otros dorsales: {{names}}. La tabla decide quién recibe sus lecturas. Si la lista es correcta, corrige o vacía primero la tabla en "Administrar tabla", en Configuración.',
      pt: 'Chips que a tabela de referência atribui a outros números de peito: {{names}}. A tabela decide quem recebe as leituras. Se a lista estiver certa, corrija ou limpe antes a tabela em "Gerenciar tabela", em Configurações.',
    },
  'Groups that this event does not have: {{names}}. Correct them in the list, or add them under "Groups". Two groups in one cell are written as "A (primary), B".':
    {
      es: 'Grupos que este evento no tiene: {{names}}. Corrígelos en la lista o añádelos en "Grupos". Dos grupos en una celda se escriben así: "A (principal), B".',
      pt: 'Grupos que este evento não tem: {{names}}. Corrija-os na lista ou adicione-os em "Grupos". Dois grupos em uma célula são escritos assim: "A (principal), B".',
    },
  'Bibs that the list gives to a different person: {{names}}': {
    es: 'Dorsales que la lista asigna a otra persona: {{names}}',
    pt: 'Números de peito que a lista atribui a outra pessoa: {{names}}',
  },
  'People who would be in the event twice: {{names}}. This is right if they take part in two races, or if two people have the same name. Otherwise, delete the participant with the old bib after the import.':
    {
      es: 'Personas que quedarían dos veces en el evento: {{names}}. Es correcto si participan en dos carreras o si dos personas se llaman igual. Si no, elimina después de la importación al participante con el dorsal antiguo.',
      pt: 'Pessoas que ficariam duas vezes no evento: {{names}}. Isso está certo se elas participam de duas corridas ou se duas pessoas têm o mesmo nome. Caso contrário, exclua depois da importação o participante com o número de peito antigo.',
    },
  'Start times and waves from the old race that also apply in the new race: {{names}}': {
    es: 'Horas de salida y oleadas de la carrera anterior que también cuentan en la nueva: {{names}}',
    pt: 'Horas de largada e ondas da corrida anterior que também contam na nova: {{names}}',
  },
  'Chips that the list replaces: {{names}}': {
    es: 'Chips que la lista sustituye: {{names}}',
    pt: 'Chips que a lista substitui: {{names}}',
  },
  'Bibs from another race, whose participants are moved and overwritten: {{names}}': {
    es: 'Dorsales de otra carrera, cuyos participantes cambian de carrera y se sobrescriben: {{names}}',
    pt: 'Números de peito de outra corrida, cujos participantes mudam de corrida e são substituídos: {{names}}',
  },
  'New bibs that the event already has with different leading zeros: {{names}}': {
    es: 'Dorsales nuevos que el evento ya tiene con otros ceros delante: {{names}}',
    pt: 'Números de peito novos que o evento já tem com outros zeros à esquerda: {{names}}',
  },
  'To keep the data in the event, remove the row from the list.': {
    es: 'Para conservar lo que tiene el evento, quita la fila de la lista.',
    pt: 'Para manter o que o evento tem, tire a linha da lista.',
  },
  'Rows without a bib, which are left out: {{count}}': {
    es: 'Filas sin dorsal, que se omiten: {{count}}',
    pt: 'Linhas sem número de peito, que são omitidas: {{count}}',
  },
  'Races detected from file:': {
    es: 'Carreras detectadas en el archivo:',
    pt: 'Corridas detectadas no arquivo:',
  },
  'Unknown race': { es: 'Carrera desconocida', pt: 'Corrida desconhecida' },
  'No race matched: {{count}}': { es: 'Sin carrera: {{count}}', pt: 'Sem corrida: {{count}}' },
  'Fields without a mapped column: {{fields}}': {
    es: 'Campos sin columna asignada: {{fields}}',
    pt: 'Campos sem coluna associada: {{fields}}',
  },
  'Invalid email': { es: 'Correo no válido', pt: 'E-mail inválido' },
  'Invalid phone': { es: 'Teléfono no válido', pt: 'Telefone inválido' },
  'Phone normalized': { es: 'Teléfono normalizado', pt: 'Telefone normalizado' },
  OK: { es: 'OK', pt: 'OK' },
  'Participant import accepted. Results will arrive when processing finishes. Duplicate BIB rows skipped: {{count}}':
    {
      es: 'Importación aceptada. Los resultados llegarán al terminar el proceso. Filas con dorsal repetido omitidas: {{count}}',
      pt: 'Importação aceita. Os resultados chegarão ao fim do processamento. Linhas com número repetido omitidas: {{count}}',
    },
  'Failed to import participants': {
    es: 'No se pudieron importar los participantes',
    pt: 'Não foi possível importar os participantes',
  },
  'Invalid participant import response': {
    es: 'Respuesta de importación no válida',
    pt: 'Resposta de importação inválida',
  },
  'Participants import finished': {
    es: 'Importación de participantes terminada',
    pt: 'Importação de participantes concluída',
  },
  'See more': { es: 'Ver más', pt: 'Ver mais' },
  'Participant import result': { es: 'Resultado de la importación', pt: 'Resultado da importação' },
  'Imported new': { es: 'Nuevos importados', pt: 'Novos importados' },
  Updated: { es: 'Actualizado', pt: 'Atualizado' },
  'Not imported': { es: 'No importados', pt: 'Não importados' },
  Duplicated: { es: 'Duplicados', pt: 'Duplicados' },
  'Their chip belongs to another participant': {
    es: 'Su chip es de otra persona',
    pt: 'O chip é de outra pessoa',
  },
  'Their race is not in this event': {
    es: 'Su carrera no está en este evento',
    pt: 'A corrida não está neste evento',
  },
  'Backup file': { es: 'Archivo de respaldo', pt: 'Arquivo de backup' },
  'Add backup file': { es: 'Añadir archivo de respaldo', pt: 'Adicionar arquivo de backup' },
  'Process passings from backup files': {
    es: 'Procesar pasadas de archivos de respaldo',
    pt: 'Processar passagens de arquivos de backup',
  },
  'Import passings to checkpoints from any kind of timing device': {
    es: 'Importa pasadas a los puntos de control desde cualquier dispositivo de cronometraje',
    pt: 'Importe passagens para os pontos de controle de qualquer dispositivo de cronometragem',
  },
  'Drelix backup file': { es: 'Archivo de respaldo Drelix', pt: 'Arquivo de backup Drelix' },
  'Zentro 5 backup file': { es: 'Archivo de respaldo Zentro 5', pt: 'Arquivo de backup Zentro 5' },
  'Feibot backup file': { es: 'Archivo de respaldo Feibot', pt: 'Arquivo de backup Feibot' },
  'TAVIK Cloud device file': {
    es: 'Archivo de dispositivo TAVIK Cloud',
    pt: 'Arquivo de dispositivo TAVIK Cloud',
  },
  'TAVIK Chronel file': { es: 'Archivo TAVIK Chronel', pt: 'Arquivo TAVIK Chronel' },
  '[Date]': { es: '[Fecha]', pt: '[Data]' },
  '[Time]': { es: '[Hora]', pt: '[Hora]' },
  '[Date][Time]': { es: '[Fecha][Hora]', pt: '[Data][Hora]' },
  '[Date];[Time]': { es: '[Fecha];[Hora]', pt: '[Data];[Hora]' },
  '[Date]T[Time]': { es: '[Fecha]T[Hora]', pt: '[Data]T[Hora]' },
  '[Date] [Time]': { es: '[Fecha] [Hora]', pt: '[Data] [Hora]' },
  '{{count}} invalid backup rows were skipped': {
    en: '{{count}} invalid backup row was skipped',
    es: 'Se omitió {{count}} fila de respaldo no válida',
    pt: '{{count}} linha de backup inválida foi omitida',
  },
  '{{count}} invalid backup rows were skipped_plural': {
    en: '{{count}} invalid backup rows were skipped',
    es: 'Se omitieron {{count}} filas de respaldo no válidas',
    pt: '{{count}} linhas de backup inválidas foram omitidas',
  },
  'Ignored {{count}} invalid Feibot row/s': {
    es: 'Se ignoraron {{count}} fila/s Feibot no válidas',
    pt: '{{count}} linha/s Feibot inválidas foram ignoradas',
  },
  'Rows without a valid date and time, which are left out: {{count}}': {
    es: 'Filas sin fecha y hora legibles, omitidas: {{count}}',
    pt: 'Linhas sem data e hora legíveis, omitidas: {{count}}',
  },
  'You have to select at least one checkpoint from the list': {
    es: 'Tienes que seleccionar al menos un punto de control',
    pt: 'Você precisa selecionar ao menos um ponto de controle',
  },
  'You have to upload a backup file to continue': {
    es: 'Tienes que subir un archivo de respaldo para continuar',
    pt: 'Você precisa enviar um arquivo de backup para continuar',
  },
  'You have to select an identification column, BIB or Chip': {
    es: 'Tienes que seleccionar una columna de identificación, dorsal o chip',
    pt: 'Você precisa selecionar uma coluna de identificação, número ou chip',
  },
  'You have to select the date and time column/s': {
    es: 'Tienes que seleccionar la/s columna/s de fecha y hora',
    pt: 'Você precisa selecionar a/s coluna/s de data e hora',
  },
  'You have to select the date format for your data': {
    es: 'Tienes que seleccionar el formato de fecha de tus datos',
    pt: 'Você precisa selecionar o formato de data dos seus dados',
  },
  'You have to select the time format for your data': {
    es: 'Tienes que seleccionar el formato de hora de tus datos',
    pt: 'Você precisa selecionar o formato de hora dos seus dados',
  },
  'There are {{count}} passings ready to process for checkpoint/s:': {
    en: 'There is {{count}} passing ready to process for checkpoint/s:',
    es: 'Hay {{count}} pasada lista para procesar en:',
    pt: 'Há {{count}} passagem pronta para processar em:',
  },
  'There are {{count}} passings ready to process for checkpoint/s:_plural': {
    en: 'There are {{count}} passings ready to process for checkpoint/s:',
    es: 'Hay {{count}} pasadas listas para procesar en:',
    pt: 'Há {{count}} passagens prontas para processar em:',
  },
  'Importing passings: {{processed}} / {{total}}': {
    es: 'Importando pasadas: {{processed}} / {{total}}',
    pt: 'Importando passagens: {{processed}} / {{total}}',
  },
  'Backup file/s added successfully': {
    es: 'Archivo/s de respaldo añadido/s',
    pt: 'Arquivo/s de backup adicionado/s',
  },
  'Status of the imported readings: {{statuses}}': {
    es: 'Estado de las lecturas importadas: {{statuses}}',
    pt: 'Situação das leituras importadas: {{statuses}}',
  },
  'Import process started': { es: 'Importación iniciada', pt: 'Importação iniciada' },
};
