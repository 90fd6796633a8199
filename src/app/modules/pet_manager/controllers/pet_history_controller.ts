import { makeAutoObservable, reaction } from 'mobx';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { onReturn } from '@/app/core/navigation/on_return';
import { Debounce } from '@/app/core/utils/debounce';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { msgSnackbar } from '@/app/core/widgets/msg_snackbar';
import type { PetAiHistoryItem } from '../data/pet_assistant_models';
import type { PetAiHistory } from './pet_ai_history';
import { PetManagerController } from './pet_manager_controller';

export const historyTitle = ({ title, targetName }: PetAiHistoryItem) => title || targetName || '新的对话';

/** The list of earlier conversations with the assistant, and its search. */
export class PetHistoryController implements Controller {
  readonly keyword = new TextController();
  readonly history: PetAiHistory;
  private readonly pet: PetManagerController;
  private readonly typing = new Debounce(350);
  readonly #endSearch: () => void;

  constructor(entry: Entry) {
    this.pet = entry.find(PetManagerController);
    this.history = this.pet.history;
    makeAutoObservable(this, {}, { autoBind: true });
    this.#endSearch = reaction(
      () => this.word,
      () => this.typing.call(this.search),
    );
    // The conversation that was opened may have new messages.
    onReturn(entry, this.search);
  }

  onInit() {
    this.search();
  }

  onClose() {
    this.#endSearch();
    this.typing.cancel();
  }

  private get word(): string {
    return this.keyword.text.trim();
  }

  /**
   * The server's results, which cover all messages. Until they arrive, the matches among the loaded conversations;
   * undefined if there are none, because only the server can tell that nothing matches.
   */
  get shown(): PetAiHistoryItem[] | undefined {
    const { aiHistory, keyword, failure } = this.history;
    if (keyword === this.word) return aiHistory;
    // Without a response, the results of a narrower search would pass for all.
    if (failure && !this.word.includes(keyword)) return undefined;
    const word = this.word.toLowerCase();
    const found = aiHistory?.filter((item) =>
      `${historyTitle(item)}\n${item.lastMessageContent}`.toLowerCase().includes(word),
    );
    return found?.length ? found : undefined;
  }

  search() {
    this.typing.cancel();
    return this.history.fetchAiHistory(this.word);
  }

  open({ conversationId }: PetAiHistoryItem) {
    nav.push('/pet-manager/chat', { session_id: conversationId, conversationId, load_history: true });
  }

  async remove({ conversationId }: PetAiHistoryItem) {
    if (!(await this.history.deleteAiConversation(conversationId)))
      return msgSnackbar('删除失败，请稍后重试');
    const { chat } = this.pet;
    if (chat.conversationId === conversationId) chat.isDeleted = true;
  }
}
