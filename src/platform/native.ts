interface Bridge {
  isNativePlatform(): boolean;
  getPlatform(): string;
}

/** On phones, Capacitor adds this object to the page before any script runs. */
const bridge = () => (globalThis as { Capacitor?: Bridge }).Capacitor;

/** The phone's system, by the name that the merchants' web shop expects. */
export const systemName = () => ({ android: 'Android', ios: 'iOS' })[bridge()?.getPlatform() ?? ''] ?? 'Web';

export const isNative = () => bridge()?.isNativePlatform() ?? false;
