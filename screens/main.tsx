import { createRoot } from 'react-dom/client';
import { ScreensApp } from '../renderer/screens/page/ScreensApp';
import { WithTexts } from '../renderer/shell/i18n/WithTexts';
import { startTranslations } from '../renderer/shell/i18n/startTranslations';

startTranslations();
createRoot(document.getElementById('root')!).render(<ScreensApp withTexts={WithTexts} />);
