/// <reference types="vite/client" />

interface ImportMetaEnv {
  readonly [setting: `VITE_${string}`]: string | undefined;
  readonly VITE_APP_VERSION: string;
  readonly VITE_APP_BUILD: string;
}
