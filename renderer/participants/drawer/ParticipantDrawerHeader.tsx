/*
 * Shows who is open in the drawer, with buttons to close it or move it to a tab, the quick actions
 * and the group timing chips. The identity prefers the values in the form, so edits are visible
 * before they are saved, and falls back to the participant data while a form value is empty.
 */
import type { SvgIconComponent } from '@mui/icons-material';
import CheckedInIcon from '@mui/icons-material/CheckCircleOutlineRounded';
import CloseIcon from '@mui/icons-material/CloseRounded';
import OpenInTabIcon from '@mui/icons-material/OpenInNewRounded';
import PersonIcon from '@mui/icons-material/PersonRounded';
import { Avatar, Box, Chip, IconButton, Tooltip, Typography } from '@mui/material';
import { useTranslation } from 'react-i18next';
import { useEventGroups } from '../../domain/stores/useEventData';
import { GroupTimingChips } from '../detail-sections/GroupTimingChips';
import { initialsOf, isCheckedIn, useParticipantPhoto } from '../participant-record/useParticipantPhoto';
import type { DrawerLayoutMode } from './participantDrawerModel';
import { ParticipantQuickActions } from './ParticipantQuickActions';
import type { ParticipantDrawerEditor } from './useParticipantDrawerEditor';

interface ParticipantDrawerHeaderProps {
  eventToken: string;
  editor: ParticipantDrawerEditor;
  layoutMode: DrawerLayoutMode;
  onOpenInTab: () => void;
  onClose: () => void;
}

export function ParticipantDrawerHeader(props: ParticipantDrawerHeaderProps) {
  const { eventToken, editor, layoutMode } = props;
  const { t } = useTranslation();
  // The event's group definitions go to the chips, while the groups and the primary group come
  // from the unsaved form.
  const { groups } = useEventGroups(eventToken);
  // Only the values are needed here. The quick actions below depend on the stored race instead, so
  // choosing a race in the form does not show them until the record has one.
  const { form } = editor.form;
  return (
    <Box
      component="header"
      sx={{ display: 'grid', gridTemplateColumns: 'minmax(0, 1fr)', gap: 1.25, p: 2, pb: 1 }}
    >
      <Box sx={{ display: 'flex', gap: 1.5 }}>
        <Identity {...props} />
        <Box sx={{ whiteSpace: 'nowrap' }}>
          <HeaderButton label={t('Open in new tab')} icon={OpenInTabIcon} onClick={props.onOpenInTab} />
          <HeaderButton label={t('Close')} icon={CloseIcon} onClick={props.onClose} />
        </Box>
      </Box>
      {editor.record?.race_token && (
        <ParticipantQuickActions changes={editor.changes} isNarrow={layoutMode === 'narrow'} />
      )}
      <GroupTimingChips groups={form.groups} primary={form.group} definitions={groups} />
    </Box>
  );
}

function Identity({ eventToken, editor, layoutMode }: ParticipantDrawerHeaderProps) {
  const { t } = useTranslation();
  const { participant, record, race } = editor;
  const { form } = editor.form;
  // Uses the loaded record. Without a photo the avatar shows the initials, and without initials a
  // person icon.
  const { photoUrl } = useParticipantPhoto(eventToken, record);
  // `||` also replaces an empty string, so a cleared field shows the participant's value again.
  // With bib '' in the form and 12 in `participant`, the header shows 12. If both are empty, it
  // shows a dash.
  const name = form.name || participant?.name;
  const lastname = form.lastname || participant?.lastname;
  // Dropping empty parts avoids a stray space when only one name is known. If none is left, the
  // heading shows a general label.
  const fullName = [name, lastname].filter(Boolean).join(' ');
  const city = form.city || participant?.city;
  // Displayed only together with a city. A country alone does not appear.
  const country = form.country?.code || participant?.country;
  const size = layoutMode === 'narrow' ? 54 : 62;
  return (
    <>
      <Avatar
        variant="rounded"
        src={photoUrl ?? undefined}
        alt=""
        sx={{ width: size, height: size, bgcolor: 'custom.containerBackground', color: 'text.primary' }}
      >
        {initialsOf(name, lastname) || <PersonIcon />}
      </Avatar>
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <Typography variant="h6" component="h2" noWrap title={fullName} sx={{ lineHeight: 1.3 }}>
          {fullName || t('Participant')}
        </Typography>
        <Typography variant="body2" noWrap sx={{ color: 'text.secondary' }}>
          {t('Bib #{{bib}}', { bib: form.bib || participant?.bib || '—' })} · {race?.name || t('NO RACE')}
        </Typography>
        <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 1 }}>
          {city && (
            <Typography variant="body2" sx={{ color: 'text.secondary' }}>
              {[city, country].filter(Boolean).join(', ')}
            </Typography>
          )}
          {isCheckedIn(participant) && (
            <Chip
              size="small"
              variant="outlined"
              color="success"
              icon={<CheckedInIcon />}
              label={t('Checked in')}
            />
          )}
        </Box>
      </Box>
    </>
  );
}

interface HeaderButtonProps {
  label: string;
  icon: SvgIconComponent;
  onClick: () => void;
}

/**
 * The label is used twice: as the visible tooltip and as the accessible name, which an icon alone
 * would not provide.
 */
function HeaderButton({ label, icon: Icon, onClick }: HeaderButtonProps) {
  return (
    <Tooltip title={label}>
      <IconButton size="small" aria-label={label} onClick={onClick}>
        <Icon fontSize="small" />
      </IconButton>
    </Tooltip>
  );
}
