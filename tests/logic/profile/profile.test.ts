import { beforeEach, expect, test } from 'vitest';
import { services } from '@/app/core/services';
import { DictionaryService } from '@/app/data/services/dictionary_service';
import { TokenService } from '@/app/data/services/token_service';
import { MinePageController } from '@/app/modules/main_tab/controllers/mine_page_controller';
import { birthdayText } from '@/app/modules/profile/birthday';
import { SettingsProfileController } from '@/app/modules/profile/controllers/settings_profile_controller';
import { entryOf } from '../entry_of.ts';
import { eventually } from '../eventually.ts';
import { loseReplies, server, signIn, withServer, xiaoman } from '../stand_in.ts';

withServer();

let profile: SettingsProfileController;

beforeEach(async () => {
  services.put(DictionaryService, new DictionaryService());
  signIn(xiaoman);
  services.put(MinePageController, new MinePageController());
  await services.find(MinePageController).loadCommunityStats();
  profile = new SettingsProfileController(entryOf());
});

const path = 'system/user/profile';

test('a new name shows at once, is sent without other fields, and updates the signed-in user', async () => {
  server.control.next(path, { delay: 100 });
  const saving = profile.save('nickName', '小满');
  expect(profile.card?.nickName).toBe('小满');
  expect(await saving).toBe(true);
  expect(server.control.requestsTo(path).map(({ body }) => Object.keys(body))).toEqual([
    ['userId', 'nickName'],
  ]);
  await eventually(() => expect(TokenService.to.userInfo?.nickName).toBe('小满'));
  expect(await profile.save('nickName', '小满')).toBe(true);
  expect(server.control.requestsTo(path)).toHaveLength(1);
});

test('a refused change is undone, and one whose response got lost is kept', async () => {
  server.control.next(path, { envelope: { code: 500, msg: '名字包含敏感词' } });
  expect(await profile.save('nickName', '坏名字')).toBe(false);
  expect(profile.card?.nickName).toBe('林小满');
  loseReplies(path);
  expect(await profile.save('birthday', '')).toBe(true);
  expect(profile.card?.birthday).toBe('');
});

test.each([
  ['1990/1/5', '1990年1月5日'],
  ['1990-01-05 08:00:00', '1990年1月5日'],
  ['19900105', '19900105'],
  ['', '不展示'],
])('the birthday "%s" reads "%s"', (sent, shown) => {
  expect(birthdayText(sent)).toBe(shown);
});
