import { calculateDistanceByLatLng } from '@/app/core/utils/common';
import { formatDistance } from '@/app/data/models/mall_product';
import { AppLocationService } from '@/app/data/services/app_location_service';

/** The distance from the resident, by the server or in a straight line. Empty if their location is unknown. */
export function displayDistance({
  distance,
  latitude,
  longitude,
}: Record<'distance' | 'latitude' | 'longitude', number>) {
  const here = AppLocationService.to.knownLocation;
  if (!here) return '';
  if (distance > 0) return formatDistance(Math.round(distance));
  if (!latitude || !longitude) return '';
  const line = calculateDistanceByLatLng(here.latitude, here.longitude, latitude, longitude);
  return formatDistance(Math.round(line));
}
