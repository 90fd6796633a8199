/*
 * Lists all the answers to a help request, as comments or as progress updates. The controller's
 * `isTalk` decides which: it sets the title and the empty text, and adds the field for writing a
 * comment. Pulling down refreshes the same list that the rows are drawn from.
 */
import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { TextField } from '@/app/core/widgets/element/text_field';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { errorTexts } from '../../error_texts';
import { AroundHelpResponseListController } from '../controllers/around_help_response_list_controller';
import { MessageItem } from '../widgets/message_item';
import css from './around_help_response_list_view.module.css';

export const AroundHelpResponseListView = observer(function AroundHelpResponseListView() {
  const { isTalk, list, comment } = useController(AroundHelpResponseListController);
  // Each message is copied with its `children` emptied, so the row is drawn without replies while
  // the message held by the list keeps them. The keyboard's send key and the button both call
  // `comment.submit`, so any check on the text belongs there and not in either of them.
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title={isTalk ? '全部评论' : '帮助动态'} />
      <ScrollView className="grow" onRefresh={list.refresh}>
        <InfiniteList
          list={list}
          columns={1}
          errorTexts={errorTexts}
          itemBuilder={(message) => (
            <div className={css.card}>
              <MessageItem message={{ ...message, children: [] }} />
            </div>
          )}
          empty={<EmptyState text={isTalk ? '暂无评论' : '暂无帮助动态'} />}
        />
      </ScrollView>
      {isTalk && (
        <footer className={css.say}>
          <TextField
            controller={comment.text}
            focusNode={comment.field}
            hintText="发表你的评论~"
            maxLength={50}
            actionKey="send"
            onSubmitted={comment.submit}
          />
          <button type="button" onClick={comment.submit}>
            +评论
          </button>
        </footer>
      )}
    </div>
  );
});
