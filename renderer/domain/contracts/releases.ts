/*
 * Downloads a list of GitHub releases and picks from it the update to offer or the notes of the
 * installed version. The list is treated as unchecked data: eligibleReleases drops entries that
 * are not final releases, and the two select functions compare what remains by parsed version.
 * Links are built from the channel and the tag, and an installer counts only if its listed address
 * equals the built one. The selection does no network access, so it can run on any list that
 * fetchReleaseList has returned.
 */
import { readLimitedText } from '../formats/limitedText';

export interface UpdateChannel {
  releasesUrl: string;
  apiUrl: string;
}

export interface InstalledReleaseInfo {
  version: string;
  notes: string;
  releaseUrl: string;
}

export interface ReleaseInfo extends InstalledReleaseInfo {
  assetName: string;
  downloadUrl: string;
}

export const INSTALLER_TARGETS = ['win32-x64', 'darwin-x64', 'darwin-arm64'] as const;
export type InstallerTarget = (typeof INSTALLER_TARGETS)[number];

export const MAX_RELEASE_LIST_BYTES = 5 * 1024 * 1024;
const CHECK_TIMEOUT_MS = 15_000;
/**
 * Longer notes are cut off at this many characters, not rejected.
 */
const MAX_NOTES_LENGTH = 20_000;

interface ParsedReleaseTag {
  parts: number[];
  prerelease: boolean;
  candidateNumber: number | null;
  version: string;
}

/**
 * Accepts an optional "v" and three numbers without leading zeros, so "1.01.0" is refused. The
 * first group is the version without the "v", including any prerelease or build suffix.
 */
const TAG = /^v?((0|[1-9]\d*)\.(0|[1-9]\d*)\.(0|[1-9]\d*)(-[A-Za-z\d.-]+)?(?:\+[A-Za-z\d.-]+)?)$/;

/**
 * Only a suffix of the form "-rc.3" yields a candidate number. Another suffix, such as "-beta.1",
 * still marks a prerelease but leaves the number null.
 */
function parseReleaseTag(tag: unknown): ParsedReleaseTag | null {
  const [, version, major, minor, patch, prerelease] = TAG.exec(typeof tag === 'string' ? tag : '') ?? [];
  const candidate = /^-rc\.(0|[1-9]\d*)$/.exec(prerelease ?? '')?.[1];
  const parts = [major, minor, patch].map(Number);
  const candidateNumber = candidate === undefined ? null : Number(candidate);
  // Without a match, the version is undefined. Numbers beyond the safe integer range are refused,
  // because they could not be compared exactly.
  if (!version || ![...parts, candidateNumber ?? 0].every(Number.isSafeInteger)) return null;
  return { parts, prerelease: prerelease !== undefined, candidateNumber, version };
}

/**
 * A negative result means that `a` is older. The first differing number decides, so 1.10.0 is
 * newer than 1.9.0. With equal numbers, a final release beats a prerelease, and two prereleases
 * count as equal unless both have a candidate number. Build suffixes play no part.
 */
function compareReleaseTags(a: ParsedReleaseTag, b: ParsedReleaseTag): number {
  const difference = a.parts.map((part, index) => part - b.parts[index]!).find((each) => each !== 0);
  if (difference) return difference;
  if (a.prerelease !== b.prerelease) return a.prerelease ? -1 : 1;
  return a.candidateNumber === null || b.candidateNumber === null ? 0 : a.candidateNumber - b.candidateNumber;
}

/**
 * Increments the last of the three numbers: "1.1.8" becomes "1.1.9". Returns null if the version does not begin with
 * three numbers.
 */
export function nextPatchVersion(version: string): string | null {
  // The pattern is open at the end, so a suffix is dropped: "1.2.3-rc.1" becomes "1.2.4".
  const [, major, minor, patch] = /^(\d+)\.(\d+)\.(\d+)/.exec(version) ?? [];
  return patch === undefined ? null : `${major}.${minor}.${Number(patch) + 1}`;
}

/**
 * Returns null for an unknown target. The link keeps the tag as written, while the file name omits
 * the "v": for "v1.2.0" on darwin-arm64 the name ends in "1.2.0-arm64.dmg".
 */
