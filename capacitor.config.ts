import type { CapacitorConfig } from '@capacitor/cli';

const config: CapacitorConfig = {
  appId: 'cn.chengyufang.app',
  appName: '澄屿坊',
  webDir: 'dist',
  // The pages stay light on phones in dark mode, so time and battery above them have to stay dark.
  plugins: { SystemBars: { style: 'LIGHT' } },
};

export default config;
