import { nav } from '@/app/core/navigation/navigator';
import { openChat } from '@/app/core/navigation/open_chat';
import { listingLists } from '@/app/core/navigation/open_lists';
import { Failure } from '@/app/core/utils/failure';
import type { Int64 } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { once } from '@/app/core/utils/once';
import { Comments } from '@/app/core/widgets/square/comments';
import { type Listing, reactionKinds } from '@/app/data/models/listing';
import type { ListingKind } from '@/app/data/models/my_listing';
import { getCollect, getLike } from '@/app/data/providers/like';
import { getListing } from '@/app/data/providers/listings';
import { TokenService } from '@/app/data/services/token_service';
import { ensureSignedIn } from '@/app/modules/community_life/ensure_signed_in';
import { listingPages } from '../listing_pages';
import { toOrderBuyModel } from '../to_order_buy_model';

/** One listing (a used thing, a home or a job) with its comments. */
export class ListingDetailController {
  readonly listing = new Loaded<Listing>(() => this.fetch());
  readonly messages: Comments;

  constructor(
    private readonly kind: ListingKind,
    private readonly id: Int64,
  ) {
    this.messages = Comments.of(reactionKinds[kind], id, 10);
  }

  private async fetch() {
    this.messages.list.open();
    const listing = await getListing(this.kind, this.id);
    this.askReactions(listing);
    return listing;
  }

  /** Loads whether the resident has liked or favourited the listing. The page doesn't wait for this. */
  private askReactions({ reaction }: Listing) {
    if (!TokenService.isSignedIn) return;
    const of = [this.id, reactionKinds[this.kind], TokenService.userId] as const;
    const asked = Promise.all([getLike(...of), getCollect(...of)].map(orNothing));
    reaction.learn(asked.then(([isLiked, isFavorite]) => ({ isLiked, isFavorite })));
  }

  refreshData = () => Promise.all([this.listing.refresh(), this.messages.list.refresh()]);

  toChat = once(async () => {
    const { value } = this.listing;
    if (!value || !ensureSignedIn()) return;
    if (!value.seller.userId) throw new Failure(listingPages[this.kind].noSeller);
    await openChat(value.seller);
    // The seller may have lowered the price. Not awaited, so that the button works again at once.
    this.listing.refresh();
  });

  toBuy = once(async () => {
    if (!this.listing.value || !ensureSignedIn()) return;
    await nav.push('/order/square', toOrderBuyModel(this.listing.value));
    // The resident may have bought it.
    await this.listing.refresh();
    if (!this.listing.value.isOn) listingLists.refreshActiveLists();
  });
}

const orNothing = <T>(answer: Promise<T>) => answer.catch(() => undefined);
