import type { CapacitorConfig } from '@capacitor/cli';
import { loadEnv } from 'vite';

const settings = loadEnv('production', import.meta.dirname, '');

const config: CapacitorConfig = {
  appId: settings.VITE_APPLICATION_ID,
  appName: '澄屿坊',
  webDir: 'dist',
  // The newer bridge stands still once the app has been in the background for five minutes, and with it the reports of places.
  android: { useLegacyBridge: true },
  plugins: {
    // The pages stay light on phones in dark mode, so time and battery above them have to stay dark.
    SystemBars: { style: 'LIGHT', initialViewportFitValueHint: 'cover' },
    Wechat: { universalLink: settings.WECHAT_UNIVERSAL_LINK },
  },
};

export default config;
