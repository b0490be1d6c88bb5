/*
 * Lists, shows, stores and deletes the screens of an event. Both mutations write to the store
 * first and then announce that the screens field has changed, so the announcement follows the new
 * state. Viewing a screen is delegated to requestScreenView, which also receives the version the
 * client already has.
 */
import type { Resolvers } from '../generated/resolvers';
import { announceConfiguration } from '../messages/announcements';
import { requestScreenView } from '../readmodels/requestScreenView';
import { newToken } from '../storage/timingDatabase';
import { eventOf } from './backendContext';

export const screenResolvers: Resolvers = {
  Query: {
    getEventScreens: (_root, { event_token }, context) =>
      [...eventOf(context, event_token).screens.values()].map((screen) => ({
        ...screen,
        is_too_large_for_cloud: context.backend.cloudScreens.isTooLarge(event_token, screen.screen_token),
      })),
    // An unknown screen token gives null instead of an error, for example after the screen has
    // been deleted.
    getScreenView: (_root, { event_token, screen_token, known_version }, context) => {
      const store = eventOf(context, event_token);
      const screen = store.screens.get(screen_token);
      return screen ? requestScreenView(context.backend.readModels, store, screen, known_version) : null;
    },
  },
  Mutation: {
    newEventScreen: (_root, { event_token, screen }, context) => {
      const store = eventOf(context, event_token);
      // This also replaces an existing screen: a token that is sent is kept, while a missing or
      // empty one gets a new token.
      const stored = { ...screen, screen_token: screen.screen_token || newToken() };
      store.save({ put: { screens: [stored] } });
      announceConfiguration(context.backend, store, { fields: ['screens'] });
      return stored;
    },
    deleteEventScreen: (_root, { event_token, screen_token }, context) => {
      const store = eventOf(context, event_token);
      store.save({ remove: { screens: [screen_token] } });
      announceConfiguration(context.backend, store, { fields: ['screens'] });
      return 'SUCCESS';
    },
  },
};
