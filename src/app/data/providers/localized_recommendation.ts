import { DioHttp } from '@/app/core/utils/dio_http';

export interface LocalizedRecommendationRequest {
  device_id: string;
  trace_id: string;
  latitude: number;
  longitude: number;
  city_code: string;
  city_name: string;
  app_version: string;
  cold_start: boolean;
  daily_voice_consumed: boolean;
}

/** Tells the server where the resident is, so that it can recommend what is nearby. Also sent before the sign-in. */
export const reportLocalizedRecommendation = (data: LocalizedRecommendationRequest) =>
  DioHttp.post('mcp/api/localized/recommendation', { data, extra: { inBackground: true } });
