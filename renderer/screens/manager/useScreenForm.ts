/*
 * Holds the input for a new screen and launches it through the `create` function it is given. The
 * typed values are resolved against the event on each render.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { EventScreenInput } from '../../domain/generated/records';
import {
  isComplete,
  NEW_SCREEN_FORM,
  newScreenInput,
  resolveForm,
  type EventLists,
  type ScreenForm,
} from './screenFormModel';

export type ScreenFormState = ReturnType<typeof useScreenForm>;

export function useScreenForm(event: EventLists, create: (screen: EventScreenInput) => Promise<boolean>) {
  const { t } = useTranslation();
  const [typed, setTyped] = useState(NEW_SCREEN_FORM);
  const [isLaunching, setIsLaunching] = useState(false);
  const { form, choices } = resolveForm(typed, event, t);

  async function launch(): Promise<void> {
    setIsLaunching(true);
    // Only a successful launch resets the form, and it keeps the type. After a refusal the input
    // stays for another try.
    if (await create(newScreenInput(form, new Date())))
      setTyped(({ type }) => ({ ...NEW_SCREEN_FORM, type }));
    setIsLaunching(false);
  }

  return {
    form,
    choices,
    // Merges into the resolved `form`, so its resolved values are stored too.
    change: (changes: Partial<ScreenForm>) => setTyped({ ...form, ...changes }),
    canLaunch: isComplete(form) && !isLaunching,
    launch,
  };
}
