/*
 * Shows the start policies of a classical race as a group of switches. For each draft,
 * startPolicySwitches works out which switches are disabled and which tooltip explains it, so the
 * rules stay in the model. A click sends a single policy through change, and the next draft then
 * determines the state of the whole group.
 */
import InfoOutlined from '@mui/icons-material/InfoOutlined';
import Box from '@mui/material/Box';
import FormControlLabel from '@mui/material/FormControlLabel';
import Switch from '@mui/material/Switch';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import { HintIcon } from '../../ui/dialogs/HintIcon';
import { startPolicySwitches, type RaceDraft } from './classicalRaceModel';

interface StartPoliciesProps {
  draft: RaceDraft;
  change: (changes: Partial<RaceDraft>) => void;
}

/** For participants who have no start reading, or several start readings. */
export function StartPolicies({ draft, change }: StartPoliciesProps) {
  const { t } = useTranslation();
  // A disabled switch still displays the value in the draft: a new race without a START shows the
  // first two on and the third off, all disabled. The tooltip belongs to the label, which reacts
  // to the pointer even then.
  return (
    <Box
      role="group"
      aria-label={t('Start policies')}
      sx={{ px: 2, py: 1, border: 1, borderColor: 'divider', borderRadius: 1 }}
    >
      <Typography variant="subtitle2" sx={{ display: 'flex', alignItems: 'center', gap: 0.5 }}>
        {t('Start policies')}
        <HintIcon
          icon={InfoOutlined}
          text={t('If a START is defined, the START POLICIES options becomes available.')}
          size={18}
        />
      </Typography>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', justifyContent: 'space-between' }}>
        {startPolicySwitches(draft).map(({ policy, label, disabled, tooltip }) => (
          <Tooltip key={policy} describeChild title={t(tooltip)}>
            <FormControlLabel
              disabled={disabled}
              sx={{ mr: 0 }}
              control={<Switch size="small" checked={draft[policy]} />}
              onChange={(_event, checked) => change({ [policy]: checked })}
              label={<Typography sx={{ fontSize: 13 }}>{t(label)}</Typography>}
            />
          </Tooltip>
        ))}
      </Box>
    </Box>
  );
}
