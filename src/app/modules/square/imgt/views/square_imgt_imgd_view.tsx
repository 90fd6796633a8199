import { observer } from 'mobx-react-lite';
import { openChat } from '@/app/core/navigation/open_chat';
import { useController } from '@/app/core/navigation/use_controller';
import { PictureViewer } from '@/app/core/widgets/picture/picture_viewer';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { BottomSend } from '@/app/core/widgets/square/bottom_send';
import { SquareImgtImgdController } from '../controllers/square_imgt_imgd_controller';
import { TopLine } from '../widgets/top_line';
import css from './square_imgt_imgd_view.module.css';

/** The pictures of a post, with buttons to comment, like, chat and download. */
export const SquareImgtImgdView = observer(function SquareImgtImgdView() {
  const page = useController(SquareImgtImgdController);
  const { imgtDetail: post, currentPage, comments } = page;
  const { publisherUser: publisher } = post;
  return (
    <div className="screen">
      <TopLine post={post} />
      <ScrollView className={`grow ${css.pictures}`} onRefresh={page.refreshData}>
        <PictureViewer pictures={post.imagesList} start={currentPage} onChange={page.onImagePageChanged} />
      </ScrollView>
      <BottomSend
        comments={comments}
        type="complex"
        about={post.reaction}
        onChat={publisher && (() => openChat(publisher))}
        onDownload={page.downloadImage}
      />
    </div>
  );
});
