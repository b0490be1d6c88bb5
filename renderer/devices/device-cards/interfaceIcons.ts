/*
 * Maps each kind of device connection to its icon component; the device dialog looks up `local` or
 * `cloud` here.
 */
import CloudOutlined from '@mui/icons-material/CloudOutlined';
import InsertDriveFileOutlined from '@mui/icons-material/InsertDriveFileOutlined';
import RouterOutlined from '@mui/icons-material/RouterOutlined';
import VideocamOutlined from '@mui/icons-material/VideocamOutlined';

export const interfaceIcons = {
  cloud: CloudOutlined,
  local: RouterOutlined,
  file: InsertDriveFileOutlined,
  camera: VideocamOutlined,
};
