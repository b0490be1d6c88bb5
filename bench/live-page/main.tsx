/*
 * Runs the live data path of the application in a page without a server and measures how fast
 * readings appear. An Apollo link answers the queries from prepared texts and keeps the passings
 * subscription open for `feed`. Batches can also bypass the link and go straight into the passings
 * store, which `timeBatches` uses to time parsing, storing and rendering. The driving script calls
 * the functions on `window.benchPage`; `show` has to come first, because only a mounted screen
 * subscribes and renders.
 */
import { ApolloClient, ApolloLink, InMemoryCache, Observable } from '@apollo/client';
import { ApolloProvider } from '@apollo/client/react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { AppConfigurationProvider } from '../../renderer/data/AppConfigurationProvider';
import { PassingsProvider, usePassingsScope } from '../../renderer/data/event/PassingsProvider';
import { PASSINGS_DELAY_MS, useRaceResults } from '../../renderer/data/event/raceResults';
import type { Passing } from '../../renderer/domain/generated/records';
import { getPassingsStore, ingestLivePassings } from '../../renderer/domain/stores/passingsStore';
import { loadScreenTexts, startTranslations } from '../../renderer/shell/i18n/startTranslations';
import { SubscriptionsWithNotices } from '../../renderer/shell/passing-notices/SubscriptionsWithNotices';
import { ColorModeProvider } from '../../renderer/ui/theme/ColorModeProvider';
import { ToastProvider } from '../../renderer/ui/toasts/ToastProvider';
import { EVENT, nextReadings, participants, race, RACE, segments } from './readings';

const notifications = { valid_passings: true };
const answers: Record<string, object> = {
  GetEventConfiguration: { getEventConfiguration: { event_token: EVENT, races: [race], notifications } },
  GetPassingsFeed: { getPassingsFeed: [] },
  GetParticipantsList: { getParticipantsList: participants },
  GetRaceInfo: { getRaceInfo: race },
  GetSegmentsByRaceList: { getSegmentsByRaceList: segments },
};
/**
 * Kept as texts and parsed for each request, so every answer consists of new objects, as it would
 * from a server.
 */
const answerTexts = new Map(Object.entries(answers).map(([name, data]) => [name, JSON.stringify({ data })]));

/**
 * Does nothing until the page subscribes to `PassingsAdded`; messages delivered before that are
 * lost.
 */
let deliver: (message: string) => void = () => undefined;

const link = new ApolloLink(
  ({ operationName = '' }) =>
    new Observable((observer) => {
      const answer = answerTexts.get(operationName);
      if (operationName === 'PassingsAdded')
        deliver = (message) => observer.next(JSON.parse(message) as ApolloLink.Result);
      // An operation without a prepared answer stays open. The subscription relies on this,
      // because completing it would end the live feed.
      if (!answer) return;
      observer.next(JSON.parse(answer) as ApolloLink.Result);
      observer.complete();
    }),
);
const client = new ApolloClient({ cache: new InMemoryCache(), link });

/** Reads passings as a live screen does: the counts with every batch, the list a few times per second. */
function Dashboard() {
  const { passings, eventSummary } = usePassingsScope(null, { delayMs: PASSINGS_DELAY_MS });
  return `${eventSummary.totalPassings} passings, the latest of ${passings[0]?.lastname}`;
}

function Leaders() {
  const { results } = useRaceResults(RACE);
  return (
    <ol>
      {results.slice(0, 20).map((row) => (
        <li key={row.participant_token}>
          {row.rankings.global_rank} {row.lastname} {row.race_time_millis}
        </li>
      ))}
    </ol>
  );
}

startTranslations();
void loadScreenTexts();
const root = createRoot(document.getElementById('root')!);

function show(screen: 'dashboard' | 'leaders'): void {
  // The screen is in the DOM when `show` returns. Only the innermost component differs between the
  // screens, so the providers around it stay mounted on a switch.
  flushSync(() =>
    root.render(
      <ApolloProvider client={client}>
        <AppConfigurationProvider company_api_token="" event_token={EVENT}>
          <ColorModeProvider>
            <ToastProvider>
              <SubscriptionsWithNotices event_token={EVENT}>
                <PassingsProvider event_token={EVENT}>
                  {screen === 'dashboard' ? <Dashboard /> : <Leaders />}
                </PassingsProvider>
              </SubscriptionsWithNotices>
            </ToastProvider>
          </ColorModeProvider>
        </AppConfigurationProvider>
      </ApolloProvider>,
    ),
  );
}

/** In milliseconds, from the message until the page shows it. The store contains `held` passings before each batch. */
function timeBatches(held: number, rounds: number): number[] {
  const store = getPassingsStore(EVENT);
  store.clear();
  store.prependPassings(nextReadings(held));
  return Array.from({ length: rounds }, () => {
    // The readings are generated and serialized before the clock starts. Parsing counts, because a
    // live message has to be parsed too.
    const message = JSON.stringify(nextReadings(250));
    const start = performance.now();
    // `flushSync` makes React render the resulting updates before the clock stops, instead of at
    // some later time.
    flushSync(() => ingestLivePassings(EVENT, JSON.parse(message) as Passing[]));
    const duration = performance.now() - start;
    // Cuts the store back to `held` passings outside the measured time. With 10,000 held, each
    // batch of 250 starts from 10,000 again instead of from a growing store.
    if (store.getRetainedPassingsCount() > held)
      store.replacePassings(store.getPassingsByScope().slice(0, held));
    return duration;
  });
}

/** Ten messages per second, as at a busy finish line. */
function feed(seconds: number, readingsPerSecond: number): Promise<void> {
  return new Promise((resolve) => {
    // For 5 seconds at 500 readings per second, 50 messages with 50 readings each go out, the
    // first after 100 ms. The rate should be a multiple of ten, so that each message has a whole
    // number of readings.
    let messagesLeft = seconds * 10;
    const timer = setInterval(() => {
      const passings = nextReadings(readingsPerSecond / 10);
      deliver(JSON.stringify({ data: { passingsAdded: { count: passings.length, passings } } }));
      messagesLeft -= 1;
      // Checked after sending, so at least one message goes out even for 0 seconds. The promise
      // resolves right after the last message, without waiting for the page to show it.
      if (messagesLeft > 0) return;
      clearInterval(timer);
      resolve();
    }, 100);
  });
}

/** Parses the records from JSON, so that they take as much memory as live records. */
function fillStore(): void {
  ingestLivePassings(EVENT, JSON.parse(JSON.stringify(nextReadings(50_000))) as Passing[]);
}

const benchPage = { show, timeBatches, fillStore, feed };
/**
 * Derived from the object, so the type of the functions follows every change to them.
 */
export type BenchPage = typeof benchPage;
Object.assign(window, { benchPage });
