import { observer } from 'mobx-react-lite';
import type { Ref } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { Tabs } from '@/app/core/widgets/tabs';
import wink from '@/assets/images/pet/ic_mascot_wink.webp';
import { PetManagerController } from '../controllers/pet_manager_controller';
import css from './top_card.module.css';

/** Switches between the assistant and the chats. Below, an introduction to the assistant or the tabs of the chats. */
export const TopCard = observer(function TopCard({ ref }: { ref: Ref<HTMLElement> }) {
  const pet = useController(PetManagerController);
  const isAssistant = pet.topTab === 'assistant';
  return (
    <section ref={ref} className={`panel ${css.card}`}>
      <div className={css.halves} role="tablist">
        <button
          type="button"
          role="tab"
          aria-selected={isAssistant}
          onClick={() => pet.switchTopTab('assistant')}
        >
          宠物助手
        </button>
        <button
          type="button"
          role="tab"
          aria-selected={!isAssistant}
          onClick={() => pet.switchTopTab('chat')}
        >
          我的聊天
        </button>
      </div>
      {isAssistant ? (
        <button type="button" className={css.intro} onClick={() => pet.openAssistant()}>
          <img src={wink} alt="" />
          <span className="grow">
            <b>
              我是你的<span className="teal">智能助手</span>
            </b>
            <span className="cut">Hi，遇到什么问题了吗，可以点击问我哦～</span>
          </span>
        </button>
      ) : (
        <div className={css.words}>
          <Tabs
            words={['通讯录', '消息']}
            chosen={pet.chatSubTab === 'contacts' ? 0 : 1}
            onChoose={(tab) => pet.switchChatSubTab(tab === 0 ? 'contacts' : 'messages')}
          />
        </div>
      )}
    </section>
  );
});
