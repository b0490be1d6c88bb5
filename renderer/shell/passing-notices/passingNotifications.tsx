/*
 * Turns incoming passings into toasts, with at most three of them open at a time. Passings that
 * the settings approve are counted in the performance metrics and then wait in a queue, from which
 * each closing toast pulls the next notice. Queue, toast count and settings are refs, so the
 * returned callback keeps one identity and a change to them causes no render.
 */
import { useCallback, useLayoutEffect, useRef } from 'react';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import type { Passing } from '../../domain/generated/records';
import { recordPerfMetric } from '../../domain/stores/rendererPerformance';
import { addToast } from '../../ui/toasts/addToast';
import { PassingBatchSummary, PassingNotice } from './PassingNotice';
import { notificationReason, takeNextNotice, type QueuedPassing } from './passingNotificationRules';

const MAX_TOASTS = 3;
const PASSING_MS = 1200;
const SUMMARY_MS = 1800;

export function useShowPassingNotification(): (passings: Passing | readonly Passing[]) => void {
  const { eventConfig } = useAppConfiguration();
  const settings = useRef(eventConfig);
  // Runs after every render, so the callback below, which is created once, still reads the newest
  // settings.
  useLayoutEffect(() => {
    settings.current = eventConfig;
  });

  const queue = useRef<QueuedPassing[]>([]);
  const toastCount = useRef(0);

  return useCallback((passings) => {
    function showWaiting(): void {
      // With two toasts open and several notices waiting, the loop adds one and stops at three;
      // the rest wait for onExited.
      while (toastCount.current < MAX_TOASTS && queue.current.length > 0) {
        const shown = takeNextNotice(queue.current, Date.now());
        toastCount.current += 1;
        addToast(
          shown.length > 1 ? <PassingBatchSummary passings={shown} /> : <PassingNotice passing={shown[0]!} />,
          {
            variant: 'default',
            hideIconVariant: true,
            anchorOrigin: { vertical: 'bottom', horizontal: 'right' },
            autoHideDuration: shown.length > 1 ? SUMMARY_MS : PASSING_MS,
            // The slot must be freed before the queue is looked at again, or the loop would still
            // see a full screen.
            onExited: () => {
              toastCount.current = Math.max(0, toastCount.current - 1);
              showWaiting();
            },
          },
        );
      }
    }

    const arrivedAt = Date.now();
    const wanted = selectWanted(Array.isArray(passings) ? passings : [passings], settings.current);
    for (const passing of wanted) queue.current.push({ passing, arrivedAt });
    showWaiting();
  }, []);
}

function selectWanted(
  passings: readonly Passing[],
  settings: Parameters<typeof notificationReason>[1],
): Passing[] {
  const countOfReason = new Map<string, number>();
  const wanted = passings.filter((passing) => {
    const reason = notificationReason(passing, settings);
    countOfReason.set(reason, (countOfReason.get(reason) ?? 0) + 1);
    return reason.startsWith('approved.');
  });

  recordPassingNotificationMetric({
    key: 'showPassingNotification',
    inputSize: passings.length,
    outputSize: wanted.length,
  });
  // Three passings with one approved reason record input 3 and output 3; two with a rejected
  // reason record input 2 and output 0.
  for (const [reason, count] of countOfReason) {
    const outputSize = reason.startsWith('approved.') ? count : 0;
    recordPassingNotificationMetric({ key: reason, inputSize: count, outputSize });
  }
  return wanted;
}

function recordPassingNotificationMetric({
  key,
  inputSize = 0,
  outputSize = 0,
}: {
  key: string;
  inputSize?: number;
  outputSize?: number;
}): void {
  recordPerfMetric({ group: 'passingNotification', key, durationMs: 0, inputSize, outputSize });
}
