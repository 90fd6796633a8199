import type { CapacitorConfig } from '@capacitor/cli';
import { loadEnv } from 'vite';

const settings = loadEnv('production', import.meta.dirname, '');

const config: CapacitorConfig = {
  appId: settings.VITE_APPLICATION_ID,
  appName: '澄屿坊',
  webDir: 'dist',
  // The newer bridge doesn't work on Huawei phones. On others, it stops after five minutes in the background, and with it
  // the location reports.
  android: { useLegacyBridge: true },
  plugins: {
    // 'LIGHT' means dark icons on a light ground: the app's pages stay light when the phone is in dark mode.
    // 'css' tells the page how high the phone's bars are. On Android 10, new web views take the lower one for a keyboard.
    SystemBars: { style: 'LIGHT', initialViewportFitValueHint: 'cover', insetsHandling: 'css' },
    Wechat: { universalLink: settings.WECHAT_UNIVERSAL_LINK },
  },
};

export default config;
