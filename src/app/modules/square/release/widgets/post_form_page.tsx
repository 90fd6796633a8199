import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useRef } from 'react';
import type { Once } from '@/app/core/utils/once';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { PrimaryTag } from '@/app/core/widgets/element/primary_tag';
import { TextField } from '@/app/core/widgets/element/text_field';
import { Icon } from '@/app/core/widgets/icon';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import arrow from '@/assets/images/arrow_right.svg?raw';
import pin from '@/assets/images/location_simple.svg?raw';
import shapes from '@/assets/images/shapes.svg?raw';
import { longestText } from '../controllers/description';
import type { PostForm } from '../controllers/post_form';
import { AiLine } from './ai_line';
import css from './post_form_page.module.css';

interface Props {
  form: PostForm;
  /** The pictures, or the film. */
  children: ReactNode;
  onPublish: Once<[], unknown>;
}

/** The page on which posts of pictures and of films are written. */
export const PostFormPage = ({ form, children, onPublish }: Props) => (
  <div className="screen">
    <CommonAppBar title="发布" actions={<PrimaryBtn text="发布" size="low" onTap={onPublish} />} />
    <ScrollView className="grow">
      <div className={css.media}>{children}</div>
      <ReleaseEditor form={form} />
    </ScrollView>
  </div>
);

const ReleaseEditor = observer(function ReleaseEditor({ form }: { form: PostForm }) {
  const { description, wording, category, locationText, visibleRangeStr } = form;
  return (
    <section className={css.fields}>
      <AiLine wording={wording} />
      <DescriptionField form={form} />
      {description.mentioned.length > 0 && (
        <div className={css.people}>
          {description.mentioned.map((friend) => (
            <PrimaryTag
              key={String(friend.userId)}
              text={`@${friend.nickName}`}
              onDelete={() => description.removeAtUser(friend)}
            />
          ))}
        </div>
      )}
      <div className={css.tools}>
        <button type="button" className="btn mini soft" onClick={description.insertTopic}>
          # 加话题
        </button>
        <button type="button" className="btn mini soft" onClick={() => description.insertAtUser()}>
          @ TA
        </button>
      </div>
      <div className={css.where}>
        <button type="button" className="teal" onClick={form.onLocation}>
          <Icon svg={pin} color="currentColor" />
          <span className="cut">{locationText}</span>
        </button>
        <button type="button" onClick={form.onPermission}>
          {visibleRangeStr}
          <Icon svg={arrow} size="var(--icon)" />
        </button>
      </div>
      <button type="button" className={`press ${css.category}`} onClick={form.onCategory}>
        <Icon svg={shapes} />
        <span className="grow">内容分类</span>
        {category ? <span className="teal">{category}</span> : '请选择'}
        <Icon svg={arrow} size="var(--icon)" />
      </button>
    </section>
  );
});

/** Only looks for a new "@" once the input method has finished composing. */
function DescriptionField({ form: { description } }: { form: PostForm }) {
  const isComposing = useRef(false);
  useEffect(description.moveToEnd, []);
  return (
    <div
      className={css.text}
      onCompositionStart={() => {
        isComposing.current = true;
      }}
      onCompositionEnd={() => {
        isComposing.current = false;
        description.noteEdit();
      }}
    >
      <TextField
        controller={description.text}
        focusNode={description.field}
        hintText="发布超过10个字的帖子能获得更多流量哦～"
        maxLength={longestText}
        lines={8}
        onChanged={() => isComposing.current || description.noteEdit()}
      />
    </div>
  );
}