export function installerOf(tag: string, target: string, { releasesUrl }: UpdateChannel) {
  if (!INSTALLER_TARGETS.some((known) => known === target)) return null;
  const version = tag.replace(/^v/, '');
  const assetName =
    target === 'win32-x64'
      ? `TAVIK-Korvel-Setup-${version}.exe`
      : `TAVIK-Korvel-${version}-${target.split('-')[1]}.dmg`;
  return {
    assetName,
    downloadUrl: `${releasesUrl}/releases/download/${encodeURIComponent(tag)}/${encodeURIComponent(assetName)}`,
  };
}

type Fields = Record<string, unknown>;

function eligibleReleases(list: unknown, { releasesUrl }: UpdateChannel) {
  if (!Array.isArray(list)) throw new Error('Invalid GitHub release list');
  return (list as (Fields | null)[]).flatMap((entry) => {
    const parsed = parseReleaseTag(entry?.tag_name);
    // Both flags must be exactly false, so an entry that lacks one is dropped. Null entries end
    // here too, since they have no tag to parse.
    if (!parsed || parsed.prerelease || entry?.draft !== false || entry.prerelease !== false) return [];
    const tag = String(entry.tag_name);
    const info: InstalledReleaseInfo = {
      version: parsed.version,
      notes: typeof entry.body === 'string' ? entry.body.slice(0, MAX_NOTES_LENGTH) : '',
      releaseUrl: `${releasesUrl}/releases/tag/${encodeURIComponent(tag)}`,
    };
    return {
      tag,
      parsed,
      info,
      assets: (Array.isArray(entry.assets) ? entry.assets : []) as (Fields | null)[],
    };
  });
}

/**
 * Returns the newest release that is newer than `currentVersion`, or the newest of all if `currentVersion` is null.
 * Ignores releases whose installer is not stored in the repository itself.
 */
export function selectNewestRelease(
  list: unknown,
  currentVersion: string | null,
  target: string,
  channel: UpdateChannel,
): ReleaseInfo | null {
  const releases = eligibleReleases(list, channel);
  // Holds the version that a release must exceed. It starts at the current version, or without a
  // lower bound if that is null, and rises with each match.
  let newest = parseReleaseTag(currentVersion);
  // An unreadable current version gives no basis for comparison, so nothing is offered.
  if (currentVersion !== null && !newest) return null;

  let best: ReleaseInfo | null = null;
  for (const { tag, parsed, info, assets } of releases) {
    const installer = installerOf(tag, target, channel);
    if (!installer || (newest && compareReleaseTags(parsed, newest) <= 0)) continue;
    const isInstaller = (asset: Fields | null) =>
      asset?.name === installer.assetName &&
      asset.state === 'uploaded' &&
      Number(asset.size) > 0 &&
      asset.browser_download_url === installer.downloadUrl;
    if (!assets.some(isInstaller)) continue;
    // Raised only after the installer was found. If it were raised earlier, a newer release
    // without an installer would hide an older usable one.
    newest = parsed;
    best = { ...info, ...installer };
  }
  return best;
}

export function selectInstalledRelease(
  list: unknown,
  currentVersion: string,
  channel: UpdateChannel,
): InstalledReleaseInfo | null {
  const current = parseReleaseTag(currentVersion);
  // Takes the first entry of equal version and does not look at its files. A prerelease finds no
  // match, because eligibleReleases has removed all prereleases.
  const same = eligibleReleases(list, channel).find(
    ({ parsed }) => current && compareReleaseTags(parsed, current) === 0,
  );
  return same?.info ?? null;
}

/** Fails if the response is too large, too slow or redirected. */
export async function fetchReleaseList(
  send: typeof fetch,
  { apiUrl }: UpdateChannel,
  { headers, signal }: { headers?: Record<string, string>; signal?: AbortSignal } = {},
): Promise<unknown[]> {
  const response = await send(apiUrl, {
    headers: { Accept: 'application/vnd.github+json', 'X-GitHub-Api-Version': '2022-11-28', ...headers },
    credentials: 'omit',
    referrerPolicy: 'no-referrer',
    redirect: 'error',
    cache: 'no-store',
    signal: AbortSignal.any([AbortSignal.timeout(CHECK_TIMEOUT_MS), ...(signal ? [signal] : [])]),
  });
  if (response.status !== 200) throw new Error(`GitHub releases returned HTTP ${response.status}`);
  const text = await readLimitedText(response, MAX_RELEASE_LIST_BYTES);
  if (text === null) throw new Error('GitHub release metadata exceeds size limit');
  const list: unknown = JSON.parse(text);
  if (!Array.isArray(list)) throw new Error('Invalid GitHub release list');
  return list as unknown[];
}
