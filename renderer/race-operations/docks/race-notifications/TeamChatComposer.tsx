/*
 * The input row of the team chat: a text field, a character counter and a send button. Draft and
 * sending state belong to `chat`, so this component only passes on typing and submits.
 */
import SendIcon from '@mui/icons-material/SendRounded';
import { Box, Button, TextField, Typography } from '@mui/material';
import { useTranslation } from 'react-i18next';
import { MAX_MESSAGE_LENGTH } from './raceNotificationsModel';
import type { TeamChat } from './useTeamChat';

export function TeamChatComposer({ chat }: { chat: TeamChat }) {
  const { t } = useTranslation();
  // Serves as placeholder and as accessible name, because the field has no visible label.
  const label = t('Type a team chat message');
  return (
    <Box
      component="form"
      sx={{ p: 1, borderTop: 1, borderColor: 'divider' }}
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and reload the page. Handling
        // submit, not a click, makes the Enter key work too.
        event.preventDefault();
        void chat.send();
      }}
    >
      <TextField
        fullWidth
        size="small"
        autoComplete="off"
        placeholder={label}
        value={chat.draft}
        onChange={({ target }) => chat.setDraft(target.value)}
        slotProps={{ htmlInput: { maxLength: MAX_MESSAGE_LENGTH, 'aria-label': label } }}
      />
      <Box sx={{ display: 'flex', alignItems: 'center', justifyContent: 'space-between', mt: 0.5 }}>
        <Typography variant="caption" sx={{ color: 'text.secondary' }}>
          {chat.draft.length} / {MAX_MESSAGE_LENGTH}
        </Typography>
        <Button type="submit" size="small" disabled={!chat.canSend} endIcon={<SendIcon />}>
          {t(chat.isSending ? 'Sending...' : 'Send')}
        </Button>
      </Box>
    </Box>
  );
}
