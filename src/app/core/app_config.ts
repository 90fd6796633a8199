import { preferences } from '@/platform/preferences';
import { settings } from '@/settings';

export type AppEnvironment = 'production' | 'test';

/** Which of the two servers this start of the app talks to. */
export const AppConfig = {
  environment: (settings.isTestBuild ? 'test' : 'production') as AppEnvironment,

  loadEnvironment() {
    const chosen = preferences.get('app_environment');
    if (chosen === 'production' || chosen === 'test') AppConfig.environment = chosen;
  },

  get server(): string {
    return AppConfig.environment === 'production' ? settings.productionServer : settings.testServer;
  },
};
