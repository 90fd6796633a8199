import { afterEach, beforeEach, expect, test } from 'vitest';
import { services } from '@/app/core/services';
import { provisionalRelation } from '@/app/data/models/health/health_relation_model';
import { getHealthArchiveDetail, updateHealthArchive } from '@/app/data/providers/health';
import { DictionaryService } from '@/app/data/services/dictionary_service';
import { ArchiveForm } from '@/app/modules/health/home/controllers/archive_form';
import { HealthAddMemberController } from '@/app/modules/health/home/controllers/health_add_member_controller';
import { HealthHomeController } from '@/app/modules/health/home/controllers/health_home_controller';
import { familiesOf, ownArchive } from '../../../server/shared/families.ts';
import type { StandIn } from '../../../server/stand_in.ts';
import { eventually } from '../eventually.ts';
import { loseReplies, signIn, startServer, stopServer, xiaoman, zhou } from '../stand_in.ts';

const infoPath = 'health/front/index/getHealthInfo';
let server: StandIn;
let home: HealthHomeController;

beforeEach(async () => {
  server = await startServer();
  services.put(DictionaryService, new DictionaryService());
  signIn(xiaoman);
  home = new HealthHomeController();
  await home.loadPage();
});
afterEach(stopServer);

const member = (name: string) => {
  const found = home.relations.find((relation) => relation.name === name);
  if (!found) throw new Error(`nobody is called ${name}`);
  return found;
};

test('nothing of one member shows or opens under the name of another', async () => {
  expect(home.relations.map(({ name }) => name)).toEqual(['自己', '婆婆', '爸爸', '女儿']);
  const own = home.homeData?.value;
  server.control.next(infoPath, { delay: 200 });
  const slow = home.onMemberChanged(member('婆婆'));
  expect(home.homeData?.value).toBeUndefined();
  expect(home.selectedArchiveFileId).toBe(member('婆婆').fileId);
  await home.onMemberChanged(member('爸爸'));
  const father = home.homeData?.value;
  expect(father?.name).toBe('林国栋');
  await slow;
  expect(home.homeData?.value).toBe(father);
  await home.onMemberChanged(member('自己'));
  expect(home.homeData?.value).toMatchObject({ name: own?.name, values: own?.values });
});

test('a member whose values fail to come is not chosen', async () => {
  server.control.next(infoPath, { envelope: { code: 500, msg: '系统繁忙' } });
  await home.onMemberChanged(member('婆婆'));
  expect([home.selectedRelation.name, home.homeData?.value?.name]).toEqual(['自己', '林小满']);
});

test('who was just added has nothing but their archive until the server lists them', async () => {
  const { archives, relations } = familiesOf(server.world);
  const resident = server.world.byPhone(xiaoman);
  const archive = { id: server.world.newId(), data: { name: '王秀兰', phone: '13600136999' } };
  archives.push(archive);
  const added = provisionalRelation({
    name: '妈妈',
    label: '王秀兰',
    phone: '13600136999',
    fileId: archive.id as never,
  });
  server.control.requests = [];
  await home.selectAddedRelation(added);
  expect(home.selectedRelation).toEqual(added);
  expect(home.homeData).toBeUndefined();
  expect(home.selectedArchiveFileId).toBe(archive.id);
  expect(server.control.to(infoPath)).toEqual([]);
  await home.openYunqi('五运六气');
  expect(server.control.to('health/front/file/getDetail')).toEqual([]);

  const own = ownArchive(server.world, resident as never);
  relations.push({ id: server.world.newId(), between: [own, archive], names: ['妈妈', '女儿'] });
  await home.loadPage();
  expect(home.relations.filter(({ name }) => name === '妈妈')).toHaveLength(1);
  expect(home.selectedRelation).toMatchObject({ name: '妈妈', isProvisional: false });
  expect(home.homeData?.value?.name).toBe('王秀兰');
});

test('a member whose adding got no answer is not added again: their code counts once', async () => {
  const phone = '13600136999';
  const page = new HealthAddMemberController({ maybe: () => home } as never);
  Object.assign(page.title, { text: '妈妈' });
  Object.assign(page.name, { text: '王秀兰' });
  Object.assign(page.phone, { text: phone });
  Object.assign(page.code, { text: server.world.sendCode(phone) });
  loseReplies('/addRelations');
  await Promise.all([page.submit(), page.submit()]);
  expect(page.isAdded).toBe(true);
  await page.submit();
  expect(server.control.to('health/front/file/index/addRelations')).toHaveLength(1);
  await eventually(() => expect(home.homeData?.value?.name).toBe('王秀兰'));
});

test('somebody who has left the family is no longer looked at', async () => {
  await home.onMemberChanged(member('爸爸'));
  familiesOf(server.world).relations = [];
  await home.loadPage();
  expect(home.relations.map(({ name }) => name)).toEqual(['自己']);
  expect(home.homeData?.value?.name).toBe('林小满');
});

test('an archive goes back whole, with what the app does not know and the ID card unmasked', async () => {
  const idCard = '330105195611020027';
  const stored = familiesOf(server.world).archives.find(({ data }) => data.name === '周慧琴');
  Object.assign(stored?.data ?? {}, { idCard, tenantFlag: 'A7', qzFileDisease: { diseBefore: '高血压' } });
  const form = new ArchiveForm();
  const archive = await getHealthArchiveDetail(member('婆婆').fileId);
  await form.fill(archive);
  expect(form.idCard.text).toBe('330105********0027');
  form.weight.text = '58.5';
  await updateHealthArchive(form.toJson(archive.fileId));
  expect(stored?.data).toMatchObject({
    idCard,
    tenantFlag: 'A7',
    qzFileDisease: { diseBefore: '高血压' },
    weight: '58.5',
  });

  // One digit less leaves stars that nobody can correct.
  form.idCardTyped('330105********002');
  expect(form.idCard.text).toBe('');

  signIn(zhou);
  expect(await getHealthArchiveDetail()).toMatchObject({ name: '周慧琴', weight: 58.5 });
});
