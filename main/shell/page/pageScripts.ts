/** The window layer runs these functions in its pages, built as one script without imports. */
export { holdBrowserCommands } from './browserCommands';
export { neededHeight, showFilePage, showMessageBox } from './dialogs';
export { startMainPage } from './mainPage';
