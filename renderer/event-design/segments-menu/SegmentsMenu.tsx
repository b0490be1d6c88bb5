import Add from '@mui/icons-material/Add';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Tooltip from '@mui/material/Tooltip';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import {
  GetCheckpointsListDocument,
  GetRacesListDocument,
  GetSegmentsListDocument,
} from '../../data/generated/graphql';
import type { Segment } from '../../domain/generated/records';
import { useEventCheckpoints, useEventRaces, useEventSegments } from '../../domain/stores/useEventData';
import { MenuFailure } from '../../ui/menus/MenuFailure';
import { MenuLoadingPlaceholder } from '../../ui/menus/MenuLoadingPlaceholder';
import { useFirstLoading } from '../../ui/menus/useFirstLoading';
import { SegmentDialog } from '../segment-dialog/SegmentDialog';
import { SegmentsMenuList } from './SegmentsMenuList';

export function SegmentsMenu({ event_token }: { event_token: string }) {
  const { t } = useTranslation();
  const { races: allRaces, ...racesQuery } = useEventRaces(event_token);
  const { segments, ...segmentsQuery } = useEventSegments(event_token);
  const { checkpoints, ...checkpointsQuery } = useEventCheckpoints(event_token);
  const [openSegmentDialog, setOpenSegmentDialog] = useState(false);
  const [segmentToEdit, setSegmentToEdit] = useState<Segment | null>(null);

  const races = allRaces.filter((race) => race.race_token !== 'all');
  const queries = [racesQuery, segmentsQuery, checkpointsQuery];
  const isIncomplete = races.length === 0 || segments.length === 0 || checkpoints.length === 0;
  const isLoading = useFirstLoading(isIncomplete && queries.some(({ loading }) => loading));
  const hasFailed = isIncomplete && queries.some(({ error }) => error);

  function openDialog(segment: Segment | null): void {
    setSegmentToEdit(segment);
    setOpenSegmentDialog(true);
  }

  return (
    <>
      {isLoading && <MenuLoadingPlaceholder />}
      {hasFailed && (
        <MenuFailure queries={[GetRacesListDocument, GetSegmentsListDocument, GetCheckpointsListDocument]} />
      )}
      {!isLoading && !hasFailed && (
        <SegmentsMenuList
          event_token={event_token}
          racesList={races}
          segments={segments}
          onEdit={openDialog}
        />
      )}
      {races.length > 0 && (
        <Box sx={{ display: 'flex', justifyContent: 'center', p: 2 }}>
          <Tooltip describeChild title={t('New segment')} placement="right">
            <Button size="small" variant="contained" startIcon={<Add />} onClick={() => openDialog(null)}>
              {t('Add New')}
            </Button>
          </Tooltip>
        </Box>
      )}
      <SegmentDialog
        event_token={event_token}
        open={openSegmentDialog}
        handleClose={() => setOpenSegmentDialog(false)}
        segmentToEdit={segmentToEdit}
        setSegmentToEdit={setSegmentToEdit}
        races={races}
        segments={segments}
        checkpoints={checkpoints}
      />
    </>
  );
}
