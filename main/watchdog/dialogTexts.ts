/**
 * Holds the texts of the native dialogs in English, Spanish and Portuguese, and picks one set by
 * locale. The English table defines the keys, and the other two must match it. NativeDialogs looks
 * entries up by key: a title serves as both window title and headline, and the message appears
 * below it as detail, with {{subject}} filled in. Button entries are named like the DialogButton
 * values, so the same word finds the label and is returned as the operator's choice.
 */
const en = {
  rendererTitle: 'The TVK interface encountered a problem',
  rendererMessage:
    'The local backend may still be receiving times. You can save a report and reload only the interface.',
  rendererDetail: 'Incident code: ',
  unresponsiveTitle: 'The TVK interface is not responding',
  unresponsiveMessage:
    'The local backend may still be receiving times. Wait or save a report before reloading.',
  backendTitle: 'The TVK local backend stopped',
  backendMessage: 'Timing reception may have stopped. Save a report and restart TVK.',
  portTakenTitle: 'TVK cannot start timing yet',
  portTakenMessage:
    'Another program is using port {{subject}}. It may be TVK, opened by another user of this computer. Close that program, and timing starts automatically. To use another port instead, restart TVK with the port in the environment variable TVK_PAGE_BACKEND_PORT.',
  previousSessionTitle: 'TVK did not close correctly',
  previousSessionMessage:
    'The previous session ended unexpectedly. You can save a report to send to support.',
  damageTitle: 'TVK found damaged data',
  damagedFileMessage:
    'TVK could not read one of its files. It kept the damaged file and continues with a new one. If events are missing, import them from their exported files.\n\n{{subject}}',
  damagedRecordsMessage:
    'TVK could not read some records of an event. They are missing in TVK, but remain in the file. Check the event before you continue.\n\n{{subject}}',
  closeTitle: 'The TVK interface did not respond to the close request',
  closeMessage:
    'The local backend may still be receiving times. Wait or save a report before forcing TVK to close.',
  wait: 'Wait',
  save: 'Save report',
  saveAndReload: 'Save and reload interface',
  reload: 'Reload interface',
  close: 'Close TVK',
  dismiss: 'Not now',
  saveFailedTitle: 'The report could not be saved',
};

/**
 * Derived from the English table, so adding a key there stops es and pt from compiling until they
 * have it too. The values are plain strings because en is not declared as const; with literal
 * types no translation would fit.
 */
export type DialogTexts = typeof en;
/**
 * NativeDialogs uses these values as keys into the texts, so a new button needs a label under
 * exactly this name in all three tables. 'save' leaves the decision about the page open, and the
 * watchdog asks again afterwards, whereas 'saveAndReload' does both in one step.
 */
export type DialogButton = 'wait' | 'save' | 'saveAndReload' | 'reload' | 'close' | 'dismiss';

/**
 * {{subject}} must be written exactly as in English, because it is replaced by name: with port
 * 4000, portTakenMessage says "el puerto 4000". Only the first occurrence in a text is replaced,
 * so a translation may use it once. In the two messages about damaged data it stands last, after
 * an empty line, because a file path, sometimes with an event on a line of its own, takes its
 * place.
 */
