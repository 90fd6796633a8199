import { Capacitor } from '@capacitor/core';
import { services } from '@/app/core/services';

export type LogLevel = 'debug' | 'info' | 'warning' | 'error';

interface LogDetails {
  error?: unknown;
  stackTrace?: string;
  tag?: string;
}

/** Writes a line to the console. Does nothing in release builds, which `Capacitor.DEBUG` tells on phones. */
export const printDebug =
  import.meta.env.PROD && !Capacitor.DEBUG ? () => {} : (line: string) => console.debug(line);

/** Prints the error of an operation that the app can do without. */
export const printSkipped = (operation: string, error: unknown) =>
  printDebug(`${operation} skipped ==== ${error instanceof Error ? error.stack : error}`);

export class LoggerService {
  static get to() {
    return services.find(LoggerService);
  }

  log(message: string, level: LogLevel, { error, stackTrace, tag }: LogDetails = {}) {
    const line = `${tag ? `[${tag}]` : ''} ${message}`;
    if (level === 'warning') printDebug(`⚠️ ${line}`);
    else if (level === 'error') printDebug(`❌ ${line}`);
    else printDebug(line);
    if (level !== 'error') return;
    if (error !== undefined) printDebug(`Error: ${error}`);
    if (stackTrace !== undefined) printDebug(`StackTrace: ${stackTrace}`);
  }

  info(message: string) {
    this.log(message, 'info');
  }
}
