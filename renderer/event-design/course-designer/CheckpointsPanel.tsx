/*
 * Draws the side panel of the course designer, which lists the event's checkpoints with their map
 * status. The panel keeps no state of its own: it reads the draft from the designer and sends each
 * action back through apply. Checkpoints of the selected race come first, and the buttons of an
 * entry depend on whether it has a location. Only focusing acts on the map directly.
 */
import Close from '@mui/icons-material/Close';
import LocationOffOutlined from '@mui/icons-material/LocationOffOutlined';
import MyLocation from '@mui/icons-material/MyLocation';
import { Box, Button, Chip, FormControlLabel, Switch, Typography } from '@mui/material';
import type L from 'leaflet';
import { useTranslation } from 'react-i18next';
import { MapButton } from '../../ui/map/MapButton';
import { mapOverlayStyle } from '../../ui/map/mapView';
import { formatCheckpointTypeLabel, type CourseCheckpointDraft } from './courseDraft';
import { clearCheckpointLocation, updateState, startTask } from './designerState';
import type { Designer } from './useCourseDesigner';

/**
 * The lowest zoom level after focusing on a checkpoint. A map at 12 goes to 17, while a map at 19
 * stays there.
 */
const FOCUS_ZOOM = 17;
/** In pixels. The collapsed race clocks would otherwise cover the panel's scroll bar. */
const CLOCKS_WIDTH = 44;
/**
 * In pixels. With the clocks and a gap of 12, the covered width comes to 44 + 300 + 12 = 356.
 */
const PANEL_WIDTH = 300;
/** Width of the map area that the panel and the race clocks cover, in pixels. */
export const PANEL_SPACE = CLOCKS_WIDTH + PANEL_WIDTH + 12;

interface CheckpointsPanelProps {
  designer: Designer;
  /**
   * Null until the map exists, in which case focusing does nothing.
   */
  map: L.Map | null;
  /**
   * Affects only the pins on the map. The panel lists unused checkpoints either way.
   */
  showsUnused: boolean;
  onShowUnused: (shows: boolean) => void;
}

/**
 * Sorts by use first and by location second: used and mapped gives 0, used without a location 1,
 * unused and mapped 2, unused without a location 3. Sorting is stable, so equal ranks keep their
 * order from the draft. It works on a copy, because sort would otherwise reorder the array in the
 * designer state.
 */
const rank = ({ usedInSelectedRace, location }: CourseCheckpointDraft) =>
  (usedInSelectedRace ? 0 : 2) + (location ? 0 : 1);

export function CheckpointsPanel({
  designer: { state, apply },
  map,
  showsUnused,
  onShowUnused,
}: CheckpointsPanelProps) {
  const { t } = useTranslation();
  // Closing also ends a pending placement, so that a later click on the map does not place a
  // checkpoint. A task that moves a route point continues.
  const close = updateState({ isPanelOpen: false, task: state.task?.placing ? null : state.task });
  return (
    <Box
      component="section"
      aria-label={t('Event checkpoints')}
      sx={{
        ...mapOverlayStyle,
        top: 12,
        right: CLOCKS_WIDTH,
        bottom: 28,
        width: PANEL_WIDTH,
        p: 2,
        overflowY: 'auto',
      }}
    >
      <Box sx={{ display: 'flex', alignItems: 'center', justifyContent: 'space-between' }}>
        <Typography variant="h6" component="h2">
          {t('Event checkpoints')}
        </Typography>
        <MapButton label={t('Close')} icon={Close} onClick={() => apply(close)} />
      </Box>
      <Typography variant="body2" sx={{ color: 'text.secondary' }}>
        {t('Place event checkpoints on the map. Race route should link through the checkpoints it uses.')}
      </Typography>
      <FormControlLabel
        control={<Switch size="small" checked={showsUnused} onChange={(_event, on) => onShowUnused(on)} />}
        label={t('Show checkpoints not in current race on map')}
        slotProps={{ typography: { variant: 'body2' } }}
        sx={{ my: 1.5, mx: 0, gap: 1 }}
      />
      <Box component="ul" sx={{ m: 0, p: 0, listStyle: 'none' }}>
        {[...state.draft.checkpoints]
          .sort((a, b) => rank(a) - rank(b))
          .map((checkpoint) => (
            <Entry key={checkpoint.checkpoint_token} checkpoint={checkpoint} map={map} apply={apply} />
          ))}
      </Box>
    </Box>
  );
}

/**
 * Placing is offered only while the location is missing, whereas focusing and clearing are
 * disabled until there is one.
 */
function Entry({
  checkpoint,
  map,
  apply,
}: {
  checkpoint: CourseCheckpointDraft;
  map: L.Map | null;
  apply: Designer['apply'];
}) {
  const { t } = useTranslation();
  const { checkpoint_token, name, location, usedInSelectedRace: isUsed } = checkpoint;
  // An empty type is passed on untranslated, so the array keeps its length and order for the
  // label.
  const types = checkpoint.checkpoint_types.map((type) => type && t(type));
  // Shown only for checkpoints of the selected race, where a missing location deserves a warning.
  // Unused checkpoints get a neutral chip instead.
  const usedStatus = location ? (
    <Chip size="small" color="success" label={t('Mapped')} />
  ) : (
    <Chip size="small" color="warning" label={t('Missing location')} />
  );
  return (
    <Box component="li" sx={{ py: 1, borderTop: 1, borderColor: 'divider' }}>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 1 }}>
        <Chip size="small" color={isUsed ? 'primary' : 'default'} label={isUsed ? 'R' : 'E'} />
        <Box sx={{ flex: 1, minWidth: 0 }}>
          <Typography noWrap title={name} variant="body2" sx={{ fontWeight: 700 }}>
            {name}
          </Typography>
          <Typography variant="caption" sx={{ color: 'text.secondary' }}>
            {isUsed
              ? formatCheckpointTypeLabel({ ...checkpoint, checkpoint_types: types })
              : t('Not in selected race')}
          </Typography>
        </Box>
        {isUsed ? usedStatus : <Chip size="small" label={location ? t('Not in race') : t('Not placed')} />}
      </Box>
      <Box sx={{ display: 'flex', alignItems: 'center' }}>
        <Typography variant="caption" sx={{ flex: 1, color: 'text.secondary' }}>
          {location ? `${location.lat.toFixed(5)}, ${location.lng.toFixed(5)}` : t('No map location yet')}
        </Typography>
        {!location && (
          <Button size="small" onClick={() => apply(startTask({ placing: checkpoint_token }))}>
            {t('placeOnMap')}
          </Button>
        )}
        <MapButton
          label={t('Focus checkpoint')}
          icon={MyLocation}
          disabled={!location}
          onClick={() => location && map?.setView(location, Math.max(map.getZoom(), FOCUS_ZOOM))}
        />
        <MapButton
          label={t('Clear map location')}
          icon={LocationOffOutlined}
          disabled={!location}
          onClick={() => apply(clearCheckpointLocation(checkpoint_token))}
        />
      </Box>
    </Box>
  );
}
