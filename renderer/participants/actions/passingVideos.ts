/*
 * Offers menu entries that open a video at the moment of a passing. A context supplies the cameras
 * and the function that plays them, and the hook returns a function that builds the entries for a
 * given passing.
 */
import { createContext, useContext } from 'react';
import { useTranslation } from 'react-i18next';
import { parseTolerantDate } from '../../domain/formats/parseTolerantDate';
import type { Passing } from '../../domain/generated/records';
import type { ContextMenuOption } from '../../grids/panels/contextMenuOptions';

export interface PassingVideos {
  cameras: { id: string; name?: string | null; checkpointTokens: string[] }[];
  watch: (cameraId: string, moment: { utcMs: number; checkpointToken: string }) => void;
}

/**
 * Null is the default, so without a provider the menus simply have no video entries.
 */
export const PassingVideosContext = createContext<PassingVideos | null>(null);

/** Returns one entry for each camera that has filmed the passing's checkpoint. */
export function usePassingVideoMenu(): (passing: Passing) => ContextMenuOption[] {
  const { t } = useTranslation();
  const videos = useContext(PassingVideosContext);
  return ({ checkpoint_token: checkpointToken, timestamp }) => {
    // Passings store the venue's local time, but recordings use UTC.
    const utcMs = parseTolerantDate(timestamp)?.getTime();
    // The time is compared with undefined because 0 is a valid timestamp.
    if (!videos || !checkpointToken || utcMs === undefined) return [];
    const cameras = videos.cameras.filter((camera) => camera.checkpointTokens.includes(checkpointToken));
    // The camera name is added only if there are several to choose from.
    const entries = cameras.map(({ id, name }) => ({
      key: id,
      label: cameras.length > 1 ? `${t('Watch video')} · ${name}` : t('Watch video'),
      onClick: () => videos.watch(id, { utcMs, checkpointToken }),
    }));
    // The divider comes only with entries, so a menu without videos has no stray line.
    return entries.length > 0 ? [...entries, { type: 'divider', key: 'video-divider' }] : [];
  };
}
