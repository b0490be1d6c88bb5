/*
 * Starts the translations before it renders the screens application into the page's root element,
 * which must exist.
 */
import { createRoot } from 'react-dom/client';
import { ScreensApp } from '../renderer/screens/page/ScreensApp';
import { startTranslations } from '../renderer/shell/i18n/startTranslations';
import { WithTexts } from '../renderer/shell/i18n/WithTexts';

startTranslations();
createRoot(document.getElementById('root')!).render(<ScreensApp withTexts={WithTexts} />);
