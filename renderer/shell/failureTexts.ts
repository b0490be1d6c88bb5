const english = {
  title: 'The TVK interface encountered a problem',
  desktopMessage:
    'The local backend may still be receiving times. Save the report and reload only the interface.',
  webMessage: 'An error occurred on this page. Reload it to try again.',
  incident: 'Incident code',
  save: 'Save report',
  saveFailed: 'The report could not be saved',
  reload: 'Reload interface',
  folder: 'Open diagnostics folder',
  close: 'Close TVK',
  reloadPage: 'Reload page',
};

const spanish: typeof english = {
  title: 'La interfaz de TVK encontró un problema',
  desktopMessage:
    'El backend local puede continuar recibiendo tiempos. Guarda el informe y recarga solamente la interfaz.',
  webMessage: 'Ocurrió un error en esta página. Recárgala para volver a intentarlo.',
  incident: 'Código del incidente',
  save: 'Guardar informe',
  saveFailed: 'No se pudo guardar el informe',
  reload: 'Recargar interfaz',
  folder: 'Abrir carpeta de diagnósticos',
  close: 'Cerrar TVK',
  reloadPage: 'Recargar página',
};

const portuguese: typeof english = {
  title: 'A interface do TVK encontrou um problema',
  desktopMessage:
    'O backend local pode continuar recebendo tempos. Salve o relatório e recarregue somente a interface.',
  webMessage: 'Ocorreu um erro nesta página. Recarregue para tentar novamente.',
  incident: 'Código do incidente',
  save: 'Salvar relatório',
  saveFailed: 'Não foi possível salvar o relatório',
  reload: 'Recarregar interface',
  folder: 'Abrir pasta de diagnósticos',
  close: 'Fechar TVK',
  reloadPage: 'Recarregar página',
};

/** The failure screen has its own translations, because the translation library may have caused the failure. */
export function failureTexts(browserLanguage: string | undefined): typeof english {
  const tag = (browserLanguage ?? 'en').toLowerCase();
  if (tag.startsWith('pt')) return portuguese;
  if (tag.startsWith('es')) return spanish;
  return english;
}
