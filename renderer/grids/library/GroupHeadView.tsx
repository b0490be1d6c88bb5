import ChevronRightIcon from '@mui/icons-material/ChevronRightRounded';
import ExpandMoreIcon from '@mui/icons-material/ExpandMoreRounded';
import { pageLocale } from '../../domain/formats/pageLocale';
import { useGrid } from '../state/GridContext';
import { plainText } from '../rows/columnValue';
import type { GroupHead } from '../rows/groupRows';

/** The line above the rows of a group: what they share, and how many they are. */
export function GroupHeadView({ head }: { head: GroupHead }) {
  const { texts, toggleGroup } = useGrid();
  const Chevron = head.folded ? ChevronRightIcon : ExpandMoreIcon;

  return (
    <div
      className="tvk-group-head"
      style={{ paddingLeft: 8 + head.level * 22 }}
      title={head.folded ? texts.treeDataExpand : texts.treeDataCollapse}
      onClick={() => toggleGroup(head.id)}
    >
      <Chevron fontSize="small" />
      <span className="tvk-group-name">{head.column.headerName}</span>
      <strong>{plainText(head.key) || '—'}</strong>
      <span className="tvk-group-count">{head.count.toLocaleString(pageLocale())}</span>
    </div>
  );
}
