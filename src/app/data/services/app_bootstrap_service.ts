import { services } from '@/app/core/services';
import { wait } from '@/platform/clock';
import { DfuService } from './dfu_service';
import { DictionaryService } from './dictionary_service';
import { LoggerService, printDebug } from './logger_service';
import { TokenService } from './token_service';

let started: Promise<void> | undefined;

/** One service that can't start must not keep the others from starting. */
async function step(name: string, action: () => Promise<unknown>) {
  try {
    await action();
  } catch (error) {
    printDebug(`[AppBootstrap] ${name} failed: ${error}\n${error instanceof Error ? error.stack : ''}`);
  }
}

async function start() {
  services.put(TokenService, await new TokenService().init());
  const ring = services.put(DfuService, new DfuService());
  const dictionary = services.put(DictionaryService, new DictionaryService());
  services.put(LoggerService, new LoggerService());
  startInBackground(ring, dictionary);
}

async function startInBackground(ring: DfuService, dictionary: DictionaryService) {
  step('dfu', () => ring.init());
  await step('dictionary', () => dictionary.init());
  await wait(600);
  if (TokenService.to.hasToken) dictionary.refreshAfterLogin();
}

/** Starts the services that live as long as the app, once per process. */
export const AppBootstrapService = {
  /** Completes when all services can be found; they get ready in the background. A failed start can be repeated. */
  ensureStarted(): Promise<void> {
    started ??= start().catch((error) => {
      started = undefined;
      throw error;
    });
    return started;
  },
};
