import { page } from '@/app/core/navigation/entry';
import type { Int64, Json } from '@/app/core/utils/json_value';
import { HealthGeofenceController } from '../controllers/health_geofence_controller';
import { HealthGeofenceView } from '../views/health_geofence_view';

declare global {
  interface PageTypes {
    /** The geofence of a family member; without `relationId`, the resident's own. Returns the saved fence. */
    '/health/geofence': {
      args?: {
        /** Where the map starts. */
        locationInfo?: Json;
        /** The name of a place, as the resident told it to 小屿. */
        location?: string;
        /** In metres. */
        radius?: number;
        relationId?: Int64 | string;
      };
      result: { latitude: number; longitude: number; radius: number; location: Json };
    };
  }
}

export default page(HealthGeofenceView, (entry) => {
  entry.put(HealthGeofenceController);
});
