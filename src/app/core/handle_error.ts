import { LoggerService } from '@/app/data/services/logger_service';
import { failureText } from './utils/failure';
import { formatRecordData } from './utils/http_log_sanitizer';
import { isMap } from './utils/json_value';

function messageOf(error: unknown): string {
  // Not `JSON.stringify`, which throws on the bigints of long ids.
  if (isMap(error) && !(error instanceof Error))
    return String(error.message ?? formatRecordData(error, 'reply'));
  const text = failureText(error);
  const reason = text.split(':').slice(1).join(':').trim();
  return error instanceof Error && reason ? reason : text;
}

/** Logs an error that nothing else has handled. */
export function handleError(error: unknown) {
  // The browser's console turns the stack into links to the source; the log can't. Flows fail on errors in the console.
  if (import.meta.env.MODE !== 'production') console.error(error);
  new LoggerService().log(messageOf(error), 'error', {
    stackTrace: error instanceof Error ? error.stack : undefined,
  });
}

/** Calls `run`, and logs an error instead of throwing it, so that the caller can go on. */
export function runSafely(run: () => void) {
  try {
    run();
  } catch (error) {
    handleError(error);
  }
}

export function catchUnhandled() {
  addEventListener('error', (event) => {
    // "ResizeObserver loop…" is harmless: the browser reports the remaining sizes in the next frame.
    if (event.message.startsWith('ResizeObserver loop')) return;
    handleError(event.error ?? event.message);
  });
  addEventListener('unhandledrejection', (event) => handleError(event.reason));
}
