import CloudOutlined from '@mui/icons-material/CloudOutlined';
import StorageOutlined from '@mui/icons-material/StorageOutlined';
import Box from '@mui/material/Box';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import type { TFunction } from 'i18next';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { StatusFooterProps } from './statusFooterProps';

type DataChange = Pick<
  StatusFooterProps,
  'actionType' | 'collection' | 'source' | 'changeList' | 'last_sync'
>;

const TIME_VISIBLE = 5000;

export function DataChangeNotice(change: DataChange) {
  const { t } = useTranslation();
  const text = changeText(change, t);
  const [visible, setVisible] = useState(false);

  const hasChange = text !== '';
  useEffect(() => {
    setVisible(hasChange);
    if (!hasChange) return;
    const timer = setTimeout(() => setVisible(false), TIME_VISIBLE);
    return () => clearTimeout(timer);
  }, [hasChange, change.last_sync]);

  if (!visible || !text) return null;
  const Icon = change.source === 'cloud' ? CloudOutlined : StorageOutlined;
  return (
    <Tooltip title={text}>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 0.75, minWidth: 0, color: 'text.secondary' }}>
        <Icon fontSize="small" />
        <Typography variant="caption" noWrap>
          {text}
        </Typography>
      </Box>
    </Tooltip>
  );
}

function changeText({ actionType, changeList, ...change }: DataChange, t: TFunction): string {
  const [collection, source] = [t(change.collection ?? ''), t(change.source ?? '')];
  switch (actionType) {
    case 'row-added':
      return t('added a new record to {{collection}} ({{source}})', { collection, source });
    case 'row-removed':
      return t('removed a record from {{collection}} ({{source}})', { collection, source });
    case 'row-updated':
      return t('updated {{collection}}: {{list}} ({{source}})', { collection, source, list: changeList });
    default:
      return '';
  }
}
