interface Bridge {
  isNativePlatform(): boolean;
  getPlatform(): string;
}

/** The phone's shell puts this object into the page before any script runs. */
const bridge = () => (globalThis as { Capacitor?: Bridge }).Capacitor;

/** As web pages are told. */
export const systemName = () => ({ android: 'Android', ios: 'iOS' })[bridge()?.getPlatform() ?? ''] ?? 'Web';

export const isNative = () => bridge()?.isNativePlatform() ?? false;
