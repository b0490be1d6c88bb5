/*
 * Supplies the Spanish and Portuguese wording for configuring an event: general data, gender
 * values, time precision, age reference date, participant text style, notifications, custom fields
 * and publication, then the dialogs that delete, reset, clone, export or share it. The object only
 * holds text; the limits and permissions its sentences mention are not enforced here. A key
 * doubles as the English sentence unless the entry has an en text, as the one on displaying time
 * information does. There the key serves purely as the lookup string and en is what English
 * readers see, so wording can change without touching callers.
 */
import type { Texts } from '../texts';

/**
 * Numbers are written out in each language, so a changed limit means editing the key, its callers
 * and both translations: the 80 for event names appears in two messages, one of them with the
 * minimum of 3. Placeholders are filled by name, so {{updated}} as 12 and {{unchanged}} as 3 give
 * "Actualizados: 12. Sin cambios: 3" in Spanish. Translations may shorten the English but must
 * keep its consequences, such as deletion being permanent. Internal codes become readable words:
 * NOT_STARTED turns into "Sin salir" and DRAFT into "borrador". "Event shared successfully as" is
 * left open for a name to follow.
 */
export const texts: Texts = {
  'Event settings': { es: 'Configuración del evento', pt: 'Configurações do evento' },
  'General event configuration, publishing, and data rules': {
    es: 'Configuración general del evento, publicación y reglas de datos',
    pt: 'Configuração geral do evento, publicação e regras de dados',
  },
  'The Event Settings screen allows you to configure key aspects of your event, ensuring that it is tailored to your specific requirements, including general event information, gender mapping, and notification preferences.':
    {
      es: 'En la configuración del evento adaptas sus aspectos clave a tus necesidades: información general, sexo de los participantes y notificaciones.',
      pt: 'Nas configurações do evento você ajusta os aspectos principais às suas necessidades: informações gerais, sexo dos participantes e notificações.',
    },
  'The settings could not be loaded.': {
    es: 'No se pudo cargar la configuración.',
    pt: 'Não foi possível carregar as configurações.',
  },
  'Event start': { es: 'Inicio del evento', pt: 'Início do evento' },
  Timekeeping: { es: 'Precisión de tiempos', pt: 'Precisão dos tempos' },
  'Not configured': { es: 'Sin configurar', pt: 'Não configurado' },
  'Event reference date': { es: 'Fecha de referencia del evento', pt: 'Data de referência do evento' },
  'Uses start date': { es: 'Usa la fecha de inicio', pt: 'Usa a data de início' },
  'Event settings saved': { es: 'Configuración del evento guardada', pt: 'Configurações do evento salvas' },
  General: { es: 'General', pt: 'Geral' },
  "Modify the event name and start date. This information cannot be modified once the event is 'Published'": {
    es: "Cambia el nombre y la fecha de inicio del evento. No se pueden cambiar una vez que el evento está 'Publicado'",
    pt: "Altere o nome e a data de início do evento. Eles não podem ser alterados depois que o evento for 'Publicado'",
  },
  'Event name cannot be modified because the event is already published': {
    es: 'El nombre no se puede cambiar porque el evento ya está publicado',
    pt: 'O nome não pode ser alterado porque o evento já está publicado',
  },
  'Event edition cannot be modified because the event is already published': {
    es: 'La edición no se puede cambiar porque el evento ya está publicado',
    pt: 'A edição não pode ser alterada porque o evento já está publicado',
  },
  'Event start date cannot be modified because the event is already published': {
    es: 'La fecha de inicio no se puede cambiar porque el evento ya está publicado',
    pt: 'A data de início não pode ser alterada porque o evento já está publicado',
  },
  'Default map/search location for this event. Example: Rio de Janeiro, Brazil': {
    es: 'Ubicación inicial de mapas y búsquedas de este evento. Ejemplo: Río de Janeiro, Brasil',
    pt: 'Local inicial de mapas e buscas deste evento. Exemplo: Rio de Janeiro, Brasil',
  },
  'Gender mapping': { es: 'Sexo de los participantes', pt: 'Sexo dos participantes' },
  'Control how TVK maps genders with the participant data. You can provide comma-separated values to accept multiple labels.':
    {
      es: 'Decide cómo lee TVK el sexo en los datos de los participantes. Separa con comas para aceptar varios valores.',
      pt: 'Defina como o TVK lê o sexo nos dados dos participantes. Separe por vírgulas para aceitar vários valores.',
    },
  'Value for male': { es: 'Valor para masculino', pt: 'Valor para masculino' },
  'Value for female': { es: 'Valor para femenino', pt: 'Valor para feminino' },
  'Values for male cannot exceed 30 letters': {
    es: 'Los valores para masculino no pueden superar 30 letras',
    pt: 'Os valores para masculino não podem passar de 30 letras',
  },
  'Values for female cannot exceed 30 letters': {
    es: 'Los valores para femenino no pueden superar 30 letras',
    pt: 'Os valores para feminino não podem passar de 30 letras',
  },
  'A word can mean men or women, not both': {
    es: 'Cada palabra vale para hombres o para mujeres, no para ambos',
    pt: 'Cada palavra vale para homens ou para mulheres, não para ambos',
  },
  'Control how TVK displays time information across al the views reports and exports.': {
    en: 'Control how TVK displays time information across all the views, reports and exports.',
    es: 'Decide cómo muestra TVK los tiempos en todas las vistas, informes y exportaciones.',
    pt: 'Defina como o TVK mostra os tempos em todas as telas, relatórios e exportações.',
  },
  'Select your flavour': { es: 'Elige la precisión', pt: 'Escolha a precisão' },
  Milliseconds: { es: 'Milisegundos', pt: 'Milissegundos' },
  'Tenth of a seconds': { es: 'Décimas de segundo', pt: 'Décimos de segundo' },
  'Control how TVK calculates the age of the participants. The event start date will be used as default if no date is provided.':
    {
      es: 'Decide cómo calcula TVK la edad de los participantes. Sin fecha se usa la de inicio del evento.',
      pt: 'Defina como o TVK calcula a idade dos participantes. Sem data, vale a de início do evento.',
    },
  'Reference date for age calculation': {
    es: 'Fecha de referencia para la edad',
    pt: 'Data de referência para a idade',
  },
  'Participant data style': {
    es: 'Estilo de los datos de participantes',
    pt: 'Estilo dos dados dos participantes',
  },
  'Choose how participant text fields are normalized during imports and manual creation.': {
    es: 'Elige cómo se normalizan los textos de los participantes al importarlos o crearlos.',
    pt: 'Escolha como os textos dos participantes são normalizados ao importar ou criar.',
  },
  Capitalize: { es: 'Mayúscula inicial', pt: 'Inicial maiúscula' },
  Lowercase: { es: 'Minúsculas', pt: 'Minúsculas' },
  Uppercase: { es: 'Mayúsculas', pt: 'Maiúsculas' },
  'No treatment': { es: 'Sin cambios', pt: 'Sem alteração' },
  'Applying...': { es: 'Aplicando...', pt: 'Aplicando...' },
  'Apply to current participants': {
    es: 'Aplicar a los participantes actuales',
    pt: 'Aplicar aos participantes atuais',
  },
  'Saves current style options and normalizes existing participant records.': {
    es: 'Guarda el estilo elegido y normaliza los participantes existentes.',
    pt: 'Salva o estilo escolhido e normaliza os participantes existentes.',
  },
  'Data style applied. Updated: {{updated}}. Unchanged: {{unchanged}}': {
    es: 'Estilo aplicado. Actualizados: {{updated}}. Sin cambios: {{unchanged}}',
    pt: 'Estilo aplicado. Atualizados: {{updated}}. Sem alteração: {{unchanged}}',
  },
  'Participant data style applied': { es: 'Estilo de datos aplicado', pt: 'Estilo de dados aplicado' },
  'Failed to apply participant data style': {
    es: 'No se pudo aplicar el estilo de datos',
    pt: 'Não foi possível aplicar o estilo de dados',
  },
  Notifications: { es: 'Notificaciones', pt: 'Notificações' },
  'Control the notifications you want to receive.': {
    es: 'Elige las notificaciones que quieres recibir.',
    pt: 'Escolha as notificações que você quer receber.',
  },
  'VALID passings': { es: 'Pasadas válidas', pt: 'Passagens válidas' },
  'EOTR & CLOSED passings': {
    es: 'Pasadas EOTR y con carrera, punto o dispositivo cerrado',
    pt: 'Passagens EOTR e com corrida, ponto ou dispositivo fechado',
  },
  'ORPHAN, NO_RACE & WRONG_RACE passings': {
    es: 'Pasadas huérfanas, sin carrera y de otra carrera',
    pt: 'Passagens órfãs, sem corrida e de outra corrida',
  },
  'BOUNCED & TIME_INVALID passings': {
    es: 'Pasadas repetidas y con tiempo no válido',
    pt: 'Passagens repetidas e com tempo inválido',
  },
  'Add custom fields to collect additional participant information, such as address, t-shirt size, etc. Custom fields are displayed in the participants, segments and results views and can be filtered by.':
    {
      es: 'Añade campos para más datos de los participantes, como dirección o talla de camiseta. Se muestran y se pueden filtrar en participantes, segmentos y resultados.',
      pt: 'Adicione campos para mais dados dos participantes, como endereço ou tamanho da camiseta. Eles aparecem e podem ser filtrados em participantes, segmentos e resultados.',
    },
  'Custom Field Label': { es: 'Nombre del campo', pt: 'Nome do campo' },
  'Custom field added': { es: 'Campo personalizado añadido', pt: 'Campo personalizado adicionado' },
  'Custom field removed': { es: 'Campo personalizado eliminado', pt: 'Campo personalizado removido' },
  'Event status': { es: 'Estado del evento', pt: 'Situação do evento' },
  "Manage the visibility of your event in TAVIK Cloud. Published events will appear in the Cloud's Events Dashboard, making them available for publication in the TAVIK Omnivo.":
    {
      es: 'Gestiona la visibilidad de tu evento en TAVIK Cloud. Los eventos publicados aparecen en el panel de eventos de la nube y pueden publicarse en TAVIK Omnivo.',
      pt: 'Gerencie a visibilidade do seu evento na TAVIK Cloud. Eventos publicados aparecem no painel de eventos da nuvem e podem ser publicados no TAVIK Omnivo.',
    },
  'Automatic publication updates': {
    es: 'Actualización automática de publicaciones',
    pt: 'Atualização automática das publicações',
  },
  'Configure how this published event should later handle automatic publication refreshes for participants, results, and race progress in the Omnivo.':
    {
      es: 'Configura cómo actualiza este evento por sí mismo los participantes, los resultados y el progreso en Omnivo.',
      pt: 'Configure como este evento atualiza sozinho os participantes, os resultados e o progresso no Omnivo.',
    },
  'Automatic publication updates are available in the TAVIK Korvel desktop app for Windows and macOS.': {
    es: 'La actualización automática está disponible en la aplicación de escritorio TAVIK Korvel para Windows y macOS.',
    pt: 'A atualização automática está disponível no aplicativo TAVIK Korvel para Windows e macOS.',
  },
  'Publish the event first to configure automatic publication updates.': {
    es: 'Publica primero el evento para configurar la actualización automática.',
    pt: 'Publique primeiro o evento para configurar a atualização automática.',
  },
  'Auto event update': { es: 'Actualización automática del evento', pt: 'Atualização automática do evento' },
  'Danger zone': { es: 'Zona de peligro', pt: 'Zona de perigo' },
  'Warning: These actions are irreversible. Proceed with caution.': {
    es: 'Atención: estas acciones son irreversibles. Procede con cuidado.',
    pt: 'Atenção: estas ações são irreversíveis. Prossiga com cuidado.',
  },
  'DELETE EVENT': { es: 'ELIMINAR EVENTO', pt: 'EXCLUIR EVENTO' },
  'RESET EVENT': { es: 'REINICIAR EVENTO', pt: 'REINICIAR EVENTO' },
  'CLONE EVENT': { es: 'CLONAR EVENTO', pt: 'CLONAR EVENTO' },
  'SHARE EVENT': { es: 'COMPARTIR EVENTO', pt: 'COMPARTILHAR EVENTO' },
  'Export to file': { es: 'Exportar a archivo', pt: 'Exportar para arquivo' },
  'Exporting...': { es: 'Exportando...', pt: 'Exportando...' },
  'Export completed': { es: 'Exportación terminada', pt: 'Exportação concluída' },
  'Export failed': { es: 'La exportación falló', pt: 'A exportação falhou' },
  'Event name': { es: 'Nombre del evento', pt: 'Nome do evento' },
  'This action is available on the Windows and MacOS desktop apps.': {
    es: 'Esta acción está disponible en las aplicaciones de escritorio para Windows y macOS.',
    pt: 'Esta ação está disponível nos aplicativos para Windows e macOS.',
  },
  'Only the OWNER or an ADMIN user can delete the event.': {
    es: 'Solo el propietario o un administrador puede eliminar el evento.',
    pt: 'Só o proprietário ou um administrador pode excluir o evento.',
  },
  'This operation is only available online in the TVK web app. Go to the web app to delete the event.': {
    es: 'Esta operación solo está disponible en la aplicación web de TVK. Elimina allí el evento.',
    pt: 'Esta operação só está disponível no aplicativo web do TVK. Exclua o evento por lá.',
  },
  'This operation is only available online in the TVK web app. Go to the web app to clone the event.': {
    es: 'Esta operación solo está disponible en la aplicación web de TVK. Clona allí el evento.',
    pt: 'Esta operação só está disponível no aplicativo web do TVK. Clone o evento por lá.',
  },
  'You cannot reset a published event from the desktop app. Go to the TVK web app to reset the event.': {
    es: 'Un evento publicado no se puede reiniciar desde la aplicación de escritorio. Hazlo en la aplicación web de TVK.',
    pt: 'Um evento publicado não pode ser reiniciado no aplicativo de computador. Faça isso no aplicativo web do TVK.',
  },
  'Do you really want to DELETE the event?': {
    es: '¿Seguro que quieres ELIMINAR el evento?',
    pt: 'Quer mesmo EXCLUIR o evento?',
  },
  'Do you really want to RESET the event?': {
    es: '¿Seguro que quieres REINICIAR el evento?',
    pt: 'Quer mesmo REINICIAR o evento?',
  },
  'This operation will remove the event and all related participants, passings and publications information. This operation is permanent and cannot be undone.':
    {
      es: 'Se eliminará el evento con todos sus participantes, pasadas y publicaciones. Es permanente y no se puede deshacer.',
      pt: 'O evento será removido com todos os participantes, passagens e publicações. Isso é permanente e não pode ser desfeito.',
    },
  'This operation will delete all passings, participants and results publications and reset participants status to NOT_STARTED. This operation is permanent and cannot be undone.':
    {
      es: 'Se eliminarán todas las pasadas y las publicaciones de participantes y resultados, y los participantes volverán a "Sin salir". Es permanente y no se puede deshacer.',
      pt: 'Todas as passagens e as publicações de participantes e resultados serão excluídas, e os participantes voltam a "Não largou". Isso é permanente e não pode ser desfeito.',
    },
  "To proceed, type the event's name below:": {
    es: 'Para continuar, escribe el nombre del evento:',
    pt: 'Para continuar, digite o nome do evento:',
  },
  'Enter event name': { es: 'Escribe el nombre del evento', pt: 'Digite o nome do evento' },
  'Event deleted!': { es: '¡Evento eliminado!', pt: 'Evento excluído!' },
  'Event cloned!': { es: '¡Evento clonado!', pt: 'Evento clonado!' },
  'Unable to reset event': {
    es: 'No se pudo reiniciar el evento',
    pt: 'Não foi possível reiniciar o evento',
  },
  'Do you want to make a copy of the current event?': {
    es: '¿Quieres hacer una copia de este evento?',
    pt: 'Quer fazer uma cópia deste evento?',
  },
  Clone: { es: 'Clonar', pt: 'Clonar' },
  'This operation will make a copy of the current event structure. Devices assignations will not be copied.':
    {
      es: 'Se copiará la estructura del evento. Los dispositivos asignados no se copian.',
      pt: 'A estrutura do evento será copiada. Os dispositivos atribuídos não são copiados.',
    },
  'To proceed, enter the new event details below:': {
    es: 'Para continuar, escribe los datos del nuevo evento:',
    pt: 'Para continuar, informe os dados do novo evento:',
  },
  'Copy also the registered participants to the new event': {
    es: 'Copiar también los participantes inscritos',
    pt: 'Copiar também os participantes inscritos',
  },
  'Export event to file': { es: 'Exportar el evento a un archivo', pt: 'Exportar o evento para um arquivo' },
  'The exported event will include all participants and passings. Devices assigned to the event are not copied.':
    {
      es: 'El evento exportado incluye todos los participantes y pasadas. Los dispositivos asignados no se copian.',
      pt: 'O evento exportado inclui todos os participantes e passagens. Os dispositivos atribuídos não são copiados.',
    },
  '(exported)': { es: '(exportado)', pt: '(exportado)' },
  'Set a name for the exported event:': {
    es: 'Pon un nombre al evento exportado:',
    pt: 'Dê um nome ao evento exportado:',
  },
  'Admin Zone': { es: 'Zona de administración', pt: 'Zona de administração' },
  'Restricted to platform admins. Administrative tools that affect cross-organization data live here.': {
    es: 'Solo para administradores de la plataforma. Aquí están las herramientas que afectan a varias organizaciones.',
    pt: 'Só para administradores da plataforma. Aqui ficam as ferramentas que afetam várias organizações.',
  },
  'Available in cloud/web only': {
    es: 'Solo disponible en la nube o la web',
    pt: 'Disponível só na nuvem ou na web',
  },
  'The share flow will open here next.': {
    es: 'A continuación se abre aquí el proceso para compartir.',
    pt: 'Em seguida o compartilhamento abre aqui.',
  },
  'Share Event': { es: 'Compartir evento', pt: 'Compartilhar evento' },
  'This admin action creates a controlled copy of the current event for another organization.': {
    es: 'Esta acción crea una copia controlada del evento para otra organización.',
    pt: 'Esta ação cria uma cópia controlada do evento para outra organização.',
  },
  'The shared event will always be created as DRAFT. Cloud devices will be removed and local devices will remain pending configuration.':
    {
      es: 'El evento compartido se crea siempre como borrador. Los dispositivos en la nube se quitan y los locales quedan pendientes de configurar.',
      pt: 'O evento compartilhado é sempre criado como rascunho. Os dispositivos na nuvem são removidos e os locais ficam por configurar.',
    },
  'Failed to load share preview': {
    es: 'No se pudo cargar la vista previa',
    pt: 'Não foi possível carregar a prévia',
  },
  'Destination user email': { es: 'Correo del usuario de destino', pt: 'E-mail do usuário de destino' },
  'Used to resolve the destination organization': {
    es: 'Sirve para encontrar la organización de destino',
    pt: 'Serve para encontrar a organização de destino',
  },
  'Copied event name': { es: 'Nombre de la copia', pt: 'Nome da cópia' },
  'Defaults to the current event name': {
    es: 'Por defecto, el nombre del evento actual',
    pt: 'Por padrão, o nome do evento atual',
  },
  'Copy scope': { es: 'Qué se copia', pt: 'O que é copiado' },
  'Include participants': { es: 'Incluir participantes', pt: 'Incluir participantes' },
  'Include passings': { es: 'Incluir pasadas', pt: 'Incluir passagens' },
  'Include chip-bib references': {
    es: 'Incluir referencias chip-dorsal',
    pt: 'Incluir referências chip-número',
  },
  'Include Pexla actions': { es: 'Incluir acciones de Pexla', pt: 'Incluir ações do Pexla' },
  'Chip-bib references': { es: 'Referencias chip-dorsal', pt: 'Referências chip-número' },
  'Pexla actions': { es: 'Acciones de Pexla', pt: 'Ações do Pexla' },
  'Run the preview to resolve the destination account and inspect exactly what would be copied.': {
    es: 'Abre la vista previa para encontrar la cuenta de destino y ver qué se copiaría.',
    pt: 'Abra a prévia para encontrar a conta de destino e ver o que seria copiado.',
  },
  'Destination email is required': {
    es: 'El correo de destino es obligatorio',
    pt: 'O e-mail de destino é obrigatório',
  },
  'Enter a valid email address': { es: 'Escribe un correo válido', pt: 'Digite um e-mail válido' },
  'Event name cannot exceed 80 letters': {
    es: 'El nombre del evento no puede superar 80 letras',
    pt: 'O nome do evento não pode passar de 80 letras',
  },
  'No account has this email address.': {
    es: 'Ninguna cuenta tiene este correo.',
    pt: 'Nenhuma conta tem este e-mail.',
  },
  'The name must have between 3 and 80 characters.': {
    es: 'El nombre debe tener entre 3 y 80 letras.',
    pt: 'O nome deve ter entre 3 e 80 letras.',
  },
  'Passings and Pexla actions are copied only with their participants.': {
    es: 'Las pasadas y las acciones de Pexla solo se copian con sus participantes.',
    pt: 'As passagens e as ações do Pexla só são copiadas com seus participantes.',
  },
  'Preview summary': { es: 'Resumen de la vista previa', pt: 'Resumo da prévia' },
  Destination: { es: 'Destino', pt: 'Destino' },
  Organization: { es: 'Organización', pt: 'Organização' },
  'Copied event': { es: 'Evento copiado', pt: 'Evento copiado' },
  '(included)': { es: '(incluido)', pt: '(incluído)' },
  '(excluded)': { es: '(excluido)', pt: '(excluído)' },
  'Local devices kept': { es: 'Dispositivos locales conservados', pt: 'Dispositivos locais mantidos' },
  'Cloud devices removed': { es: 'Dispositivos en la nube quitados', pt: 'Dispositivos na nuvem removidos' },
  'Event shared successfully as': { es: 'Evento compartido como', pt: 'Evento compartilhado como' },
  'Shared event token: {{eventToken}}': {
    es: 'Token del evento compartido: {{eventToken}}',
    pt: 'Token do evento compartilhado: {{eventToken}}',
  },
};
