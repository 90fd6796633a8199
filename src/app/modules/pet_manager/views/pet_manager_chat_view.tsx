/*
 * Frames the assistant conversation with a title bar and a button for a new chat. The message list
 * and the input get no props, so they find the conversation for themselves.
 */
import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import newChat from '@/assets/images/pet/ic_chat_new.svg?raw';
import { PetManagerChatController } from '../controllers/pet_manager_chat_controller';
import { ChatInput } from '../widgets/chat_input';
import { MessageList } from '../widgets/message_list';
import css from './pet_manager_chat_view.module.css';

/** The conversation with the assistant, full screen. */
export const PetManagerChatView = observer(function PetManagerChatView() {
  // `newChat` is handed over as a bare click handler, so it must work without being called on the
  // controller.
  const page = useController(PetManagerChatController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar
        title="宠物助手"
        actions={
          <button type="button" className={css.new} aria-label="新对话" onClick={page.newChat}>
            <Icon svg={newChat} />
          </button>
        }
      />
      <MessageList />
      <ChatInput />
    </div>
  );
});
