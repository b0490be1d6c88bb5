import type { Texts } from '../texts';

export const texts: Texts = {
  'Vistrel access needs approval. Request access in Cloud Devices.': {
    es: 'El acceso a Vistrel necesita aprobación. Solicítalo en Dispositivos de Cloud.',
    pt: 'O acesso ao Vistrel precisa de aprovação. Solicite-o em Dispositivos do Cloud.',
  },
  'Vistrel access is awaiting approval.': {
    es: 'El acceso a Vistrel está pendiente de aprobación.',
    pt: 'O acesso ao Vistrel aguarda aprovação.',
  },
  'All recording slots are busy. Try again shortly.': {
    es: 'Todas las plazas de grabación están ocupadas. Inténtalo en un momento.',
    pt: 'Todas as vagas de gravação estão ocupadas. Tente novamente em instantes.',
  },
  'This footage has expired after its seven-day retention period.': {
    es: 'Este vídeo ha caducado tras sus siete días de conservación.',
    pt: 'Este vídeo expirou após os sete dias de retenção.',
  },
  'Sync this event to Cloud before adding or viewing a Vistrel.': {
    es: 'Sincroniza este evento con Cloud antes de añadir o ver una Vistrel.',
    pt: 'Sincronize este evento com o Cloud antes de adicionar ou ver uma Vistrel.',
  },
  'This checkpoint is not available in Cloud yet. Sync the event and retry.': {
    es: 'Este punto de control aún no está en Cloud. Sincroniza el evento y reinténtalo.',
    pt: 'Este ponto de controle ainda não está no Cloud. Sincronize o evento e tente novamente.',
  },
  'Finish the current recording before changing its assignment.': {
    es: 'Termina la grabación actual antes de cambiar su asignación.',
    pt: 'Encerre a gravação atual antes de mudar a atribuição.',
  },
  'Finish recording before changing the camera assignment.': {
    es: 'Termina la grabación antes de cambiar la asignación de la cámara.',
    pt: 'Encerre a gravação antes de mudar a atribuição da câmera.',
  },
  'This camera is assigned to another event. Remove that assignment first.': {
    es: 'Esta cámara está asignada a otro evento. Quita primero esa asignación.',
    pt: 'Esta câmera está atribuída a outro evento. Remova primeiro essa atribuição.',
  },
  'This camera is no longer assigned to this event.': {
    es: 'Esta cámara ya no está asignada a este evento.',
    pt: 'Esta câmera não está mais atribuída a este evento.',
  },
  'The camera changed. Refresh the list and try again.': {
    es: 'La cámara ha cambiado. Actualiza la lista e inténtalo de nuevo.',
    pt: 'A câmera mudou. Atualize a lista e tente novamente.',
  },
  'Sign in again to access Vistrel.': {
    es: 'Inicia sesión de nuevo para acceder a Vistrel.',
    pt: 'Entre novamente para acessar o Vistrel.',
  },
  'An organization owner or administrator must manage camera assignments and recordings.': {
    es: 'Solo un propietario o administrador de la organización puede gestionar asignaciones y grabaciones de cámaras.',
    pt: 'Só um proprietário ou administrador da organização pode gerenciar atribuições e gravações de câmeras.',
  },
  'Vistrel event integration is not enabled in Cloud yet.': {
    es: 'La integración de Vistrel con eventos aún no está activada en Cloud.',
    pt: 'A integração do Vistrel com eventos ainda não está ativada no Cloud.',
  },
  'Could not reach Vistrel. Check your connection and retry.': {
    es: 'No se pudo conectar con Vistrel. Comprueba la conexión y reinténtalo.',
    pt: 'Não foi possível conectar ao Vistrel. Verifique a conexão e tente novamente.',
  },
  'Could not reach Vistrel. Please try again.': {
    es: 'No se pudo conectar con Vistrel. Inténtalo de nuevo.',
    pt: 'Não foi possível conectar ao Vistrel. Tente novamente.',
  },
  'Playback access expired or was denied. Refresh access to continue.': {
    es: 'El acceso a la reproducción caducó o fue denegado. Renuévalo para continuar.',
    pt: 'O acesso à reprodução expirou ou foi negado. Renove-o para continuar.',
  },
  'The assigned event or checkpoint is no longer available. Update the camera assignment in TVK before recording.':
    {
      es: 'El evento o punto de control asignado ya no está disponible. Actualiza la asignación de la cámara en TVK antes de grabar.',
      pt: 'O evento ou ponto de controle atribuído não está mais disponível. Atualize a atribuição da câmera no TVK antes de gravar.',
    },
  'Event-linked recording is not enabled yet. Ask your administrator to check the Vistrel configuration.': {
    es: 'La grabación vinculada a eventos aún no está activada. Pide a tu administrador que revise la configuración de Vistrel.',
    pt: 'A gravação vinculada a eventos ainda não está ativada. Peça ao administrador que verifique a configuração do Vistrel.',
  },
  'Vistrel access needs approval. Request access from the Devices page.': {
    es: 'El acceso a Vistrel necesita aprobación. Solicítalo en la página Dispositivos.',
    pt: 'O acesso ao Vistrel precisa de aprovação. Solicite-o na página Dispositivos.',
  },
  'Vistrel access is approved. Camera creation will be available after the service update.': {
    es: 'El acceso a Vistrel está aprobado. Podrás crear cámaras tras la actualización del servicio.',
    pt: 'O acesso ao Vistrel foi aprovado. Será possível criar câmeras após a atualização do serviço.',
  },
  'This recording has reached the end of its archive retention period.': {
    es: 'Esta grabación ha llegado al final de su periodo de conservación.',
    pt: 'Esta gravação chegou ao fim do período de retenção.',
  },
  'Could not load this recording. Check your connection and retry.': {
    es: 'No se pudo cargar esta grabación. Comprueba la conexión y reinténtalo.',
    pt: 'Não foi possível carregar esta gravação. Verifique a conexão e tente novamente.',
  },
  'This browser cannot play this recording. Use a supported browser.': {
    es: 'Este navegador no puede reproducir esta grabación. Usa uno compatible.',
    pt: 'Este navegador não consegue reproduzir esta gravação. Use um compatível.',
  },
  'Recording is not available for this workspace yet.': {
    es: 'La grabación aún no está disponible en este espacio de trabajo.',
    pt: 'A gravação ainda não está disponível neste espaço de trabalho.',
  },
  'Could not reach the recorder. Your request is saved. Check its status before retrying.': {
    es: 'No se pudo conectar con el grabador. Tu solicitud está guardada. Comprueba su estado antes de reintentar.',
    pt: 'Não foi possível conectar ao gravador. Sua solicitação foi salva. Verifique a situação dela antes de tentar novamente.',
  },
  'All recording slots are busy. Try again shortly. Your saved footage is still available.': {
    es: 'Todas las plazas de grabación están ocupadas. Inténtalo en un momento. Tus vídeos guardados siguen disponibles.',
    pt: 'Todas as vagas de gravação estão ocupadas. Tente novamente em instantes. Seus vídeos salvos continuam disponíveis.',
  },
  'A recording is already active. Refresh this phone before starting again.': {
    es: 'Ya hay una grabación activa. Actualiza este teléfono antes de empezar de nuevo.',
    pt: 'Já há uma gravação ativa. Atualize este telefone antes de começar de novo.',
  },
  'This recording is unavailable or belongs to another phone.': {
    es: 'Esta grabación no está disponible o pertenece a otro teléfono.',
    pt: 'Esta gravação está indisponível ou pertence a outro telefone.',
  },
  'A phone or recording is already active. Revoke phone access before pairing another phone.': {
    es: 'Ya hay un teléfono o una grabación en uso. Revoca el acceso del teléfono antes de vincular otro.',
    pt: 'Já há um telefone ou uma gravação em uso. Revogue o acesso do telefone antes de parear outro.',
  },
  'This pairing link has expired or has already been used. Ask the operator for a new link.': {
    es: 'Este enlace de vinculación ha caducado o ya se usó. Pide uno nuevo al operador.',
    pt: 'Este link de pareamento expirou ou já foi usado. Peça um novo ao operador.',
  },
  'Phone access has expired or was revoked. Ask the operator to pair this phone again.': {
    es: 'El acceso del teléfono caducó o fue revocado. Pide al operador que lo vincule de nuevo.',
    pt: 'O acesso do telefone expirou ou foi revogado. Peça ao operador que o pareie de novo.',
  },
  'Phone pairing is not available for this workspace yet.': {
    es: 'La vinculación de teléfonos aún no está disponible en este espacio de trabajo.',
    pt: 'O pareamento de telefones ainda não está disponível neste espaço de trabalho.',
  },
  'This camera changed. Close this dialog and refresh before editing again.': {
    es: 'Esta cámara ha cambiado. Cierra este diálogo y actualiza antes de volver a editar.',
    pt: 'Esta câmera mudou. Feche esta janela e atualize antes de editar de novo.',
  },
  'This camera is unavailable or you no longer have access.': {
    es: 'Esta cámara no está disponible o ya no tienes acceso.',
    pt: 'Esta câmera está indisponível ou você não tem mais acesso.',
  },
  'This creation request was already used. Refresh the camera list.': {
    es: 'Esta solicitud de creación ya se usó. Actualiza la lista de cámaras.',
    pt: 'Esta solicitação de criação já foi usada. Atualize a lista de câmeras.',
  },
  'Vistrel is not available for this workspace yet.': {
    es: 'Vistrel aún no está disponible en este espacio de trabajo.',
    pt: 'O Vistrel ainda não está disponível neste espaço de trabalho.',
  },
  'No footage was recorded at this time.': {
    es: 'No se grabó vídeo en este momento.',
    pt: 'Nenhum vídeo foi gravado neste momento.',
  },
  'Clock estimates overlap at this time. Select another interval.': {
    es: 'Las horas estimadas se solapan en este momento. Elige otro intervalo.',
    pt: 'Os horários estimados se sobrepõem neste momento. Escolha outro intervalo.',
  },
  'This footage has no reliable clock mapping.': {
    es: 'Este vídeo no tiene una hora fiable.',
    pt: 'Este vídeo não tem um horário confiável.',
  },
  'This time is before the recording.': {
    es: 'Esta hora es anterior a la grabación.',
    pt: 'Este horário é anterior à gravação.',
  },
  'This time is after the recording.': {
    es: 'Esta hora es posterior a la grabación.',
    pt: 'Este horário é posterior à gravação.',
  },
  'Footage for this time is not stored yet.': {
    es: 'El vídeo de este momento aún no está guardado.',
    pt: 'O vídeo deste momento ainda não foi salvo.',
  },
  'No completed footage is available yet.': {
    es: 'Aún no hay vídeo completo disponible.',
    pt: 'Ainda não há vídeo concluído disponível.',
  },
  Preparing: { es: 'Preparando', pt: 'Preparando' },
  Recording: { es: 'Grabando', pt: 'Gravando' },
  recordingChoice: { en: 'Recording', es: 'Grabación', pt: 'Gravação' },
  Recovering: { es: 'Recuperando', pt: 'Recuperando' },
  'Recorder status uncertain': { es: 'Estado del grabador incierto', pt: 'Situação do gravador incerta' },
  'Recording needs recovery': {
    es: 'La grabación debe recuperarse',
    pt: 'A gravação precisa ser recuperada',
  },
  Finishing: { es: 'Finalizando', pt: 'Finalizando' },
  'Finishing…': { es: 'Finalizando…', pt: 'Finalizando…' },
  'Upload pending': { es: 'Subida pendiente', pt: 'Envio pendente' },
  Recorded: { es: 'Grabado', pt: 'Gravado' },
  Interrupted: { es: 'Interrumpida', pt: 'Interrompida' },
  Expired: { es: 'Caducada', pt: 'Expirada' },
  'Status unavailable': { es: 'Estado no disponible', pt: 'Situação indisponível' },
  'No active recording': { es: 'Sin grabación activa', pt: 'Sem gravação ativa' },
  Watch: { es: 'Ver', pt: 'Assistir' },
  'Open in Cloud': { es: 'Abrir en Cloud', pt: 'Abrir no Cloud' },
  'Open Cloud': { es: 'Abrir Cloud', pt: 'Abrir o Cloud' },
  'Change checkpoint': { es: 'Cambiar punto de control', pt: 'Mudar ponto de controle' },
  'Assign checkpoint': { es: 'Asignar punto de control', pt: 'Atribuir ponto de controle' },
  'Remove from event': { es: 'Quitar del evento', pt: 'Remover do evento' },
  'Remove camera from this event?': {
    es: '¿Quitar la cámara de este evento?',
    pt: 'Remover a câmera deste evento?',
  },
  'Saved recordings keep their event and checkpoint in Cloud until their retention expires.': {
    es: 'Las grabaciones guardadas conservan su evento y punto de control en Cloud hasta que caduquen.',
    pt: 'As gravações salvas mantêm seu evento e ponto de controle no Cloud até expirarem.',
  },
  'Camera removed from event': { es: 'Cámara quitada del evento', pt: 'Câmera removida do evento' },
  'Camera added to event': { es: 'Cámara añadida al evento', pt: 'Câmera adicionada ao evento' },
  'Camera checkpoint updated': {
    es: 'Punto de control de la cámara actualizado',
    pt: 'Ponto de controle da câmera atualizado',
  },
  'Assign this camera to one checkpoint to watch and review its footage in this event. Pair the phone and start recording in Cloud.':
    {
      es: 'Asigna esta cámara a un punto de control para ver y revisar su vídeo en este evento. Vincula el teléfono e inicia la grabación en Cloud.',
      pt: 'Atribua esta câmera a um ponto de controle para ver e revisar seu vídeo neste evento. Pareie o telefone e inicie a gravação no Cloud.',
    },
  'Create a checkpoint and sync the event to Cloud first.': {
    es: 'Crea primero un punto de control y sincroniza el evento con Cloud.',
    pt: 'Primeiro crie um ponto de controle e sincronize o evento com o Cloud.',
  },
  'Safely recorded': { es: 'Grabado y guardado', pt: 'Gravado e salvo' },
  'Available footage': { es: 'Vídeos disponibles', pt: 'Vídeos disponíveis' },
  'Awaiting upload': { es: 'Pendiente de subir', pt: 'Aguardando envio' },
  'Loading video…': { es: 'Cargando vídeo…', pt: 'Carregando vídeo…' },
  Playing: { es: 'Reproduciendo', pt: 'Reproduzindo' },
  'Buffering…': { es: 'Cargando…', pt: 'Carregando…' },
  'End of recorded interval': { es: 'Fin del intervalo grabado', pt: 'Fim do intervalo gravado' },
  'Press play to watch': { es: 'Pulsa reproducir para ver', pt: 'Aperte reproduzir para assistir' },
  'No footage': { es: 'Sin vídeo', pt: 'Sem vídeo' },
  Replay: { es: 'Repetición', pt: 'Replay' },
  'Checkpoint video player': {
    es: 'Reproductor de vídeo del punto de control',
    pt: 'Reprodutor de vídeo do ponto de controle',
  },
  'Enter a valid UTC date and time.': {
    es: 'Introduce una fecha y hora UTC válidas.',
    pt: 'Informe uma data e hora UTC válidas.',
  },
  'End of this interval. Select the next footage or return to live.': {
    es: 'Fin de este intervalo. Elige el siguiente vídeo o vuelve al directo.',
    pt: 'Fim deste intervalo. Escolha o próximo vídeo ou volte à transmissão ao vivo.',
  },
  'Estimated video time · UTC': {
    es: 'Hora estimada del vídeo · UTC',
    pt: 'Horário estimado do vídeo · UTC',
  },
  'Pause video': { es: 'Pausar vídeo', pt: 'Pausar vídeo' },
  'Play video': { es: 'Reproducir vídeo', pt: 'Reproduzir vídeo' },
  'Rewind 15 seconds': { es: 'Retroceder 15 segundos', pt: 'Voltar 15 segundos' },
  'Latest footage': { es: 'Último vídeo', pt: 'Vídeo mais recente' },
  'Return to live': { es: 'Volver al directo', pt: 'Voltar à transmissão ao vivo' },
  'Next recorded interval': { es: 'Siguiente intervalo grabado', pt: 'Próximo intervalo gravado' },
  'Playback information': { es: 'Información de reproducción', pt: 'Informações de reprodução' },
  'Playback controls do not affect recording.': {
    es: 'Los controles de reproducción no afectan a la grabación.',
    pt: 'Os controles de reprodução não afetam a gravação.',
  },
  'Video times are recorder estimates. Capture-clock accuracy is not yet calibrated.': {
    es: 'Las horas del vídeo son estimaciones del grabador. La precisión de su reloj aún no está calibrada.',
    pt: 'Os horários do vídeo são estimativas do gravador. A precisão do relógio dele ainda não foi calibrada.',
  },
  'Jump to time · UTC': { es: 'Saltar a una hora · UTC', pt: 'Saltar para um horário · UTC' },
  'Go to time': { es: 'Ir a la hora', pt: 'Ir para o horário' },
  'Recorded intervals': { es: 'Intervalos grabados', pt: 'Intervalos gravados' },
  recordedGaps: { en: '{{count}} gap', es: '{{count}} hueco', pt: '{{count}} lacuna' },
  recordedGaps_plural: { en: '{{count}} gaps', es: '{{count}} huecos', pt: '{{count}} lacunas' },
  'Waiting for stored video. Keep the phone connected.': {
    es: 'Esperando vídeo guardado. Mantén el teléfono conectado.',
    pt: 'Aguardando vídeo salvo. Mantenha o telefone conectado.',
  },
  'Pair the phone and start recording in Cloud, or select a saved recording.': {
    es: 'Vincula el teléfono e inicia la grabación en Cloud, o elige una grabación guardada.',
    pt: 'Pareie o telefone e inicie a gravação no Cloud, ou escolha uma gravação salva.',
  },
  'End this recording?': { es: '¿Terminar esta grabación?', pt: 'Encerrar esta gravação?' },
  'End recording': { es: 'Terminar grabación', pt: 'Encerrar gravação' },
  'The phone will stop sending video and Cloud will finish saving the recording.': {
    es: 'El teléfono dejará de enviar vídeo y Cloud terminará de guardar la grabación.',
    pt: 'O telefone deixará de enviar vídeo e o Cloud terminará de salvar a gravação.',
  },
  'Camera actions': { es: 'Acciones de la cámara', pt: 'Ações da câmera' },
  'Loading camera…': { es: 'Cargando cámara…', pt: 'Carregando câmera…' },
  'Loading cameras…': { es: 'Cargando cámaras…', pt: 'Carregando câmeras…' },
  'Load older recordings': { es: 'Cargar grabaciones anteriores', pt: 'Carregar gravações anteriores' },
  'Race Videos': { es: 'Vídeos de carrera', pt: 'Vídeos da corrida' },
  Camera: { es: 'Cámara', pt: 'Câmera' },
  'Camera unavailable': { es: 'Cámara no disponible', pt: 'Câmera indisponível' },
  'Larger video': { es: 'Vídeo más grande', pt: 'Vídeo maior' },
  'Smaller video': { es: 'Vídeo más pequeño', pt: 'Vídeo menor' },
  'Minimize video': { es: 'Minimizar vídeo', pt: 'Minimizar vídeo' },
  'Expand video': { es: 'Expandir vídeo', pt: 'Expandir vídeo' },
  'Close video dock': { es: 'Cerrar panel de vídeo', pt: 'Fechar painel de vídeo' },
};
