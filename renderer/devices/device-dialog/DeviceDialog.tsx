/*
 * Renders the form for adding or configuring a timing device, either local or cloud. State, checks
 * and saving live in `useDeviceDialog`; the field groups here receive its `form`, `problems` and
 * `change` and hold no form state of their own. Each edit goes through `change`, and the updated
 * form comes back down as props. Address fields appear for local devices and reader fields for
 * LLRP ones, while checkpoints and bounce time are shown in both cases.
 */
import Autocomplete from '@mui/material/Autocomplete';
import Chip from '@mui/material/Chip';
import FormControlLabel from '@mui/material/FormControlLabel';
import MenuItem from '@mui/material/MenuItem';
import Stack from '@mui/material/Stack';
import Switch from '@mui/material/Switch';
import TextField, { type TextFieldProps } from '@mui/material/TextField';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import type { Choice } from '../../ui/dialogs/ChoiceField';
import { FormDialog } from '../../ui/dialogs/FormDialog';
import { LearnMore } from '../../ui/dialogs/LearnMore';
import { describeDeviceSharing } from '../device-cards/deviceSharing';
import { interfaceIcons } from '../device-cards/interfaceIcons';
import {
  isLlrp,
  LLRP_READER_MODELS,
  OTHER_READER,
  usesAllAntennas,
  type DeviceForm,
  type DeviceToAdd,
} from './deviceDialogModel';
import { useDeviceDialog, type DeviceDialogProps } from './useDeviceDialog';

/**
 * The keys match those of `interfaceIcons`, so one `kind` value selects text, help page and icon.
 * The texts are passed to `t` as keys, so rewording one also changes the key its translation is
 * looked up by.
 */
const KINDS = {
  local: {
    text: 'Local devices are physically connected to the timing computer, either via Ethernet, WiFi, or other methods, and communicate using TCP sockets.',
    helpPage: 'timing-devices-integration/connecting-local-devices',
  },
  cloud: {
    text: 'Cloud devices allow for flexible, remote connectivity, leveraging the cloud infrastructure to manage race timing data.',
    helpPage: 'timing-devices-integration/connecting-cloud-devices',
  },
};

/**
 * Derived from the hook's return type, so the field groups cannot drift apart from what the hook
 * provides.
 */
type Editing = Pick<ReturnType<typeof useDeviceDialog>, 'form' | 'problems' | 'change'>;

export function DeviceDialog(props: DeviceDialogProps) {
  const { t } = useTranslation();
  const { deviceToAdd, isLocal, isEditing } = props;
  // `saving` and `saveDevice` go to the dialog frame and must be taken out here. The rest is
  // spread into the fields, and `Field` hands whatever it does not know on to `TextField`, so a
  // new value returned by the hook would end up there as a prop.
  const { saving, saveDevice, ...editing } = useDeviceDialog(props);
  const kind = isLocal ? 'local' : 'cloud';
  const { device_name } = deviceToAdd;
  return (
    <FormDialog
      open={props.open}
      title={t(isEditing ? 'Configure {{device_name}} device' : 'Add {{device_name}} device', {
        device_name,
      })}
      titleMarks={<TitleMarks device={deviceToAdd} />}
      icon={interfaceIcons[kind]}
      width={isLlrp(deviceToAdd) ? 560 : 450}
      onClose={props.handleClose}
      onSubmit={saveDevice}
      saving={saving}
    >
      <Stack spacing={2.5}>
        <Typography sx={{ color: 'text.secondary' }}>
          {t(KINDS[kind].text)} <LearnMore page={KINDS[kind].helpPage} />
        </Typography>
        {isLocal && <AddressFields {...editing} />}
        {isLlrp(deviceToAdd) && <LlrpFields {...editing} />}
        <Stack direction="row" spacing={2.5}>
          <CheckpointsField {...editing} options={props.checkpointsOptions} />
          <Field {...editing} name="bounce" label="Bounce time" sx={{ width: 146, flexShrink: 0 }} />
        </Stack>
      </Stack>
    </FormDialog>
  );
}

/**
 * Shows up to two chips beside the title: one for beta devices, and one for devices that are
 * shared or reserved, with owner and expiry in its tooltip. A missing owner or expiry shows as a
 * dash.
 */
function TitleMarks({ device }: { device: DeviceToAdd }) {
  const { t } = useTranslation();
  const sharing = describeDeviceSharing(device);
  return (
    <>
      {device.device_beta && <Chip size="small" color="warning" label={t('Beta').toUpperCase()} />}
      {sharing && (
        <Tooltip
          describeChild
          title={
            <>
              {t('Shared by')}: {device.shared_owner_name || '—'}
              <br />
              {t('Shared expires')}: {sharing.timeLeft ?? '—'}
            </>
          }
        >
          <Chip size="small" color={sharing.color} label={t(sharing.label)} />
        </Tooltip>
      )}
    </>
  );
}

