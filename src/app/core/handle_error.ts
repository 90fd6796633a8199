import { LoggerService } from '@/app/data/services/logger_service';
import { failureText } from './utils/failure';
import { formatRecordData } from './utils/http_log_sanitizer';
import { isMap } from './utils/json_value';

function messageOf(error: unknown): string {
  // Not `JSON.stringify`, which fails at long ids.
  if (isMap(error) && !(error instanceof Error))
    return String(error.message ?? formatRecordData(error, 'reply'));
  const text = failureText(error);
  const reason = text.split(':').slice(1).join(':').trim();
  return error instanceof Error && reason ? reason : text;
}

/** Where every failure ends that nobody else took care of. It only reports; the app goes on. */
export function handleError(error: unknown) {
  // With its stack as links, which the log can't give.
  if (import.meta.env.DEV) console.error(error);
  new LoggerService().log(messageOf(error), 'error', {
    stackTrace: error instanceof Error ? error.stack : undefined,
  });
}

/** Runs something whose failure must not stop what comes after it. */
export function guarded(run: () => void) {
  try {
    run();
  } catch (error) {
    handleError(error);
  }
}

export function catchUnhandled() {
  addEventListener('error', (event) => {
    // No failure: what resizes while sizes are being told is told a frame later.
    if (event.message.startsWith('ResizeObserver loop')) return;
    handleError(event.error ?? event.message);
  });
  addEventListener('unhandledrejection', (event) => handleError(event.reason));
}
