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
  /** Type, place and description, in this order, each with its label. */
  lines: readonly [label: string, text: string][];
  pictures: string[];
  isHandled: boolean;
  top?: ReactNode;
  onFeedback: () => void;
  onWithdraw: () => void;
}

/** A repair or a complaint, and what the resident can do about it. */
export const CaseDetailView = ({ title, lines, pictures, isHandled, top, ...on }: Props) => {
  const [[kind, type] = ['', ''], ...texts] = lines;
  const withdraw = () => {
    on.onWithdraw();
    toast('暂未开通线上撤销，请联系物业');
  };
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title={title} />
      <ScrollView className="grow">
        {top}
        <Block title={kind} action={<span className={css.text}>{type}</span>} />
        {texts.map(([label, text]) => (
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
        <BottomBtn text="反馈" onTap={on.onFeedback} />
      ) : (
        <BottomBtn text="撤销" look="soft" onTap={withdraw} />
      )}
    </div>
  );
};
