import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { MISSING_TEXT } from '../../domain/course/trackingLeaders';

interface TrackingFigureProps {
  caption: string;
  value: string | null;
  note?: string | null;
}

export function TrackingFigure({ caption, value, note }: TrackingFigureProps) {
  return (
    <Box sx={{ minWidth: 0 }}>
      <Typography noWrap sx={{ fontSize: 10, color: 'text.secondary' }}>
        {caption}
      </Typography>
      <Typography noWrap sx={{ fontSize: 12, fontWeight: 700 }}>
        {value ?? MISSING_TEXT}
      </Typography>
      {note && (
        <Typography noWrap sx={{ fontSize: 10, color: 'text.secondary' }}>
          {note}
        </Typography>
      )}
    </Box>
  );
}
