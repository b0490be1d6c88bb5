/*
 * Shows the form for copying the event to another organization, in two steps: a preview and then
 * the sharing itself. useShareEvent owns the form, messages, preview and failure text, and its
 * accept handler serves the button in both steps. Whether a preview exists decides the button's
 * label and what stands below the switches: a request to run the preview, or PreviewSummary with
 * the details of the copy.
 */
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import FormControlLabel from '@mui/material/FormControlLabel';
import Stack from '@mui/material/Stack';
import Switch from '@mui/material/Switch';
import TextField, { type TextFieldProps } from '@mui/material/TextField';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import { EventActionDialog } from './EventActionDialog';
import { maskedKey, SHARE_SCOPES, type ShareEventPreview } from './dangerZoneModel';
import { useShareEvent, type ShareEventProps } from './useShareEvent';

export function ShareEventDialog(props: ShareEventProps) {
  const { t } = useTranslation();
  const { form, messages, preview, failure, isLoading, change, accept } = useShareEvent(props);
  // Ties one text field to its key in the form. A message is translated here and replaces the hint
  // while there is an error.
  const field = (name: keyof typeof messages, hint: string): TextFieldProps => ({
    value: form[name],
    error: messages[name] !== '',
    helperText: messages[name] ? t(messages[name]) : hint,
    // Passes on only the changed key, as the scope switches below also do, so the hook has to
    // merge it into the form.
    onChange: ({ target }) => change({ [name]: target.value }),
  });

  // Without a preview the button stays enabled, so that one can be requested. With a preview, it
  // is enabled only if is_valid is exactly true; null, a missing value and false all disable it.
  return (
    <EventActionDialog
      width={640}
      title={t('Share Event')}
      acceptLabel={preview ? t('Share Event') : t('Preview')}
      canAccept={!preview || preview.is_valid === true}
      isLoading={isLoading}
      handleAccept={accept}
      handleClose={props.handleClose}
    >
      <Typography>
        {t('This admin action creates a controlled copy of the current event for another organization.')}
      </Typography>
      <Alert severity="warning">
        {t(
          'The shared event will always be created as DRAFT. Cloud devices will be removed and local devices will remain pending configuration.',
        )}
      </Alert>
      {failure && <Alert severity="error">{failure}</Alert>}
      <TextField
        autoFocus
        type="email"
        label={`${t('Destination user email')} *`}
        {...field('destinationEmail', t('Used to resolve the destination organization'))}
      />
      <TextField
        label={`${t('Copied event name')} *`}
        {...field('eventName', t('Defaults to the current event name'))}
      />
      <Typography variant="subtitle2">{t('Copy scope')}</Typography>
      <Box sx={{ display: 'grid', gridTemplateColumns: '1fr 1fr' }}>
        {SHARE_SCOPES.map(([option, label]) => (
          <FormControlLabel
            key={option}
            label={t(label)}
            control={
              <Switch checked={form[option]} onChange={(_event, isOn) => change({ [option]: isOn })} />
            }
          />
        ))}
      </Box>
      {preview ? (
        <PreviewSummary preview={preview} />
      ) : (
        <Typography variant="body2" sx={{ color: 'text.secondary' }}>
          {t('Run the preview to resolve the destination account and inspect exactly what would be copied.')}
        </Typography>
      )}
    </EventActionDialog>
  );
}

/** In a low window, the preview would otherwise be out of view. */
const scrollIntoView = (summary: HTMLElement | null) => summary?.scrollIntoView({ block: 'nearest' });

function PreviewSummary({ preview }: { preview: ShareEventPreview }) {
  const { t } = useTranslation();
  // Parts of the preview can be null or missing, hence the fallbacks below: a dash for the name,
  // email and organization, nothing for the last name and 0 for a count.
  const { destination_user: user, available_counts: counts, options, warnings, exclusions } = preview;
  // Pairs of label and value. The labels are also the React keys, so no two may be equal. A count
  // is printed even if its option is off, so with 120 participants and the switch off the line
  // reads 'Participants: 120 (excluded)'. The gap in the destructured scope skips the label of the
  // switch, which is not needed here.
  const lines = [
    [t('Destination'), `${user?.name || '-'} ${user?.lastname ?? ''} (${user?.email || '-'})`],
    [
      t('Organization'),
      `${user?.company || '-'} [${maskedKey(preview.destination_organization?.company_api_token)}]`,
    ],
    [t('Copied event'), `${preview.copied_event_name} (${t(preview.copied_event_status ?? '')})`],
    ...SHARE_SCOPES.map(([option, , count, label]) => [
      t(label),
      `${counts?.[count] ?? 0} ${options?.[option] ? t('(included)') : t('(excluded)')}`,
    ]),
    [t('Local devices kept'), counts?.local_devices ?? 0],
    [t('Cloud devices removed'), counts?.cloud_devices ?? 0],
  ];
  // Translates the remarks one by one and joins them into a single paragraph. The length checks
  // below keep an empty list from producing an empty alert.
  const remarks = (texts: typeof warnings) => texts?.map((text) => t(text)).join(' ');
  // The ref callback is defined outside the component, so it keeps its identity and React calls it
  // on mounting but not at each render. Later renders therefore do not move the scroll position.
  // On unmounting it may receive null, which the optional call allows for.
  return (
    <Stack spacing={0.5} ref={scrollIntoView}>
      <Typography variant="subtitle2">{t('Preview summary')}</Typography>
      {Boolean(warnings?.length) && <Alert severity="warning">{remarks(warnings)}</Alert>}
      {Boolean(exclusions?.length) && <Alert severity="info">{remarks(exclusions)}</Alert>}
      {lines.map(([label, value]) => (
        <Typography key={label} variant="body2">{`${label}: ${value}`}</Typography>
      ))}
    </Stack>
  );
}
