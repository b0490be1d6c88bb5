import EmojiEvents from '@mui/icons-material/EmojiEvents';
import PlaceOutlined from '@mui/icons-material/PlaceOutlined';
import TimelineOutlined from '@mui/icons-material/TimelineOutlined';
import Autocomplete from '@mui/material/Autocomplete';
import FormControlLabel from '@mui/material/FormControlLabel';
import Stack from '@mui/material/Stack';
import Switch from '@mui/material/Switch';
import TextField from '@mui/material/TextField';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import { isNoDistanceDiscipline } from '../../domain/rules/segmentRecord';
import { getSegmentDisciplineOptions } from '../../domain/rules/sportOptions';
import { useEventGroups } from '../../domain/stores/useEventData';
import { ChoiceField } from '../../ui/dialogs/ChoiceField';
import { FormDialog } from '../../ui/dialogs/FormDialog';
import { LearnMore } from '../../ui/dialogs/LearnMore';
import {
  otherRaceOrderSegment,
  overrideGroupOptions,
  segmentRaceOptions,
  unitOptions,
  type SegmentProblems,
} from './segmentModel';
import { useSegmentDialog, type SegmentDialogProps } from './useSegmentDialog';

export function SegmentDialog(props: SegmentDialogProps) {
  const { t } = useTranslation();
  const { groups } = useEventGroups(props.event_token);
  const dialog = useSegmentDialog(props);
  const { details, problems, ends, change } = dialog;
  const isNew = props.segmentToEdit === null;
  const newTitle = details.name ? `${t('Add ')} ${details.name}` : t('Add new segment');
  const hasNoDistance = isNoDistanceDiscipline(details.discipline);
  const rankingSegment = otherRaceOrderSegment(details.race, props);
  const groupOptions = overrideGroupOptions(details, groups, props);

  const message = (name: keyof SegmentProblems, hint = '') => ({
    error: problems[name] !== '',
    helperText: problems[name] ? t(problems[name]) : hint,
  });

  return (
    <FormDialog
      open={props.open}
      title={isNew ? newTitle : details.name}
      icon={TimelineOutlined}
      width={800}
      onClose={dialog.reset}
      onSubmit={dialog.save}
      saving={dialog.saving}
      onDelete={isNew ? undefined : () => void dialog.deleteSegment()}
      deleting={dialog.deleting}
    >
      <Typography sx={{ color: 'text.secondary', mb: 2.5 }}>
        {t(
          'Segments measure participant performance and are key to calculating rankings and classifications in CLASSICAL races. The Race Order Segment determines the race rankings.',
        )}{' '}
        <LearnMore page="create-segments" />
      </Typography>
      <Stack spacing={2}>
        <Stack direction="row" spacing={2}>
          <ChoiceField
            label={`${t('Select race')} *`}
            autoFocus
            options={segmentRaceOptions(props.races)}
            value={details.race}
            onChange={dialog.changeRace}
            {...message('race', t('Only CLASSICAL races'))}
          />
          <TextField
            fullWidth
            label={`${t('Segment name')} *`}
            value={details.name}
            onChange={(event) => change({ name: event.target.value })}
            {...message('name')}
          />
        </Stack>
        <Stack direction="row" spacing={2}>
          <ChoiceField
            label={`${t('From checkpoint')} *`}
            icon={PlaceOutlined}
            options={ends.from}
            value={details.from}
            onChange={(from) => change({ from })}
            {...message('from')}
          />
          <ChoiceField
            label={`${t('To checkpoint')} *`}
            icon={PlaceOutlined}
            options={ends.to}
            value={details.to}
            onChange={(to) => change({ to })}
            {...message('to')}
          />
        </Stack>
        <Stack direction="row" spacing={2}>
          <ChoiceField
            label={`${t('Discipline')} *`}
            options={getSegmentDisciplineOptions(t)}
            value={details.discipline}
            onChange={dialog.changeDiscipline}
            {...message('discipline')}
          />
          <TextField
            fullWidth
            label={`${t('Distance (or lap length)')} *`}
            disabled={hasNoDistance}
            value={details.distance}
            onFocus={(event) => event.target.select()}
            onChange={(event) => change({ distance: event.target.value })}
            slotProps={{ htmlInput: { inputMode: 'numeric' } }}
            {...message('distance')}
          />
          <ChoiceField
            label={`${t('Units')} *`}
            disabled={hasNoDistance}
            options={unitOptions(t)}
            value={details.units}
            onChange={(units) => change({ units })}
            {...message('units')}
          />
        </Stack>
        <Stack direction="row" sx={{ alignItems: 'center' }}>
          <FormControlLabel
            disabled={rankingSegment !== undefined}
            control={<Switch checked={details.race_order} />}
            onChange={(_event, race_order) =>
              change(race_order ? { race_order, race_order_override_group_ids: [] } : { race_order })
            }
            label={[t('Race order segment'), rankingSegment?.name].filter(Boolean).join(': ')}
          />
          <EmojiEvents sx={{ color: details.race_order ? 'custom.accent' : 'text.disabled' }} />
        </Stack>
        <Autocomplete
          multiple
          filterSelectedOptions
          disabled={!details.race || details.race_order || groupOptions.length === 0}
          options={groupOptions}
          value={[...details.race_order_override_group_ids]}
          onChange={(_event, labels) => change({ race_order_override_group_ids: labels })}
          renderInput={(params) => (
            <TextField
              {...params}
              label={t('Override race order for groups')}
              helperText={t(
                details.race_order
                  ? 'The main race order segment does not need group overrides'
                  : 'Selected groups will use this segment for their group ranking',
              )}
            />
          )}
        />
      </Stack>
    </FormDialog>
  );
}
