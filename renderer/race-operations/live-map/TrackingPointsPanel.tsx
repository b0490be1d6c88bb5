/*
 * Lets the operator choose which participants the live map shows, by a display mode and a text
 * field for extra bibs. Both controls write to the shared view at once, and the chips above them
 * show the mode and the bibs as the view has understood them. The controls are folded away unless
 * the panel is hovered, holds the focus, has its list open or the intro is still running.
 */
import { Box, Chip, MenuItem, Select, TextField, Typography } from '@mui/material';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { mapOverlayStyle } from '../../ui/map/mapView';
import { DISPLAY_MODE_LABELS } from './liveMapModel';
import type { LiveMapView } from './useLiveMapView';

interface TrackingPointsPanelProps {
  view: LiveMapView;
  mapIntroActive: boolean;
  /** Distance from the map's right edge in pixels. */
  right: number;
}

export function TrackingPointsPanel({ view, mapIntroActive, right }: TrackingPointsPanelProps) {
  const { t } = useTranslation();
  // The list of the select opens outside the panel's element, so the panel loses hover and focus
  // to it. Without this flag, the controls would fold away while the list is open.
  const [isListOpen, setListOpen] = useState(false);
  // The view gives only the first value. After that the field keeps its own text, and a change
  // made to the view elsewhere does not reach it while it is mounted.
  const [typed, setTyped] = useState(view.liveMapSpecificParticipantsInput);
  return (
    <Box
      sx={{
        ...mapOverlayStyle,
        top: 60,
        right,
        width: 270,
        p: 1.5,
        '&:hover .tvk-choices, &:focus-within .tvk-choices': { display: 'grid' },
      }}
      tabIndex={0}
    >
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 0.75 }}>
        <Typography variant="caption" sx={{ color: 'text.secondary' }}>
          {t('Tracking points')}
        </Typography>
        <Chip size="small" label={t(DISPLAY_MODE_LABELS[view.liveMapDisplayMode])} />
        {view.bibs.length > 0 && <Chip size="small" label={view.bibs.join(', ')} />}
      </Box>
      <Box
        className="tvk-choices"
        sx={{ display: mapIntroActive || isListOpen ? 'grid' : 'none', gap: 1, mt: 1.5 }}
      >
        <Select
          size="small"
          value={view.liveMapDisplayMode}
          inputProps={{ 'aria-label': t('Tracking points') }}
          onOpen={() => setListOpen(true)}
          onClose={() => setListOpen(false)}
          onChange={({ target }) => view.change({ liveMapDisplayMode: target.value })}
        >
          {Object.entries(DISPLAY_MODE_LABELS).map(([mode, label]) => (
            <MenuItem key={mode} value={mode}>
              {t(label)}
            </MenuItem>
          ))}
        </Select>
        <TextField
          size="small"
          value={typed}
          placeholder={t('Extra bibs: 101, 205, 330')}
          helperText={t('Added on top of the selected filter')}
          onChange={({ target }) => {
            // The text is stored as typed and parsed by the view. For "1, 7," the field keeps the
            // last comma while the chip shows 1, 7.
            setTyped(target.value);
            view.change({ liveMapSpecificParticipantsInput: target.value });
          }}
        />
      </Box>
    </Box>
  );
}
