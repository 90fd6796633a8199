import { expect, test, vi } from 'vitest';
import { services } from '@/app/core/services';
import * as toasts from '@/app/core/widgets/toast';
import { LocationConstants, LocationInfoModel } from '@/app/data/models/location_info_model';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { ListingFormController } from '@/app/modules/square/release/controllers/listing_form_controller';
import { PostForm } from '@/app/modules/square/release/controllers/post_form';
import { entryOf } from '../entry_of.ts';
import { signIn, withServer, xiaoman } from '../stand_in.ts';

withServer();

const placeAt = (poiName: string) => new LocationInfoModel({ latitude: 37.5, longitude: 122.1, poiName });
const forms = {
  post: () => new PostForm(entryOf()),
  listing: () => new ListingFormController('secondHand', entryOf()),
};

test.each([
  ['post', placeAt('喷泉广场')],
  ['post', LocationConstants.noneLocation],
  ['listing', placeAt('喷泉广场')],
  ['listing', LocationConstants.noneLocation],
] as const)('a restored %s keeps the place that its author chose, or none', async (kind, place) => {
  signIn(xiaoman);
  vi.spyOn(toasts, 'toast').mockImplementation(() => {});
  services.put(AppLocationService, new AppLocationService()).updateLocation(placeAt('家'));
  const open = () => {
    const form = forms[kind]();
    form.open();
    return form;
  };
  const form = open();
  form.place = place;
  const text = form instanceof PostForm ? form.description.text : form.text;
  text.text = '银杏黄了';
  const restored = open();
  await AppLocationService.to.ensureLocation();
  expect(restored.place).toMatchObject({ poiName: place.poiName, adCode: place.adCode });
});
