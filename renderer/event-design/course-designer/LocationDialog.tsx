/*
 * Shows a form over the map that asks for a place name and stores it as a map location. The same
 * form serves two cases, chosen by `isRaceLocationOpen`: the location of the selected race, or
 * that of the whole event. Submitting passes the text to `location.saveMapLocation`, and a failure
 * comes back as the message below the field. Leaving without saving only changes flags in the
 * designer state.
 */
import Close from '@mui/icons-material/Close';
import PlaceOutlined from '@mui/icons-material/PlaceOutlined';
import { Alert, Box, Button, TextField, Typography } from '@mui/material';
import { useState, type SyntheticEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { MapButton } from '../../ui/map/MapButton';
import { mapOverlayStyle } from '../../ui/map/mapView';
import { errorText } from '../../ui/toasts/toasts';
import { updateState } from './designerState';
import type { Designer } from './useCourseDesigner';
import type { MapLocation } from './useMapLocation';

interface LocationDialogProps {
  designer: Designer;
  location: MapLocation;
  onUpload: () => void;
}

/** Covers only the map, not the whole page. */
export function LocationDialog({ designer: { state, apply }, location, onUpload }: LocationDialogProps) {
  const { t } = useTranslation();
  const isForRace = state.isRaceLocationOpen;
  // Null until the operator types. An empty string is a real entry, so clearing the field leaves
  // it empty instead of bringing the suggested location back.
  const [typed, setTyped] = useState<string | null>(null);
  const [error, setError] = useState('');
  const [busy, setBusy] = useState(false);
  // Until something is typed, the field follows the stored values: the race's own location first,
  // then the event's. `??` guards the typed text, while `||` skips an empty race location.
  const text = typed ?? ((isForRace && state.draft.defaultLocation) || location.eventLocation);
  const title = isForRace ? t('Set race map location') : t('Where is this event based?');
  // The two cases end differently. For a race, the flag that opened the dialog is reset. For the
  // event, `engaged` is set, which records that the operator went on without saving a location.
  const close = () => apply(updateState(isForRace ? { isRaceLocationOpen: false } : { engaged: true }));

  function save(event: SyntheticEvent): void {
    // Stops the browser from submitting the form itself, which would reload the page and lose the
    // draft.
    event.preventDefault();
    setBusy(true);
    // Removes the message of the previous attempt, so that an old failure is not shown while a new
    // request runs.
    setError('');
    // `catch` comes before `finally`, so the button is enabled again after success and failure
    // alike. Success is not handled further here, and the typed text stays in the field.
    void location
      .saveMapLocation(text)
      .catch((failure) => setError(errorText(failure, 'The location could not be resolved.')))
      .finally(() => setBusy(false));
  }

  // The outer box fills its nearest positioned ancestor, which therefore decides how much is
  // covered. The inner box is a real form, so Enter in the field saves just like the submit
  // button. The other buttons are not of type `submit` and do not trigger `save`.
  return (
    <Box
      sx={{
        position: 'absolute',
        inset: 0,
        display: 'grid',
        placeItems: 'center',
        pt: 13,
        bgcolor: '#0007',
        backdropFilter: 'blur(3px)',
      }}
    >
      <Box
        component="form"
        role="dialog"
        aria-label={title}
        onSubmit={save}
        sx={{
          ...mapOverlayStyle,
          position: 'static',
          width: 1,
          maxWidth: 460,
          p: 3,
          display: 'grid',
          gap: 2,
        }}
      >
        <Box sx={{ display: 'flex', alignItems: 'center', gap: 1 }}>
          <PlaceOutlined color="primary" />
          <Typography variant="h6" component="h2" sx={{ flex: 1 }}>
            {title}
          </Typography>
          {isForRace && <MapButton label={t('Close')} icon={Close} onClick={close} />}
        </Box>
        <Typography variant="body2" sx={{ color: 'text.secondary' }}>
          {isForRace
            ? t(
                'Set a race-specific default map position. This overrides the event location for the selected race.',
              )
            : t(
                'Search the event location to center the map, or upload a GPX/KML file and start from the imported course.',
              )}
        </Typography>
        <TextField
          autoFocus
          label={isForRace ? t('Race location') : t('Event location')}
          placeholder={t('Rio de Janeiro, Brazil')}
          value={text}
          onChange={({ target }) => setTyped(target.value)}
          error={error !== ''}
          helperText={error}
        />
        {isForRace && state.draft.routePoints.length > 0 && (
          <Alert severity="warning">
            {t(
              'Changing the race location clears the current course draft so you can redraw it in the new area.',
            )}
          </Alert>
        )}
        <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1 }}>
          <Button type="submit" variant="contained" disabled={busy}>
            {t('Save location')}
          </Button>
          <Button onClick={onUpload}>{t('Upload GPX / KML')}</Button>
          <Button onClick={close}>{t('Use map')}</Button>
        </Box>
      </Box>
    </Box>
  );
}
