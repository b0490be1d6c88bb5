import ChevronRightIcon from '@mui/icons-material/ChevronRightRounded';
import ExpandMoreIcon from '@mui/icons-material/ExpandMoreRounded';
import { pageLocale } from '../../domain/formats/pageLocale';
import { useGrid } from '../state/GridContext';
import { plainText } from '../rows/columnValue';
import type { GroupHeader } from '../rows/groupRows';

export function GroupHeaderView({ header }: { header: GroupHeader }) {
  const { texts, toggleGroup } = useGrid();
  const Chevron = header.collapsed ? ChevronRightIcon : ExpandMoreIcon;

  return (
    <div
      className="tvk-group-head"
      style={{ paddingLeft: 8 + header.level * 22 }}
      title={header.collapsed ? texts.treeDataExpand : texts.treeDataCollapse}
      onClick={() => toggleGroup(header.id)}
    >
      <Chevron fontSize="small" />
      <span className="tvk-group-name">{header.column.headerName}</span>
      <strong>{plainText(header.key) || '—'}</strong>
      <span className="tvk-group-count">{header.count.toLocaleString(pageLocale())}</span>
    </div>
  );
}
