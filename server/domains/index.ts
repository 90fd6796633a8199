import type { MakeDomain } from '../domain.ts';
import { account } from './account.ts';
import { address } from './address.ts';
import { aroundHelp } from './around_help.ts';
import { assistant } from './assistant.ts';
import { behavior } from './behavior.ts';
import { blindBox } from './blind_box.ts';
import { cashier } from './cashier.ts';
import { community } from './community.ts';
import { communityGroupbuy } from './community_groupbuy.ts';
import { communityLife } from './community_life.ts';
import { dictionary } from './dictionary.ts';
import { doorAccess } from './door_access.ts';
import { file } from './file.ts';
import { friends } from './friends.ts';
import { health } from './health.ts';
import { healthArchives } from './health_archives.ts';
import { healthDevices } from './health_devices.ts';
import { healthMeasurements } from './health_measurements.ts';
import { healthMedication } from './health_medication.ts';
import { healthRecords } from './health_records.ts';
import { helpManage } from './help_manage.ts';
import { homeService } from './home_service.ts';
import { listingOrders } from './listing_orders.ts';
import { listings } from './listings.ts';
import { location } from './location.ts';
import { mall } from './mall.ts';
import { messages } from './messages.ts';
import { music } from './music.ts';
import { orders } from './orders.ts';
import { points } from './points.ts';
import { property } from './property.ts';
import { socialAssist } from './social_assist.ts';
import { square } from './square.ts';
import { textServices } from './text_services.ts';
import { wallet } from './wallet.ts';

export const domains: MakeDomain[] = [
  account,
  address,
  aroundHelp,
  assistant,
  behavior,
  blindBox,
  cashier,
  community,
  communityGroupbuy,
  communityLife,
  dictionary,
  doorAccess,
  file,
  friends,
  health,
  healthArchives,
  healthDevices,
  healthMeasurements,
  healthMedication,
  healthRecords,
  helpManage,
  homeService,
  listingOrders,
  listings,
  location,
  mall,
  messages,
  music,
  orders,
  points,
  property,
  socialAssist,
  square,
  textServices,
  wallet,
];
