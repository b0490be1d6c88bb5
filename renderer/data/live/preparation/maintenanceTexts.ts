/*
 * Supplies the title, detail and progress of maintenance notices from its own table in three
 * languages, without i18next. The kind from classifyMaintenancePhase and the raw phase together
 * select an entry, and the language code selects its translation. Statuses that are not
 * maintenance give null, which lets the caller fall back to its general texts.
 */
import type { EventMaintenanceStatus } from '../eventDataPreparation';
import { classifyMaintenancePhase, isEpochPhase, type MaintenanceNoticeKind } from './maintenanceStatus';

/**
 * The order matters, since describeMaintenanceNotice takes the pair apart by position.
 */
type Lines = [title: string, detail: string];

/**
 * The keys come from three sources. The two LOCAL keys are phases, the two epoch keys are chosen
 * by nameOfTexts, and the rest are the values of MaintenanceNoticeKind, so a kind can serve
 * directly as a key. A new kind therefore needs an entry here, or nameOfTexts no longer compiles.
 * The satisfies clause demands all three languages for each entry but keeps the exact keys for
 * keyof.
 */
const maintenanceStatusTexts = {
  LOCAL_FAILED: {
    en: ['Local processing needs attention', 'Readings are saved locally and pending processing.'],
    es: [
      'El procesamiento LOCAL requiere atención',
      'Las lecturas están guardadas localmente y pendientes de procesamiento.',
    ],
    pt: [
      'O processamento LOCAL requer atenção',
      'As leituras estão salvas localmente e aguardam processamento.',
    ],
  },
  LOCAL_FAILURE_NOT_DURABLE: {
    en: [
      'Local readings are not saved yet',
      'Keep TVK open. Local processing could not save these readings.',
    ],
    es: [
      'Hay lecturas LOCAL sin guardar',
      'Mantené TVK abierto. El procesamiento local no pudo guardar estas lecturas.',
    ],
    pt: [
      'Há leituras LOCAL ainda não salvas',
      'Mantenha o TVK aberto. O processamento local não conseguiu salvar estas leituras.',
    ],
  },
  epochPending: {
    en: ['Confirming cloud synchronization', 'Readings are saved while a confirmed cloud status is awaited.'],
    es: [
      'Confirmando la sincronización con cloud',
      'Las lecturas están guardadas mientras se espera un estado confirmado de cloud.',
    ],
    pt: [
      'Confirmando a sincronização com a nuvem',
      'As leituras estão salvas enquanto se aguarda um estado confirmado da nuvem.',
    ],
  },
  epochBlocked: {
    en: ['Readings need review', 'Readings are saved. Check cloud synchronization before continuing.'],
    es: [
      'Las lecturas requieren revisión',
      'Las lecturas están guardadas. Revisá la sincronización con cloud antes de continuar.',
    ],
    pt: [
      'As leituras precisam de revisão',
      'As leituras estão salvas. Verifique a sincronização com a nuvem antes de continuar.',
    ],
  },
  pending: {
    en: ['Waiting for cloud acceptance', 'The request is saved locally. Cloud has not accepted it yet.'],
    es: [
      'Esperando aceptación en cloud',
      'La solicitud está guardada localmente. Cloud todavía no la aceptó.',
    ],
    pt: [
      'Aguardando aceitação na nuvem',
      'A solicitação está salva localmente. A nuvem ainda não a aceitou.',
    ],
  },
  local: {
    en: [
      'Preparing local dashboards',
      'Cloud cleanup is complete. Local dashboards are still being prepared.',
    ],
    es: [
      'Preparando los paneles locales',
      'La limpieza en cloud terminó. Los paneles locales todavía se están preparando.',
    ],
    pt: [
      'Preparando os painéis locais',
      'A limpeza na nuvem foi concluída. Os painéis locais ainda estão sendo preparados.',
    ],
  },
  accepted: {
    en: ['Cloud request accepted', 'Cloud cleanup and dashboard preparation are still running.'],
    es: [
      'Solicitud aceptada en cloud',
      'La limpieza y la preparación de los paneles en cloud siguen en curso.',
    ],
    pt: [
      'Solicitação aceita na nuvem',
      'A limpeza e a preparação dos painéis na nuvem continuam em andamento.',
    ],
  },
  retrying: {
    en: [
      'Cloud synchronization retrying',
      'The request and pending readings are saved. Synchronization will retry automatically.',
    ],
    es: [
      'Reintentando la sincronización con cloud',
      'La solicitud y las lecturas pendientes están guardadas. La sincronización se reintentará automáticamente.',
    ],
    pt: [
      'Tentando sincronizar com a nuvem novamente',
      'A solicitação e as leituras pendentes estão salvas. A sincronização será tentada novamente automaticamente.',
    ],
  },
  blocked: {
    en: [
      'Maintenance needs attention',
      'The request and readings are saved. Check the cloud reset status before continuing.',
    ],
    es: [
      'El mantenimiento requiere atención',
      'La solicitud y las lecturas están guardadas. Revisá el estado del reset en cloud antes de continuar.',
    ],
    pt: [
      'A manutenção requer atenção',
      'A solicitação e as leituras estão salvas. Verifique o estado da redefinição na nuvem antes de continuar.',
    ],
  },
  complete: {
    en: ['Maintenance complete', 'Local and cloud cleanup and dashboards are ready.'],
    es: ['Mantenimiento completado', 'La limpieza y los paneles locales y en cloud están listos.'],
    pt: ['Manutenção concluída', 'A limpeza e os painéis locais e na nuvem estão prontos.'],
  },
} satisfies Record<string, Record<'en' | 'es' | 'pt', Lines>>;

/** Returns null if the status is not a maintenance request. */
export function describeMaintenanceNotice(status: EventMaintenanceStatus, language = 'en') {
  const kind = classifyMaintenancePhase(status);
  // This also covers a confirmed idle epoch, for which there is nothing left to tell.
  if (kind === null) return null;

  const name = nameOfTexts(kind, status.maintenance_phase);
  // Keeps the language and drops the region, with either separator: 'es-AR' gives 'es' and 'PT_br'
  // gives 'pt'.
  const code = language.toLowerCase().split(/[-_]/)[0];
  // Other languages, such as 'fr', get the English texts. The comparison also narrows the code to
  // a key of the table.
  const [title, detail] = maintenanceStatusTexts[name][code === 'es' || code === 'pt' ? code : 'en'];
  // Before completion there is no measure of the progress, so it is null rather than a guess.
  return { title, detail, progress: kind === 'complete' ? 100 : null };
}

/**
 * The return type is left out on purpose of the type check: TypeScript infers a predicate that
 * narrows the phase to these two literals, and nameOfTexts needs that to return the phase as a
 * key. Writing boolean here would break it.
 */
export const isLocalFailure = (phase: string | undefined) =>
  phase === 'LOCAL_FAILED' || phase === 'LOCAL_FAILURE_NOT_DURABLE';

function nameOfTexts(
  kind: MaintenanceNoticeKind,
  phase: string | undefined,
): keyof typeof maintenanceStatusTexts {
  // A local failure wins over the kind. A LOCAL_FAILED report with an error is classified as
  // retrying or blocked, yet it shows the text about local processing.
  if (isLocalFailure(phase)) return phase;
  if (!isEpochPhase(phase)) return kind;
  // In an epoch phase, kinds other than blocked share one text. An accepted or retrying epoch
  // therefore still reads as awaiting confirmation.
  return kind === 'blocked' ? 'epochBlocked' : 'epochPending';
}
