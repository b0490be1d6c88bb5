/*
 * Finds and stores the place that the map starts from, for the event or for a single race.
 * `saveMapLocation` handles typed text, and `locateRoute` derives a location from a route. Each
 * looks up the place first, stores what is needed, and then updates the designer's state. Requests
 * take time, so these updates go through `forRace` and are dropped if another race has been
 * selected meanwhile.
 */
import { useMutation } from '@apollo/client/react';
import type L from 'leaflet';
import { useEffect, useState } from 'react';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import {
  GetEventConfigurationDocument,
  GetRaceInfoDocument,
  GetRacesListDocument,
  SaveRaceDocument,
} from '../../data/generated/graphql';
import { isSaved, succeeds } from '../../data/mutationResults';
import { useSaveEventConfiguration } from '../../data/useSaveEventConfiguration';
import { routeBoundsCenter, type Route } from '../../domain/course/route';
import { DEFAULT_MAP_VIEW } from '../../ui/map/mapView';
import { showInfoToast, showSuccessToast } from '../../ui/toasts/toasts';
import type { CourseDraft } from './courseDraft';
import { toGeoPoint } from './courseSave';
import {
  clearRoute,
  forRace,
  lacksRaceLocation,
  updateState,
  setRaceLocation,
  suggestRaceLocation,
} from './designerState';
import { reversePlace, searchPlace, type PlaceResult } from './places';
import type { Designer } from './useCourseDesigner';

const NOT_SAVED =
  'The location could not be saved right now. Try again in a moment or enter "latitude, longitude".';

export type MapLocation = ReturnType<typeof useMapLocation>;

export function useMapLocation({ event_token, state, apply }: Designer, map: L.Map | null) {
  const { raceToken, draft } = state;
  const eventLocation = useAppConfiguration().eventConfig?.location?.trim() ?? '';
  const eventPlace = usePlaceOf(eventLocation);
  const saveEvent = useSaveEventConfiguration().save;
  const [saveRace] = useMutation(SaveRaceDocument, {
    refetchQueries: [GetRacesListDocument, GetRaceInfoDocument, GetEventConfigurationDocument],
  });

  async function saveRaceLocation(place: PlaceResult): Promise<void> {
    // The race stores the zoom that the operator currently sees. The default applies only while
    // there is no map.
    const zoom = map?.getZoom() ?? DEFAULT_MAP_VIEW.zoom;
    const race = {
      course: { default_location: place.label, default_center: toGeoPoint(place.point), default_zoom: zoom },
    };
    const variables = {
      event_token,
      race_token: raceToken,
      race,
      generate_segments: false,
      generate_results_views: false,
    };
    // The draft changes only after the backend has accepted the location. The error also keeps
    // `saveMapLocation` from closing the dialog.
    if (!(await succeeds(saveRace({ variables }), 'saveRace', isSaved))) throw new Error(NOT_SAVED);

    apply(
      forRace(
        raceToken,
        setRaceLocation({ defaultLocation: place.label, defaultCenter: place.point, defaultZoom: zoom }),
      ),
    );
    // `draft` is still the one from the render that started the save, so this compares the new
    // place with the previous location, even though the step above has already been applied.
    // Saving the same place again keeps the route, while a different place clears it.
    if (draft.routePoints.length > 0 && !isAt(draft, place)) {
      apply(forRace(raceToken, clearRoute));
      showInfoToast('The current course draft was cleared after changing the race location.');
    }
    showSuccessToast('Race map location saved');
  }

  /** Throws an error with a message for the operator. */
  async function saveMapLocation(text: string): Promise<void> {
    // Empty or unknown text throws here, before the map moves or anything is stored.
    const place = await searchPlace(text);
    map?.setView(place.point, map.getZoom(), { animate: false });
    // The open race dialog decides the target. Otherwise the text is saved as the event's
    // location, and only its label is stored.
    if (state.isRaceLocationOpen) await saveRaceLocation(place);
    else if (await saveEvent(event_token, { location: place.label }))
      showSuccessToast('Event location saved');
    else throw new Error(NOT_SAVED);
    // Closes the race dialog and sets `engaged`, which stops the automatic question for the
    // event's location.
    apply(forRace(raceToken, updateState({ engaged: true, isRaceLocationOpen: false })));
  }

  /** Sets the location of the event or race from the route, unless it already has a location. */
  async function locateRoute(route: Route): Promise<void> {
    const defaultCenter = routeBoundsCenter(route);
    // Stops if the route has no center, or if event and race are both located. If only one of them
    // lacks a location, the work continues for that one, since `suggestRaceLocation` leaves a
    // located race unchanged.
    if (!defaultCenter || (eventLocation && !lacksRaceLocation(draft))) return;

    // A failed name lookup is tolerated. The race still receives the route's center and the
    // default zoom, just without a name.
    const place = await reversePlace(defaultCenter).catch(() => null);
    // An event that already has a location is not overwritten, and the found name is used for the
    // race alone. Otherwise the name is used only if saving it for the event succeeded.
    const isNamed = place && (eventLocation || (await saveEvent(event_token, { location: place.label })));
    const name = isNamed ? { defaultLocation: place.label } : {};
    apply(
      forRace(raceToken, suggestRaceLocation({ ...name, defaultCenter, defaultZoom: DEFAULT_MAP_VIEW.zoom })),
    );
  }

  // For example, a route with one point, no race center and no event location opens the dialog,
  // but only until the operator's first action.
  const asksForEvent =
    draft.routePoints.length < 2 && !draft.defaultCenter && !eventLocation && !state.engaged;
  return {
    eventLocation,
    eventPlace,
    isDialogOpen: state.isRaceLocationOpen || asksForEvent,
    saveMapLocation,
    locateRoute,
  };
}

/**
 * Names are compared without regard to case, coordinates exactly. A race without a center never
 * matches.
 */
function isAt({ defaultLocation, defaultCenter }: CourseDraft, { label, point }: PlaceResult): boolean {
  const hasLabel = defaultLocation.trim().toLowerCase() === label.toLowerCase();
  return hasLabel && defaultCenter?.lat === point.lat && defaultCenter.lng === point.lng;
}

/** Null during the search, and if there is no such place. */
function usePlaceOf(text: string): PlaceResult | null {
  const [place, setPlace] = useState<PlaceResult | null>(null);
  useEffect(() => {
    // Cleared when the text changes or the component goes away, so a slow answer for an earlier
    // text cannot replace a newer one. Empty text makes the search fail, which results in null.
    let isCurrent = true;
    void searchPlace(text)
      .catch(() => null)
      .then((found) => isCurrent && setPlace(found));
    return () => void (isCurrent = false);
  }, [text]);
  return place;
}
