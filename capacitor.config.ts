import type { CapacitorConfig } from '@capacitor/cli';

const config: CapacitorConfig = { appId: 'cn.chengyufang.app', appName: '澄屿坊', webDir: 'dist' };

export default config;
