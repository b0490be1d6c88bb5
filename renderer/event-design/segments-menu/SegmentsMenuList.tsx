import WarningAmber from '@mui/icons-material/WarningAmber';
import Collapse from '@mui/material/Collapse';
import List from '@mui/material/List';
import { Fragment, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { Race, Segment } from '../../domain/generated/records';
import { raceOrderSegment } from '../../domain/results/builderPrimitives';
import { hasMissingEnd } from '../../domain/rules/segmentRecord';
import { areaIcons } from '../../tabs/areaIcons';
import { openTimeVisualization } from '../../tabs/openTabs';
import { HintIcon } from '../../ui/dialogs/HintIcon';
import { MenuHint } from '../../ui/menus/MenuHint';
import { isLapsRace } from '../../ui/menus/raceIcon';
import { RaceRow } from '../../ui/menus/RaceRow';
import { UnfoldButton } from '../../ui/menus/UnfoldButton';
import { RaceSegmentCount } from './RaceSegmentCount';
import { RaceSegmentsList } from './RaceSegmentsList';

const SegmentIcon = areaIcons.segments;

interface SegmentsMenuListProps {
  event_token: string;
  racesList: readonly Race[];
  /** The segments of all races. */
  segments: readonly Segment[];
  onEdit: (segment: Segment) => void;
}

export function SegmentsMenuList({ event_token, racesList, segments, onEdit }: SegmentsMenuListProps) {
  const { t } = useTranslation();
  const [unfolded, setUnfolded] = useState<string | null>(null);

  if (racesList.length === 0) {
    const text = t('Segments needs races. Create a race first');
    return <MenuHint icon={SegmentIcon} text={text} helpPage="create-races" />;
  }
  return (
    <List disablePadding>
      {racesList.map((race) => {
        const raceToken = race.race_token ?? '';
        const storedSegments = segments.filter(({ race_token }) => race_token === raceToken);
        const isTimeTrial = isLapsRace(race.timing_format);
        const raceSegments = isTimeTrial ? [] : storedSegments;
        const isUnfolded = unfolded === raceToken;
        const warning = isTimeTrial ? '' : raceOrderWarning(race, raceSegments);
        return (
          <Fragment key={raceToken}>
            <RaceRow
              race={race}
              secondLine={
                <>
                  <RaceSegmentCount eventToken={event_token} race={race} segments={raceSegments} />
                  <SegmentIcon sx={{ fontSize: 16 }} titleAccess={t('Segments')} />
                  {warning && (
                    <HintIcon icon={WarningAmber} color="warning.main" size={16} text={t(warning)} />
                  )}
                </>
              }
              onOpen={() => openTimeVisualization(race, storedSegments)}
              end={
                <UnfoldButton
                  label={`${t('Segments')}: ${race.name}`}
                  isUnfolded={isUnfolded}
                  onToggle={() => setUnfolded(isUnfolded ? null : raceToken)}
                />
              }
            />
            <Collapse in={isUnfolded} unmountOnExit>
              <RaceSegmentsList
                race={race}
                segments={raceSegments}
                isTimeTrial={isTimeTrial}
                onEdit={onEdit}
              />
            </Collapse>
          </Fragment>
        );
      })}
    </List>
  );
}

/** Returns a translation key, or an empty string if the race can be ranked. */
function raceOrderWarning(race: Race, segments: readonly Segment[]): string {
  const ranking = raceOrderSegment(segments);
  if (!ranking)
    return 'Race order segment is missing. Define one segment as race-order to calculate rankings.';
  return hasMissingEnd(ranking, race)
    ? 'The race order segment starts or ends at a checkpoint that the race no longer passes. Edit it to calculate rankings.'
    : '';
}
