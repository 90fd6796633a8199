import { expect, test } from 'vitest';
import { SignedOut } from '@/app/core/utils/failure';
import type { Int64 } from '@/app/core/utils/json_value';
import { addHealthRelationById } from '@/app/data/providers/health';
import { bindWearableHealthDevice } from '@/app/data/providers/health_devices';
import {
  deleteCommunityPosts,
  deleteCommunityWatchHistory,
  getCommunityWatchHistoryList,
} from '@/app/data/providers/mine';
import { deleteListings, updateListingPrice, updateListingShelf } from '@/app/data/providers/my_listings';
import { TokenService } from '@/app/data/services/token_service';
import { PetAiHistory } from '@/app/modules/pet_manager/controllers/pet_ai_history';
import { PetManagerApi } from '@/app/modules/pet_manager/data/pet_manager_api';
import { MusicLibrary } from '@/app/modules/square/camera/controllers/music_library';
import { DiscoveryRankController } from '@/app/modules/square/discovery/controllers/discovery_rank_controller';
import { ownArchive } from '../../../server/shared/families.ts';
import { type Listing, listingsOf } from '../../../server/shared/listings.ts';
import { chen, server, withServer, xiaoman } from '../stand_in.ts';

withServer({ as: xiaoman });

const own = (kind: Listing['kind']) =>
  listingsOf(server.world).find((one) => one.owner.phone === xiaoman && one.kind === kind) ??
  expect.fail(`nothing of the kind ${kind}`);

/** Each resolves with the path of the request and a function that makes the change. */
const changes: Record<string, () => Promise<[path: string, change: () => Promise<unknown>]>> = {
  async 'taking a used thing off the shelf'() {
    const { id } = own('secondHand');
    return ['community/secondHandItem', () => updateListingShelf('secondHand', id, false)];
  },
  async 'changing the price of a job'() {
    const { id } = own('gig');
    return ['community/gigPost', () => updateListingPrice('job', id, 12.34)];
  },
  async 'deleting a used thing'() {
    const { id } = own('secondHand');
    return [`community/secondHandItem/${id}`, () => deleteListings('secondHand', [id])];
  },
  async 'deleting an article'() {
    const { id } = own('article');
    return [`community/posts/${id}`, () => deleteCommunityPosts([id])];
  },
  async 'deleting an entry of the watch history'() {
    const { rows } = await getCommunityWatchHistoryList(1, '', TokenService.userId);
    const { id } = rows[0] ?? expect.fail('the watch history is empty');
    return [`community/watchHistory/${id}`, () => deleteCommunityWatchHistory([id])];
  },
  async 'deleting a conversation with the assistant'() {
    const [talk] = await PetManagerApi.fetchAiHistory();
    const id = talk?.conversationId ?? '';
    const remove = async () => {
      if (!(await new PetAiHistory().deleteAiConversation(id)))
        throw new Error('the conversation is still listed');
    };
    return [`im/conversations/ai/${id}`, remove];
  },
  async 'liking a neighbour on the honour roll'() {
    const page = new DiscoveryRankController();
    const find = (id: Int64) => page.members.value?.find((one) => one.id === id);
    await page.members.open();
    const neighbour =
      page.members.value?.find(({ liked }) => !liked) ?? expect.fail('all neighbours are liked already');
    const thank = async () => {
      await page.onLike(neighbour);
      if (!find(neighbour.id)?.liked) throw new Error('the neighbour is shown as not liked');
    };
    return [`points/points/honor-roll/${neighbour.id}/like`, thank];
  },
  async 'adding music to the favourites'() {
    const library = new MusicLibrary();
    await library.shown.open();
    const piece =
      library.shown.items.find(({ isFavorite }) => !isFavorite) ??
      expect.fail('all music is among the favourites already');
    const keep = async () => {
      await library.onMusicCollect(piece);
      if (!library.shown.items.find(({ id }) => id === piece.id)?.isFavorite)
        throw new Error('the music is not among the favourites');
    };
    return ['community/favorites/addOrDelFavorites', keep];
  },
  async 'binding a watch'() {
    const path = 'health/healthDevice/insertQztHealthDevice';
    return [path, () => bindWearableHealthDevice({ deviceCode: 'AXW2-1' })];
  },
  async 'adding a neighbour to the family'() {
    const { id } = ownArchive(server.world, server.world.byPhone(chen));
    return ['health/front/file/index/addRelationsById', () => addHealthRelationById(id, '师傅')];
  },
};

test.each(Object.entries(changes))(
  '%s succeeds when only the response gets lost, and fails when the request does',
  async (_, begin) => {
    const [path, change] = await begin();
    server.control.next(path, { loseRequest: true });
    await expect(change()).rejects.toThrow();
    server.control.next(path, { loseResponse: true });
    await change();
  },
);

test("a lost deletion doesn't pass for done when the sign-in has expired meanwhile", async () => {
  const { id } = own('article');
  server.control.next(`community/posts/${id}`, { loseRequest: true });
  server.control.next('community/my/videos/published', { envelope: { code: 401 } });
  await expect(deleteCommunityPosts([id])).rejects.toThrow(SignedOut);
});
