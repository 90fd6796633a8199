import '@/app/core/theme/tokens.css';
import '@/app/core/theme/kit.css';
import '@/app/core/theme/app.css';
import { configure } from 'mobx';
import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { followBack } from '@/app/core/navigation/browser_back';
import { nav } from '@/app/core/navigation/navigator';
import { MyApp } from '@/app/my_app';
import { routes } from '@/app/routes/app_pages';
import { preferences } from '@/platform/preferences';

// Controllers assign their state straight after an await.
configure({ enforceActions: 'never' });

async function main() {
  await preferences.load();
  nav.setRoutes(routes);
  createRoot(document.getElementById('root') as HTMLElement).render(
    <StrictMode>
      <MyApp />
    </StrictMode>,
  );
  await nav.push('/auth-gate');
}

followBack();
main();