const es: DialogTexts = {
  rendererTitle: 'La interfaz de TVK encontró un problema',
  rendererMessage:
    'El backend local puede continuar recibiendo tiempos. Puedes guardar un informe y recargar solamente la interfaz.',
  rendererDetail: 'Código del incidente: ',
  unresponsiveTitle: 'La interfaz de TVK no responde',
  unresponsiveMessage:
    'El backend local puede continuar recibiendo tiempos. Espera o guarda un informe antes de recargar.',
  backendTitle: 'El backend local de TVK se detuvo',
  backendMessage: 'La recepción de tiempos puede haberse interrumpido. Guarda un informe y reinicia TVK.',
  portTakenTitle: 'TVK todavía no puede empezar a cronometrar',
  portTakenMessage:
    'Otro programa está usando el puerto {{subject}}. Puede ser TVK, abierto por otro usuario de este ordenador. Cierra ese programa y el cronometraje empezará automáticamente. Para usar otro puerto, reinicia TVK con el puerto en la variable de entorno TVK_PAGE_BACKEND_PORT.',
  previousSessionTitle: 'TVK no se cerró correctamente',
  previousSessionMessage:
    'La sesión anterior terminó de forma inesperada. Puedes guardar un informe para enviarlo a soporte.',
  damageTitle: 'TVK encontró datos dañados',
  damagedFileMessage:
    'TVK no pudo leer uno de sus archivos. Conservó el archivo dañado y continúa con uno nuevo. Si faltan eventos, impórtalos desde sus archivos exportados.\n\n{{subject}}',
  damagedRecordsMessage:
    'TVK no pudo leer algunos registros de un evento. Faltan en TVK, pero permanecen en el archivo. Revisa el evento antes de continuar.\n\n{{subject}}',
  closeTitle: 'La interfaz de TVK no respondió al cierre',
  closeMessage:
    'El backend local puede continuar recibiendo tiempos. Espera o guarda un informe antes de forzar el cierre.',
  wait: 'Esperar',
  save: 'Guardar informe',
  saveAndReload: 'Guardar y recargar interfaz',
  reload: 'Recargar interfaz',
  close: 'Cerrar TVK',
  dismiss: 'Ahora no',
  saveFailedTitle: 'No se pudo guardar el informe',
};

/**
 * rendererDetail must keep its final space, because the incident code is appended directly to it.
 * Despite its name it is used in every dialog that passes an incident code, also those about the
 * backend or damaged data, so its wording must not speak of the interface.
 */
const pt: DialogTexts = {
  rendererTitle: 'A interface do TVK encontrou um problema',
  rendererMessage:
    'O backend local pode continuar recebendo tempos. Você pode salvar um relatório e recarregar somente a interface.',
  rendererDetail: 'Código do incidente: ',
  unresponsiveTitle: 'A interface do TVK não está respondendo',
  unresponsiveMessage:
    'O backend local pode continuar recebendo tempos. Aguarde ou salve um relatório antes de recarregar.',
  backendTitle: 'O backend local do TVK foi interrompido',
  backendMessage: 'A recepção de tempos pode ter sido interrompida. Salve um relatório e reinicie o TVK.',
  portTakenTitle: 'O TVK ainda não pode começar a cronometrar',
  portTakenMessage:
    'Outro programa está usando a porta {{subject}}. Pode ser o TVK, aberto por outro usuário deste computador. Feche esse programa e a cronometragem começará automaticamente. Para usar outra porta, reinicie o TVK com a porta na variável de ambiente TVK_PAGE_BACKEND_PORT.',
  previousSessionTitle: 'O TVK não foi encerrado corretamente',
  previousSessionMessage:
    'A sessão anterior terminou inesperadamente. Você pode salvar um relatório para enviá-lo ao suporte.',
  damageTitle: 'O TVK encontrou dados danificados',
  damagedFileMessage:
    'O TVK não conseguiu ler um dos seus arquivos. Ele manteve o arquivo danificado e continua com um novo. Se faltarem eventos, importe-os dos arquivos exportados.\n\n{{subject}}',
  damagedRecordsMessage:
    'O TVK não conseguiu ler alguns registros de um evento. Eles faltam no TVK, mas permanecem no arquivo. Confira o evento antes de continuar.\n\n{{subject}}',
  closeTitle: 'A interface do TVK não respondeu ao fechamento',
  closeMessage:
    'O backend local pode continuar recebendo tempos. Aguarde ou salve um relatório antes de fechar à força.',
  wait: 'Aguardar',
  save: 'Salvar relatório',
  saveAndReload: 'Salvar e recarregar interface',
  reload: 'Recarregar interface',
  close: 'Fechar TVK',
  dismiss: 'Agora não',
  saveFailedTitle: 'Não foi possível salvar o relatório',
};

/**
 * Gives 'pt-BR' and 'pt-PT' the same Portuguese texts, 'es-MX' the Spanish ones, and 'fr-FR' or a
 * missing locale the English ones. The result is the shared table itself, so callers must not
 * change it.
 */
export function dialogTexts(locale: string | undefined): DialogTexts {
  // Lower case makes the comparison below independent of how the system writes the locale, such as
  // 'PT-BR'.
  const language = (locale || 'en').toLowerCase();
  if (language.startsWith('pt')) return pt;
  // English is the fallback, so a further language needs its own test before this point as well as
  // its own table.
  return language.startsWith('es') ? es : en;
}
