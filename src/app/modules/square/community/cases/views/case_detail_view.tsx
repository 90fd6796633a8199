import type { ReactNode } from 'react';
import { Block } from '@/app/core/widgets/block';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { PictureGrid } from '@/app/core/widgets/picture/picture_grid';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { toast } from '@/app/core/widgets/toast';
import css from './case_views.module.css';

interface Props {
  title: string;
  /** The label of `type`. */
  typeLabel: string;
  type: string;
  /** The other answers. */
  lines: readonly [label: string, text: string][];
  pictures: string[];
  isHandled: boolean;
  top?: ReactNode;
  onFeedback: () => void;
  onWithdraw: () => void;
}

/** A repair or a complaint, and what the resident can do about it. */
export const CaseDetailView = (props: Props) => {
  const { title, typeLabel, type, lines, pictures, isHandled, top, onFeedback, onWithdraw } = props;
  const withdraw = () => {
    onWithdraw();
    toast('暂未开通线上撤销，请联系物业');
  };
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title={title} />
      <ScrollView className="grow">
        {top}
        <Block title={typeLabel} action={<span className={css.text}>{type}</span>} />
        {lines.map(([label, text]) => (
          <Block key={label} title={label}>
            <p className={css.text}>{text}</p>
          </Block>
        ))}
        {pictures.length > 0 && (
          <Block title="图片">
            <PictureGrid pictures={pictures} />
          </Block>
        )}
      </ScrollView>
      {isHandled ? (
        <BottomBtn text="反馈" onTap={onFeedback} />
      ) : (
        <BottomBtn text="撤销" look="soft" onTap={withdraw} />
      )}
    </div>
  );
};
