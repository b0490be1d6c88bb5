import { BrowserRouter, Route, Routes } from 'react-router';
import { AppRoot } from './AppRoot';

export function PageRoutes() {
  return (
    <BrowserRouter>
      <Routes>
        <Route path="*" element={<AppRoot />} />
      </Routes>
    </BrowserRouter>
  );
}
