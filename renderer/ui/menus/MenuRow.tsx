import type { SvgIconComponent } from '@mui/icons-material';
import EditOutlined from '@mui/icons-material/EditOutlined';
import Box from '@mui/material/Box';
import IconButton from '@mui/material/IconButton';
import ListItem from '@mui/material/ListItem';
import ListItemButton from '@mui/material/ListItemButton';
import ListItemIcon from '@mui/material/ListItemIcon';
import ListItemText from '@mui/material/ListItemText';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { HintIcon } from '../dialogs/HintIcon';

export interface MenuRowProps {
  icon?: SvgIconComponent;
  iconColor?: string;
  iconTooltip?: string;
  name: string;
  marks?: ReactNode;
  secondLine?: ReactNode;
  onOpen?: () => void;
  onEdit?: () => void;
  end?: ReactNode;
}

/** A row in a side menu. Its edit button appears on hover and focus. */
export function MenuRow({
  icon,
  iconColor,
  iconTooltip = '',
  name,
  marks,
  secondLine,
  onOpen,
  onEdit,
  end,
}: MenuRowProps) {
  const { t } = useTranslation();
  const content = (
    <>
      {icon && (
        <ListItemIcon sx={{ minWidth: 36 }}>
          <HintIcon icon={icon} color={iconColor} text={iconTooltip} placement="right" />
        </ListItemIcon>
      )}
      <ListItemText
        primary={
          <Box sx={{ display: 'flex', alignItems: 'center', gap: 0.75 }}>
            <Box
              component="span"
              title={name}
              sx={{ overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' }}
            >
              {name}
            </Box>
            {marks}
          </Box>
        }
        secondary={secondLine}
        slotProps={{
          primary: { component: 'div' },
          secondary: {
            component: 'div',
            sx: { display: 'flex', alignItems: 'center', gap: 0.5, color: 'text.secondary' },
          },
        }}
      />
    </>
  );

  return (
    <ListItem
      disablePadding
      sx={{
        '& .tvk-edit': { opacity: 0 },
        '&:hover .tvk-edit, & .tvk-edit:focus-visible': { opacity: 1 },
        // The menu is narrow, so the name only makes room for the buttons that are visible.
        '& > .MuiListItemButton-root': { pr: end ? 4.5 : 1 },
        '& > .MuiListItemSecondaryAction-root': { right: 4 },
        ...(onEdit && { '&:hover .MuiListItemText-root': { pr: 4 } }),
      }}
      secondaryAction={
        <>
          {onEdit && (
            <IconButton
              className="tvk-edit"
              size="small"
              aria-label={t('Edit {{name}}', { name })}
              onClick={onEdit}
            >
              <EditOutlined fontSize="small" />
            </IconButton>
          )}
          {end}
        </>
      }
    >
      {onOpen ? (
        <ListItemButton onClick={onOpen}>{content}</ListItemButton>
      ) : (
        <Box sx={{ display: 'flex', alignItems: 'center', width: 1, px: 2, py: 1, pr: 6 }}>{content}</Box>
      )}
    </ListItem>
  );
}
