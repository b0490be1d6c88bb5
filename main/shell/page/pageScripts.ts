/** What the layer runs in the pages of its windows; built as one script without imports. */
export { holdBrowserCommands } from './browserCommands';
export { neededHeight, showFilePage, showMessageBox } from './dialogs';
export { startMainPage } from './mainPage';
