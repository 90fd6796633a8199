import { afterEach, beforeEach, expect, test } from 'vitest';
import { deleteCommunityPosts } from '@/app/data/providers/mine';
import { deleteListings, updateListingPrice, updateListingShelf } from '@/app/data/providers/my_listings';
import { PetAiHistory } from '@/app/modules/pet_manager/controllers/pet_ai_history';
import { PetManagerApi } from '@/app/modules/pet_manager/data/pet_manager_api';
import { type Listing, listingsOf } from '../../../server/shared/listings.ts';
import type { StandIn } from '../../../server/stand_in.ts';
import { signIn, startServer, stopServer, xiaoman } from '../stand_in.ts';

let server: StandIn;
beforeEach(async () => {
  server = await startServer();
  signIn(xiaoman);
});
afterEach(stopServer);

const own = (kind: Listing['kind']) =>
  listingsOf(server.world).find((one) => one.owner.phone === xiaoman && one.kind === kind) ??
  expect.fail(`nothing of the kind ${kind}`);

/** Each answers the path that it asks, and what to do. */
const changes: Record<string, () => Promise<[path: string, change: () => Promise<unknown>]>> = {
  async 'a thing leaves the shelf'() {
    const { id } = own('secondHand');
    return ['community/secondHandItem', () => updateListingShelf('secondHand', id, false)];
  },
  async 'a job gets another price'() {
    const { id } = own('gig');
    return ['community/gigPost', () => updateListingPrice('job', id, 12.34)];
  },
  async 'a thing is deleted'() {
    const { id } = own('secondHand');
    return [`community/secondHandItem/${id}`, () => deleteListings('secondHand', [id])];
  },
  async 'an article is deleted'() {
    const { id } = own('article');
    return [`community/posts/${id}`, () => deleteCommunityPosts([id])];
  },
  async 'a talk with the assistant is deleted'() {
    const [talk] = await PetManagerApi.fetchAiHistory();
    const id = talk?.conversationId ?? '';
    const remove = async () => {
      if (!(await new PetAiHistory().deleteAiConversation(id))) throw new Error('it is still there');
    };
    return [`im/conversations/ai/${id}`, remove];
  },
};

test.each(Object.entries(changes))('%s: a lost answer is no failure, a lost request is', async (_, begin) => {
  const [path, change] = await begin();
  server.control.next(path, { drop: true });
  await expect(change()).rejects.toThrow();
  server.control.next(path, { lose: true });
  await change();
});
