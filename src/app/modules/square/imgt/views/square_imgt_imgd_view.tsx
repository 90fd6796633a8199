import { useState } from 'react';
import type { Entry } from '@/app/core/navigation/entry';
import { openChat } from '@/app/core/navigation/open_chat';
import { useEntry } from '@/app/core/navigation/use_controller';
import { once } from '@/app/core/utils/once';
import { PictureViewer } from '@/app/core/widgets/picture/picture_viewer';
import { BottomSend } from '@/app/core/widgets/square/bottom_send';
import { TokenService } from '@/app/data/services/token_service';
import { savePicture } from '../save_picture';
import { TopLine } from '../widgets/top_line';

/** The pictures of a post, one at a time, with all that can be done about the post. */
export const SquareImgtImgdView = () => {
  const { args } = useEntry() as unknown as Entry<'/square/imgt/imgd'>;
  const { post, comments } = args;
  const { imagesList: pictures, publisherUser: publisher } = post;
  const isOwn = post.publisherId === TokenService.userId;
  const [place, setPlace] = useState(args.place);
  const [save] = useState(() => once(savePicture));
  return (
    <div className="screen">
      <TopLine post={post} />
      <div className="grow" style={{ minHeight: 0, background: '#000' }}>
        <PictureViewer pictures={pictures} start={args.place} onChange={setPlace} />
      </div>
      <BottomSend
        comments={comments}
        type="complex"
        about={post.reaction}
        onChat={publisher && !isOwn ? () => openChat(publisher) : undefined}
        onDownload={() => save(pictures[place] ?? '')}
      />
    </div>
  );
};
