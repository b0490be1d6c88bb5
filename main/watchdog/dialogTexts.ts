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
  portTakenTitle: 'TVK cannot time yet',
  portTakenMessage:
    'Another program uses port {{subject}}, perhaps the TVK of another user of this computer. End it, and the timing begins by itself; or start TVK with another port in the environment variable TVK_PAGE_BACKEND_PORT.',
  previousSessionTitle: 'TVK did not close correctly',
  previousSessionMessage:
    'The previous session ended unexpectedly. You can save a report to send to support.',
  damageTitle: 'TVK found damaged data',
  damagedFileMessage:
    'This file could not be read. It was set aside, and TVK goes on with a new one. Events that are missing now can be imported from their exports.\n\n{{subject}}',
  damagedRecordsMessage:
    'Some records of an event could not be read. They were left out, and stay in the file. Check the event before you go on.\n\n{{subject}}',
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

export type DialogTexts = typeof en;
export type DialogButton = 'wait' | 'save' | 'saveAndReload' | 'reload' | 'close' | 'dismiss';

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
  portTakenTitle: 'TVK todavía no puede cronometrar',
  portTakenMessage:
    'Otro programa usa el puerto {{subject}}, quizás el TVK de otro usuario de este ordenador. Ciérralo y el cronometraje empezará solo; o inicia TVK con otro puerto en la variable de entorno TVK_PAGE_BACKEND_PORT.',
  previousSessionTitle: 'TVK no se cerró correctamente',
  previousSessionMessage:
    'La sesión anterior terminó de forma inesperada. Puedes guardar un informe para enviarlo a soporte.',
  damageTitle: 'TVK encontró datos dañados',
  damagedFileMessage:
    'Este archivo no se pudo leer. Se apartó, y TVK continúa con uno nuevo. Los eventos que falten ahora se pueden importar desde sus exportaciones.\n\n{{subject}}',
  damagedRecordsMessage:
    'Algunos registros de un evento no se pudieron leer. Se omitieron y permanecen en el archivo. Revisa el evento antes de continuar.\n\n{{subject}}',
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
  portTakenTitle: 'O TVK ainda não pode cronometrar',
  portTakenMessage:
    'Outro programa usa a porta {{subject}}, talvez o TVK de outro usuário deste computador. Encerre-o e a cronometragem começará sozinha; ou inicie o TVK com outra porta na variável de ambiente TVK_PAGE_BACKEND_PORT.',
  previousSessionTitle: 'O TVK não foi encerrado corretamente',
  previousSessionMessage:
    'A sessão anterior terminou inesperadamente. Você pode salvar um relatório para enviá-lo ao suporte.',
  damageTitle: 'O TVK encontrou dados danificados',
  damagedFileMessage:
    'Não foi possível ler este arquivo. Ele foi posto de lado, e o TVK continua com um novo. Os eventos que faltarem agora podem ser importados das suas exportações.\n\n{{subject}}',
  damagedRecordsMessage:
    'Não foi possível ler alguns registros de um evento. Eles foram omitidos e permanecem no arquivo. Confira o evento antes de continuar.\n\n{{subject}}',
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

/** Returns the texts of the main process's own dialogs in the system's language. */
export function dialogTexts(locale: string | undefined): DialogTexts {
  const language = (locale || 'en').toLowerCase();
  if (language.startsWith('pt')) return pt;
  return language.startsWith('es') ? es : en;
}
