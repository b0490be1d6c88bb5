import type { SvgIconComponent } from '@mui/icons-material';
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { LearnMore } from '../dialogs/LearnMore';

interface MenuHintProps {
  icon?: SvgIconComponent;
  text: string;
  helpPage: string;
}

export function MenuHint({ icon: Icon, text, helpPage }: MenuHintProps) {
  return (
    <Box sx={{ m: 1.5, p: 2, textAlign: 'center', borderRadius: 1, bgcolor: 'custom.modalBackground' }}>
      {Icon && <Icon sx={{ color: 'text.secondary', fontSize: 32, mb: 1 }} />}
      <Typography variant="body2" sx={{ color: 'text.secondary' }}>
        {text}
        <br />
        <LearnMore page={helpPage} />
      </Typography>
    </Box>
  );
}
