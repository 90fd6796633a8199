import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { listingLists } from '@/app/core/navigation/open_lists';
import { useEntry } from '@/app/core/navigation/use_controller';
import { CardItem } from '@/app/core/widgets/card_item';
import { ImgBgBackBar } from '@/app/core/widgets/img_bg_back_bar';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { itemToCardModel } from '@/app/data/models/listing';
import type { ListingKind } from '@/app/data/models/my_listing';
import { ListingHomeController } from '../controllers/listing_home_controller';
import { listingPages } from '../listing_pages';
import css from './listing.module.css';

export const ListingHomeView = observer(function ListingHomeView({ kind }: { kind: ListingKind }) {
  const entry = useEntry();
  const [search] = useState(() => new ListingHomeController(kind));
  useEffect(() => listingLists.follow(entry, search.list.renew), [entry, search]);
  const { title, picture, detail } = listingPages[kind];
  return (
    <ScrollView className={css.page} onRefresh={search.list.refresh}>
      <ImgBgBackBar
        title={title}
        backgroundImage={picture}
        searchController={search.isOpen ? search.typed : undefined}
        focusNode={search.focus}
        onSearchTap={search.openSearch}
        onSubmit={search.submitSearch}
        onCancel={search.cancelSearch}
      />
      <InfiniteList
        list={search.list}
        empty={search.word ? <EmptyState text={`没有找到“${search.word}”`} /> : undefined}
        itemBuilder={(listing) => (
          <CardItem model={itemToCardModel(listing)} onTap={() => nav.push(detail, listing.id)} showPrice />
        )}
      />
    </ScrollView>
  );
});