type FieldProps = Editing &
  Omit<TextFieldProps, 'name' | 'label'> & {
    /**
     * Only the text fields of the form qualify, because the change handler writes the input's
     * string straight into the named field.
     */
    name: Exclude<keyof DeviceForm, 'isPending' | 'checkpoints'>;
    label: string;
    /**
     * Help text shown until a problem message takes its place.
     */
    hint?: string;
    /**
     * Controls only the asterisk after the label; `validateDeviceForm` decides whether a value is
     * accepted.
     */
    isRequired?: boolean;
  };

/**
 * Binds one text input to the form field called `name`, which also selects its error state and
 * message. The remaining props are spread last, so a caller's `onChange` replaces the default
 * handler; the reader select relies on this to change two fields at once.
 */
function Field({ form, problems, change, name, label, hint = '', isRequired = true, ...field }: FieldProps) {
  const { t } = useTranslation();
  return (
    <TextField
      fullWidth
      label={isRequired ? `${t(label)} *` : t(label)}
      value={form[name]}
      error={name in problems}
      helperText={t(problems[name] ?? hint)}
      onChange={(event) => change({ [name]: event.target.value })}
      {...field}
    />
  );
}

function AddressFields(editing: Editing) {
  const { t } = useTranslation();
  const { isPending } = editing.form;
  // Shared by both inputs. While pending they are disabled, lose the asterisk and show the hint,
  // but their text stays in the form, so switching back brings it up again.
  const address = {
    ...editing,
    disabled: isPending,
    isRequired: !isPending,
    hint: isPending ? 'This can be configured later.' : '',
  };
  return (
    <>
      <div>
        <FormControlLabel
          label={t('Configuration pending')}
          control={
            <Switch
              checked={isPending}
              onChange={(_event, checked) => editing.change({ isPending: checked })}
            />
          }
        />
        <Typography variant="caption" component="p" sx={{ color: 'text.secondary' }}>
          {t('Use this when you know the device, but you will configure its IP address and port later.')}
        </Typography>
      </div>
      <Stack direction="row" spacing={2.5}>
        <Field {...address} name="ipAddress" label="Ip address" />
        <Field {...address} name="port" label="Port number" />
      </Stack>
    </>
  );
}

/**
 * Choosing a model also clears `llrpReaderOther`, so an earlier custom name does not linger behind
 * a listed model. The label of the select is kept shrunk because the empty value is displayed as
 * 'Select reader', which the label would otherwise cover.
 */
function LlrpFields(editing: Editing) {
  const { t } = useTranslation();
  // Worked out from the text on each render, so changing `0` to `1,2` enables the mux time at
  // once. While it is true, validation skips the mux time and null is sent for it.
  const isAutomatic = usesAllAntennas(editing.form);
  return (
    <>
      <Field
        {...editing}
        select
        name="llrpReader"
        label="Reader brand and model"
        onChange={(event) => editing.change({ llrpReader: event.target.value, llrpReaderOther: '' })}
        slotProps={{ select: { displayEmpty: true }, inputLabel: { shrink: true } }}
      >
        <MenuItem value="">{t('Select reader')}</MenuItem>
        {LLRP_READER_MODELS.map(({ value, label }) => (
          <MenuItem key={value} value={value}>
            {t(label)}
          </MenuItem>
        ))}
      </Field>
      {editing.form.llrpReader === OTHER_READER && (
        <Field {...editing} name="llrpReaderOther" label="Custom reader brand and model" />
      )}
      <Stack direction="row" spacing={2.5}>
        <Field
          {...editing}
          name="llrpAntennas"
          label="Antenna ports"
          hint="Use 0 for all antennas or comma-separated ports, e.g. 1,2"
        />
        <Field
          {...editing}
          name="llrpMuxTimeMs"
          label="Mux time (ms)"
          disabled={isAutomatic}
          hint={
            isAutomatic
              ? 'When automatic antenna detection (0) is selected, mux time is handled by the reader'
              : 'Per-antenna dwell time'
          }
        />
      </Stack>
    </>
  );
}

/**
 * Options are bare tokens, so the selection has the same shape as the string array in the form,
 * and labels are looked up by token. A token without a matching choice is shown as it is. Tokens
 * also serve as keys, which keeps two checkpoints with the same name apart. The label is kept
 * shrunk so that it does not cover the placeholder.
 */
function CheckpointsField({ form, problems, change, options }: Editing & { options: readonly Choice[] }) {
  const { t } = useTranslation();
  return (
    <Autocomplete
      multiple
      fullWidth
      filterSelectedOptions
      options={options.map(({ value }) => value)}
      value={form.checkpoints}
      getOptionLabel={(token) => options.find(({ value }) => value === token)?.label ?? token}
      getOptionKey={(token) => token}
      onChange={(_event, checkpoints) => change({ checkpoints })}
      noOptionsText={t('No_results_found')}
      renderInput={(params) => (
        <TextField
          {...params}
          label={`${t('Assign checkpoint/s')} *`}
          placeholder={form.checkpoints.length > 0 ? undefined : t('Select...')}
          error={'checkpoints' in problems}
          helperText={t(problems.checkpoints ?? '')}
          slotProps={{ ...params.slotProps, inputLabel: { ...params.slotProps.inputLabel, shrink: true } }}
        />
      )}
    />
  );
}
