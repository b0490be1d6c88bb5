import useMediaQuery from '@mui/material/useMediaQuery';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import type { PodiumsView } from '../../domain/results/screenViews';
import type { ScreenEntryProps } from '../screenEntry';
import { PODIUM_ROTATION_MIN_MS, podiumGroups, rotatedRaces, turnPage } from './podiumsModel';

/** A page stays on screen until its lists have scrolled to the end. */
export function usePodiumPages({ screenConfig, snapshotView }: ScreenEntryProps<PodiumsView>, size: number) {
  const groups = useMemo(
    () => podiumGroups(screenConfig, snapshotView, size),
    [screenConfig, snapshotView, size],
  );
  const races = rotatedRaces(screenConfig);
  const perPage = useMediaQuery('(min-width: 1100px) and (orientation: landscape)', { noSsr: true }) ? 2 : 1;
  const [position, setPosition] = useState({ race: 0, page: 0 });
  const [scrollTimes, setScrollTimes] = useState<Record<string, number>>({});

  const raceCount = races.length;
  const race = position.race < raceCount ? position.race : 0;
  const raceGroups = groups.filter(({ pairRace }) => pairRace === races[race]);
  const pageCount = Math.max(1, Math.ceil(raceGroups.length / perPage));
  const page = position.page < pageCount ? position.page : 0;
  if (race !== position.race || page !== position.page) setPosition({ race, page });
  const shown = raceGroups.slice(page * perPage, (page + 1) * perPage);
  const wait = Math.max(PODIUM_ROTATION_MIN_MS, ...shown.map(({ id }) => scrollTimes[id] ?? 0));

  const turn = useCallback(
    (step: 1 | -1) => setPosition(turnPage({ race, page }, step, pageCount, raceCount)),
    [race, page, pageCount, raceCount],
  );
  useEffect(() => {
    const timer = setTimeout(() => turn(1), wait);
    return () => clearTimeout(timer);
  }, [turn, wait]);

  const onScrollMeta = useCallback(
    (id: string, millis: number) =>
      setScrollTimes((times) => (times[id] === millis ? times : { ...times, [id]: millis })),
    [],
  );
  const pageKey = `${race}:${page}:${perPage}`;
  return { raceToken: races[race], shown, pageKey, hasGroups: groups.length > 0, turn, onScrollMeta };
}

/** A low-resolution screen has room for one podium at a time. */
export function useLowResPodium({ screenConfig, snapshotView }: ScreenEntryProps<PodiumsView>, size: number) {
  const groups = useMemo(
    () => podiumGroups(screenConfig, snapshotView, size),
    [screenConfig, snapshotView, size],
  );
  const [position, setPosition] = useState(0);
  const [scrollTime, onScrollMeta] = useState(0);
  const count = groups.length;
  const index = position < count ? position : 0;
  if (index !== position) setPosition(index);

  const turn = useCallback(
    (step: 1 | -1) => setPosition(count > 1 ? (index + step + count) % count : 0),
    [index, count],
  );

  const shownAt = useRef(0);
  const rotates = count > 1;
  useEffect(() => void (shownAt.current = performance.now()), [index, rotates]);
  useEffect(() => {
    if (!rotates) return;
    // New data restarts the timer. The total time is limited, so that the rotation continues even if new data arrives
    // all the time.
    const wait = Math.max(PODIUM_ROTATION_MIN_MS, scrollTime);
    const timer = setTimeout(() => turn(1), Math.min(wait, shownAt.current + 2 * wait - performance.now()));
    return () => clearTimeout(timer);
  }, [groups, rotates, scrollTime, turn]);

  return { group: groups[index], turn, onScrollMeta };
}
