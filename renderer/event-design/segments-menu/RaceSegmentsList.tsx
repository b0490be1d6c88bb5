import EmojiEvents from '@mui/icons-material/EmojiEvents';
import WarningAmber from '@mui/icons-material/WarningAmber';
import Chip from '@mui/material/Chip';
import List from '@mui/material/List';
import Stack from '@mui/material/Stack';
import { useTranslation } from 'react-i18next';
import type { Race, Segment } from '../../domain/generated/records';
import { raceOrderOverrideGroupIds } from '../../domain/results/builderPrimitives';
import { hasMissingEnd } from '../../domain/rules/segmentRecord';
import { openRaceSegment } from '../../tabs/openTabs';
import { HintIcon } from '../../ui/dialogs/HintIcon';
import { MenuHint } from '../../ui/menus/MenuHint';
import { MenuRow } from '../../ui/menus/MenuRow';

interface RaceSegmentsListProps {
  race: Race;
  segments: readonly Segment[];
  isTimeTrial: boolean;
  onEdit: (segment: Segment) => void;
}

export function RaceSegmentsList({ race, segments, isTimeTrial, onEdit }: RaceSegmentsListProps) {
  const { t } = useTranslation();

  if (segments.length === 0) {
    const text = t(isTimeTrial ? 'segmentFilters.ttNotice' : 'No segments defined for this race');
    return <MenuHint text={text} helpPage="understanding-segments" />;
  }
  return (
    <List disablePadding sx={{ pl: 4.5 }}>
      {segments.map((segment) => {
        const groups = raceOrderOverrideGroupIds(segment);
        return (
          <MenuRow
            key={segment.segment_token}
            name={segment.name ?? ''}
            marks={
              <>
                {segment.race_order_segment && (
                  <HintIcon
                    icon={EmojiEvents}
                    color="custom.accent"
                    text={t('Race order segment')}
                    size={16}
                  />
                )}
                {hasMissingEnd(segment, race) && (
                  <HintIcon
                    icon={WarningAmber}
                    color="warning.main"
                    text={t(
                      'This segment starts or ends at a checkpoint that the race no longer passes. Edit it to get its times.',
                    )}
                    size={16}
                  />
                )}
              </>
            }
            secondLine={
              groups.length > 0 && (
                <Stack direction="row" useFlexGap spacing={0.5} sx={{ flexWrap: 'wrap', minWidth: 0 }}>
                  {groups.map((group) => (
                    <Chip
                      key={group}
                      size="small"
                      variant="outlined"
                      label={group}
                      title={`${t('Override race order')}: ${group}`}
                    />
                  ))}
                </Stack>
              )
            }
            onOpen={() => openRaceSegment(segment, race)}
            onEdit={() => onEdit(segment)}
          />
        );
      })}
    </List>
  );
}
