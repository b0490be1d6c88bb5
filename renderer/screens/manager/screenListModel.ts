/*
 * Turns a launched screen, the event's races and checkpoints, and the state of the screens server
 * into plain strings for display. The server helpers split the network addresses into one main
 * base URL and the rest, and both give an empty result while the server is not running. The launch
 * text is assembled from links that the caller has already worked out, so nothing here fetches
 * data or holds state.
 */
import type { ScreensServerInfo } from '../../../main/bridge/records';
import type { EventScreen } from '../../domain/generated/records';
import { isKioskScreenType, SCREEN_COLUMN_OPTIONS } from '../../domain/contracts/screenOptions';
import { tokensOf } from '../screenEntry';
import { raceName, screenName, type Translate } from '../screenNames';
import { checkpointName, PODIUM_SCOPE_LABELS, type EventLists } from './screenFormModel';

export function serverBaseOf(info: ScreensServerInfo | null): string {
  if (!info?.running) return '';
  // `||` also skips empty strings, so the order is first network address, local address, then
  // localhost with the port. Trailing slashes are cut so that a path starting with a slash can be
  // appended without doubling it.
  const base = info.lanUrls[0] || info.localUrl || (info.port ? `http://localhost:${info.port}` : '');
  return base.replace(/\/+$/, '');
}

/** A display can only reach the URL for its own network. */
export const otherServerBasesOf = (info: ScreensServerInfo | null): string[] =>
  info?.running ? info.lanUrls.slice(1) : [];

export function optionLabelsOf(screen: EventScreen, event: EventLists, t: Translate): string[] {
  const { visible_rows, top_limit } = screen;
  const rows = typeof visible_rows === 'number' ? [t('Rows {{count}}', { count: visible_rows })] : [];
  // The race name is added only if the screen covers more than one race. With two race tokens, the
  // label "Finish" for the race "10K" becomes "10K - Finish"; with one token it stays "Finish".
  const inRace = (race: string | null | undefined, label: string) =>
    race && tokensOf(screen.race_tokens).length > 1 ? `${raceName(race, event.races)} - ${label}` : label;

  switch (screen.screen_type) {
    case 'last-arrivals':
      return rows;
    case 'podiums': {
      const scopes = (screen.podium_types ?? []).flatMap(({ race_token, podium_type }) => {
        // A scope without an entry leaves `label` undefined, and the raw `podium_type` is shown
        // instead.
        const [, label] = Object.entries(PODIUM_SCOPE_LABELS).find(([scope]) => scope === podium_type) ?? [];
        return podium_type ? inRace(race_token, label ? t(label) : podium_type) : [];
      });
      // A limit of 0 counts as no limit here, whereas a row count of 0 still gets its label above.
      return top_limit ? [...scopes, t('Top {{count}}', { count: top_limit })] : scopes;
    }
    case 'checkpoint-info':
      return rows.concat(
        (screen.checkpoint_tokens ?? []).flatMap(({ race_token, checkpoint_token }) =>
          checkpoint_token ? inRace(race_token, checkpointName(checkpoint_token, event)) : [],
        ),
      );
    case 'bib-check':
      // Labels keep the order of the stored fields, and a field without a matching option appears
      // under its raw value.
      return (screen.kiosk_fields ?? []).map((field) => {
        const option = SCREEN_COLUMN_OPTIONS.find(({ value }) => value === field);
        return option ? t(option.label) : field;
      });
    case 'race-check':
      return [t('Results and rankings')];
    default:
      return [];
  }
}

export interface ScreenLinks {
  lanUrl: string;
  /** The link for the local network, or the reason why there is no link. */
  lanText: string;
  /** Empty if the cloud link is switched off. */
  cloudUrl: string;
}

export const accessCodeLine = (screen: EventScreen, t: Translate) =>
  `${t('Access code')}: ${screen.access_code ?? ''}`;

export function launchDetails(screen: EventScreen, { lanText, cloudUrl }: ScreenLinks, t: Translate): string {
  const kind = isKioskScreenType(screen.screen_type) ? t('Kiosk') : t('Screen');
  // An empty link is filtered out, so the text has no blank line.
  return [`${kind}: ${screenName(screen, t)}`, lanText, cloudUrl, accessCodeLine(screen, t)]
    .filter(Boolean)
    .join('\n');
}
