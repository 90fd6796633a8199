import type { MakeDomain } from '../domain.ts';
import { account } from './account.ts';
import { address } from './address.ts';
import { assistant } from './assistant.ts';
import { behavior } from './behavior.ts';
import { blindBox } from './blind_box.ts';
import { cashier } from './cashier.ts';
import { community } from './community.ts';
import { communityLife } from './community_life.ts';
import { dictionary } from './dictionary.ts';
import { doorAccess } from './door_access.ts';
import { file } from './file.ts';
import { friends } from './friends.ts';
import { groupBuying } from './group_buying.ts';
import { health } from './health.ts';
import { healthArchives } from './health_archives.ts';
import { healthDevices } from './health_devices.ts';
import { healthMeasurements } from './health_measurements.ts';
import { healthMedicines } from './health_medicines.ts';
import { healthRecords } from './health_records.ts';
import { homeServices } from './home_services.ts';
import { listingOrders } from './listing_orders.ts';
import { listings } from './listings.ts';
import { location } from './location.ts';
import { mall } from './mall.ts';
import { messages } from './messages.ts';
import { music } from './music.ts';
import { mutualHelp } from './mutual_help.ts';
import { orders } from './orders.ts';
import { points } from './points.ts';
import { property } from './property.ts';
import { socialAssistance } from './social_assistance.ts';
import { square } from './square.ts';
import { textServices } from './text_services.ts';
import { wallet } from './wallet.ts';

export const domains: MakeDomain[] = [
  account,
  address,
  assistant,
  behavior,
  blindBox,
  cashier,
  community,
  communityLife,
  dictionary,
  doorAccess,
  file,
  friends,
  groupBuying,
  health,
  healthArchives,
  healthDevices,
  healthMeasurements,
  healthMedicines,
  healthRecords,
  homeServices,
  listingOrders,
  listings,
  location,
  mall,
  messages,
  music,
  mutualHelp,
  orders,
  points,
  property,
  socialAssistance,
  square,
  textServices,
  wallet,
];
