import { expect, test } from 'vitest';
import {
  getSocialAssistRecords,
  offShelfSocialAssist,
  signUpCommunityActivity,
} from '@/app/data/providers/community_life';
import { activitiesOf } from '../../../server/shared/activities.ts';
import { server, signIn, withServer, xiaoman } from '../stand_in.ts';

withServer();

test.each([{ loseResponse: true }, { loseRequest: true }])(
  'signing up for an activity registers once when the request or its response gets lost: %o',
  async (answer) => {
    const resident = signIn(xiaoman);
    const isMine = (one: { resident: unknown }) => one.resident === resident;
    const open = activitiesOf(server.world).find(
      ({ closes, signUps }) => closes > server.world.now() && !signUps.some(isMine),
    );
    if (!open) throw new Error('there is nothing to sign up for');
    server.control.next('community/front/activity/reg', answer);
    await signUpCommunityActivity(open.id);
    expect(open.signUps.filter(isMine)).toHaveLength(1);
  },
);

test('closing a project fails when the request gets lost, but not when only its response does', async () => {
  signIn(xiaoman);
  const mine = async () => (await getSocialAssistRecords('issued', 1, 20)).rows;
  const project = (await mine()).find(({ isOffShelf }) => !isOffShelf);
  if (!project) throw new Error('there is no open project');
  const close = () => offShelfSocialAssist(project.id);
  server.control.next('community/social/offShelf', { loseRequest: true });
  await expect(close()).rejects.toThrow('网络连接失败');
  server.control.next('community/social/offShelf', { loseResponse: true });
  await close();
  expect((await mine()).find(({ id }) => id === project.id)?.isOffShelf).toBe(true);
});
