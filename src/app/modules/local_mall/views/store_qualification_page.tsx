import { useEntry } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { NetImage } from '@/app/core/widgets/net_image';
import { showPictures } from '@/app/core/widgets/picture/picture_viewer';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import css from './store_qualification_page.module.css';

/** A shop's licences. A tap opens them in the picture viewer. */
export const StoreQualificationPage = () => {
  const images = ((useEntry().arg('images') as string[] | undefined) ?? []).filter(Boolean);
  return (
    <div className="screen">
      <CommonAppBar title="店铺资质" />
      <ScrollView className="grow">
        {images.map((image, i) => (
          <button
            key={image}
            type="button"
            className={css.licence}
            aria-label={`资质${i + 1}`}
            onClick={() => showPictures(images, i)}
          >
            <NetImage url={image} width="100%" height={180} fit="fitWidth" isNeeded />
          </button>
        ))}
        {images.length === 0 && <EmptyState text="暂无营业资质" />}
      </ScrollView>
    </div>
  );
};
