import { openPost } from '@/app/core/navigation/open_post';
import { useController } from '@/app/core/navigation/use_controller';
import { CardItem } from '@/app/core/widgets/card_item';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { Tabs } from '@/app/core/widgets/tabs';
import { SquareHomeController } from '../../home/controllers/square_home_controller';
import { DiscoveryController, shortcuts } from '../controllers/discovery_controller';
import css from '../widgets/discovery.module.css';
import { DiscoveryCarouselSlider } from '../widgets/discovery_carousel_slider';

const titles = shortcuts.map(({ title }) => title);

/** The 发现 channel: a carousel about the estate, shortcuts, and an endless list of posts. */
export const Discovery = () => {
  const { recommended, refreshData, onTabChanged } = useController(DiscoveryController);
  const { guideTargets } = useController(SquareHomeController);
  return (
    <ScrollView className={css.page} onRefresh={refreshData}>
      <div ref={guideTargets.honourRoll}>
        <DiscoveryCarouselSlider />
      </div>
      <div ref={guideTargets.shortcuts} className={css.shortcuts}>
        <Tabs words={titles} chosen={0} onChoose={onTabChanged} />
      </div>
      <div ref={guideTargets.recommended}>
        <InfiniteList
          list={recommended}
          itemBuilder={(card) => <CardItem model={card} onTap={openPost} showLike />}
        />
      </div>
    </ScrollView>
  );
};
