import { reaction } from 'mobx';
import { services } from '@/app/core/services';
import { failureText } from '@/app/core/utils/failure';
import { isValidFix, LocationUtils } from '@/app/core/utils/location_utils';
import {
  hasLocalizedRecommendationLocationConsent,
  showLocalizedRecommendationLocationPurposeDialog,
} from '@/app/core/widgets/location_purpose_dialog';
import { reportCommunityLocation } from '@/app/data/providers/location_report';
import { isInForeground, onForegroundChange } from '@/platform/app_lifecycle';
import { clock, wait } from '@/platform/clock';
import { type Fix, geolocation } from '@/platform/geolocation';
import type { AppLocationService } from './app_location_service';
import { printDebug } from './logger_service';
import { TokenService } from './token_service';

const seconds = 1000;
const minutes = 60 * seconds;
const reportEvery = 10 * minutes;

const log = (event: string) => printDebug(`[LocationReport] ${event}`);

/**
 * Tells the server every ten minutes where the phone is, so that the warnings of health devices get a place.
 * Only with the resident's consent, a sign-in and the permission; in the background only if that is allowed.
 */
export class LocationReportService {
  private running = false;
  private starting = false;
  private reporting = false;
  private latest?: Fix;
  /** No report before this time. */
  private dueAt = 0;
  /** How long to wait after the next failed report. */
  private pause = minutes;
  private stopWatching?: () => void;
  private cancelTimer?: () => void;

  constructor(private readonly appLocation: AppLocationService) {}

  async init() {
    onForegroundChange((foreground) => this.didChangeAppLifecycleState(foreground));
    reaction(
      () => services.maybe(TokenService)?.token,
      (token) => (token ? this.startIfAllowed({ requestPermission: true }) : this.stop()),
    );
    await this.askAndStart();
    return this;
  }

  async didChangeAppLifecycleState(foreground: boolean) {
    if (foreground) {
      if (this.running) this.schedule();
      else await this.askAndStart();
    } else if (this.running && !(await this.mayRun())) {
      this.stop();
      log('stopped in background because always location permission is not granted');
    }
  }

  async startIfAllowed({ requestPermission = false } = {}) {
    if (this.running || this.starting) return;
    this.starting = true;
    try {
      if (!hasLocalizedRecommendationLocationConsent() || !TokenService.isSignedIn) return;
      const allowed =
        (await LocationUtils.hasLocationPermission()) ||
        (requestPermission && isInForeground() && (await LocationUtils.requestLocationPermission()));
      if (!allowed) return log('location permission is not granted');
      await LocationUtils.requestBackgroundLocationPermission(requestPermission);
      // The resident may have been signed out while the permission dialog was open.
      if ((await this.mayRun()) && TokenService.isSignedIn) this.start();
    } finally {
      this.starting = false;
    }
  }

  stop() {
    this.running = false;
    this.latest = undefined;
    this.cancelTimer?.();
    this.stopWatching?.();
    this.stopWatching = undefined;
  }

  private async askAndStart() {
    const consent =
      hasLocalizedRecommendationLocationConsent() ||
      (isInForeground() && (await showLocalizedRecommendationLocationPurposeDialog()));
    if (consent) await this.startIfAllowed({ requestPermission: true });
  }

  private mayRun = async () => isInForeground() || LocationUtils.requestBackgroundLocationPermission(false);

  private start() {
    this.running = true;
    this.stopWatching = geolocation.watch(
      // Each position costs battery. Every second one is reported, as twice this is a little more than ten minutes.
      310 * seconds,
      (fix) => this.handle(fix),
      (error) => this.restart(error),
      { title: '澄屿坊正在获取位置', text: '用于记录健康设备异常预警位置，后台会定期更新' },
    );
    this.schedule();
    log('started, interval=10min');
  }

  private async restart(error: unknown) {
    if (!this.running) return;
    log(`location stream failed: ${failureText(error)}`);
    this.stop();
    // Wait before the next attempt: without a signal, each one costs battery.
    await wait(minutes);
    await this.startIfAllowed();
  }

  /** How long the next report has to wait. It's due if that is too long: the phone's clock has been set back. */
  private get rest() {
    const rest = this.dueAt - clock.now();
    return rest > reportEvery ? 0 : rest;
  }

  private schedule(least = 0) {
    this.cancelTimer?.();
    if (!this.running) return;
    this.cancelTimer = clock.after(Math.max(least, this.rest), () => this.measureAndReport());
  }

  private async measureAndReport() {
    if (!(await this.mayRun())) return this.stop();
    try {
      // Not in the background: phones may never answer there, and the stream is enough.
      if (isInForeground()) await this.handle(await geolocation.current(20 * seconds));
    } catch (error) {
      log(`current position failed: ${failureText(error)}`);
      if (this.latest) await this.handle(this.latest);
    }
    if (!this.reporting) this.schedule(minutes);
  }

  /** Positions come from the stream and from the timer; at most one every ten minutes is reported. */
  private async handle(fix: Fix) {
    if (!this.running || !isValidFix(fix)) return;
    this.latest = fix;
    if (this.reporting || this.rest > 0) return;
    this.reporting = true;
    try {
      const place = await LocationUtils.resolvePosition(fix);
      // Signed out or gone to the background meanwhile.
      if (!place || !this.running) return;
      this.appLocation.updateFromDevice(place);
      await reportCommunityLocation(place);
      this.dueAt = clock.now() + reportEvery;
      this.pause = minutes;
      log('reported');
    } catch (error) {
      // A server that is down gets these attempts from all phones, so the pauses grow.
      this.dueAt = clock.now() + this.pause;
      this.pause = Math.min(2 * this.pause, 5 * minutes);
      log(`report failed: ${failureText(error)}`);
    } finally {
      this.reporting = false;
      this.schedule();
    }
  }
}
