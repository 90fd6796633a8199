import { DeviceIdUtils } from '@/app/core/utils/device_id_utils';
import { failureText } from '@/app/core/utils/failure';
import { showLocalizedRecommendationLocationPurposeDialog } from '@/app/core/widgets/location_purpose_dialog';
import { reportLocalizedRecommendation } from '@/app/data/providers/localized_recommendation';
import { readAppInfo } from '@/platform/app_info';
import { randomUuid } from '@/platform/random_uuid';
import { AppLocationService } from './app_location_service';
import { printDebug } from './logger_service';

/** The code of the city that a district's code belongs to: its first four digits and "00". */
export function cityCode(adCode: string): string {
  const code = adCode.trim() || AppLocationService.defaultLocation.adCode;
  return /^\d{6}$/.test(code) ? `${code.slice(0, 4)}00` : code;
}

/**
 * Sends the resident's place to the server for recommendations: once per start, and only with their consent. Resolves
 * to whether it was sent; never rejects.
 */
export async function reportStartupLocation(appLocation: AppLocationService): Promise<boolean> {
  try {
    if (!(await showLocalizedRecommendationLocationPurposeDialog())) {
      printDebug('[LocalizedRecommendation] location purpose not accepted');
      return false;
    }
    await appLocation.ensureLocation();
    if (!appLocation.knownLocation) return false;
    const { latitude, longitude, adCode, city } = appLocation.knownLocation;
    await reportLocalizedRecommendation({
      device_id: await DeviceIdUtils.getDeviceId(),
      trace_id: randomUuid(),
      latitude,
      longitude,
      city_code: cityCode(adCode),
      city_name: city.trim() ? city : AppLocationService.defaultLocation.city,
      app_version: (await readAppInfo()).version,
      cold_start: true,
      daily_voice_consumed: false,
    });
    return true;
  } catch (error) {
    printDebug(`[LocalizedRecommendation] location report failed: ${failureText(error)}`);
    return false;
  }
}
