// Must be the first import: modules of `@/platform` look for simulated devices as soon as they load.
import '@/simulated_devices';
import '@/app/core/theme/tokens.css';
import '@/app/core/theme/kit.css';
import '@/app/core/theme/app.css';
import { configure, when } from 'mobx';
import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { AppConfig } from '@/app/core/app_config';
import { catchUnhandled, handleError } from '@/app/core/handle_error';
import { handleBackButton } from '@/app/core/navigation/browser_back';
import { forgiveTaps } from '@/app/core/navigation/forgiving_taps';
import { nav } from '@/app/core/navigation/navigator';
import { services } from '@/app/core/services';
import { fitWindow } from '@/app/core/theme/scaling';
import { adaptStatusBar } from '@/app/core/theme/system_bars';
import { disableUnusedStyles } from '@/app/core/theme/unused_styles';
import { AppBootstrapService } from '@/app/data/services/app_bootstrap_service';
import { PetImSocketService } from '@/app/modules/pet_manager/services/pet_im_socket_service';
import { MyApp } from '@/app/my_app';
import { routes } from '@/app/routes/app_pages';
import { clock } from '@/platform/clock';
import { ignoreBlockedPosters } from '@/platform/film_errors';
import { preferences } from '@/platform/preferences';
import { ignoreSystemTextSize } from '@/platform/text_size';

// Allows changes outside of actions: controllers assign their state after an `await`.
configure({ enforceActions: 'never' });
catchUnhandled();

AppBootstrapService.add('messages', () => services.put(PetImSocketService, new PetImSocketService()).init());

async function main() {
  // Modules that load before this must not use what older web views lack, except in functions.
  if (!Array.prototype.toSorted) await import('@/platform/older_web_views');
  await preferences.load().catch(handleError);
  AppConfig.loadEnvironment();
  nav.setRoutes(routes);
  handleBackButton();
  forgiveTaps();
  if (!('inert' in HTMLElement.prototype)) import('@/platform/inert');
  ignoreBlockedPosters();
  ignoreSystemTextSize();
  adaptStatusBar();
  // Every load of the app starts on this page, whatever the URL says. The picture in index.html stays visible until the
  // page's code has loaded.
  nav.push('/auth-gate');
  await when(() => nav.page !== undefined);
  fitWindow();
  const reports = { onUncaughtError: handleError, onCaughtError: handleError };
  createRoot(document.getElementById('root') as HTMLElement, reports).render(
    <StrictMode>
      <MyApp />
    </StrictMode>,
  );
  // Loads the code of the page that most likely comes next, while '/auth-gate' waits for the server.
  const next = preferences.get('auth_user_info') ? ['/main/tab', '/pet-manager'] : ['/login'];
  for (const name of next) nav.prepare(name);
  // Loads the code of all other pages, but only after that page has opened, so that it delays nothing.
  await when(() => nav.page?.name !== '/auth-gate' && nav.page?.phase === 'settled');
  // Only in builds: the dev server doesn't wrap CSS modules in `enableOnUse`, so their styles would stay disabled.
  clock.after(2000, () => nav.preload(import.meta.env.PROD ? disableUnusedStyles : undefined));
}

// For the browser's console: nav.push('/kit') shows most shared components.
if (import.meta.env.MODE === 'standin') Object.assign(globalThis, { nav });

main();
