import { makeAutoObservable, observableRef } from 'mobx';
import { ensureDone } from '@/app/core/utils/ensure_done';
import { loadFailureText } from '@/app/core/utils/failure';
import type { PetAiHistoryItem } from '../data/pet_assistant_models';
import { PetManagerApi } from '../data/pet_manager_api';

/** The resident's earlier conversations with the assistant. */
export class PetAiHistory {
  /** Missing until the first load. */
  aiHistory?: PetAiHistoryItem[] = undefined;
  /** What the list was searched for. */
  keyword = '';
  /** Why the newest load has failed. */
  failure = '';
  /** Counts loads. Only the response to the newest is used. */
  #request = 0;
  #deletions = 0;

  constructor() {
    makeAutoObservable(this, { aiHistory: observableRef }, { autoBind: true });
  }

  /** Keeps the list when the server can't be reached. */
  async fetchAiHistory(keyword = ''): Promise<void> {
    const request = ++this.#request;
    const deletions = this.#deletions;
    try {
      const items = await PetManagerApi.fetchAiHistory(keyword);
      if (request !== this.#request) return;
      // The response may still contain a conversation that was deleted meanwhile.
      if (deletions !== this.#deletions) return await this.fetchAiHistory(keyword);
      this.aiHistory = items;
      this.keyword = keyword;
      this.failure = '';
    } catch (error) {
      if (request === this.#request) this.failure = loadFailureText(error);
    }
  }

  /** Resolves to whether the conversation is deleted. */
  async deleteAiConversation(conversationId: string): Promise<boolean> {
    const id = conversationId.trim();
    if (!id) return false;
    try {
      await ensureDone(
        () => PetManagerApi.deleteAiConversation(id),
        async () =>
          (await PetManagerApi.fetchAiHistory()).every(({ conversationId }) => conversationId !== id),
      );
    } catch {
      return false;
    }
    this.#deletions++;
    this.aiHistory = this.aiHistory?.filter((item) => item.conversationId !== id);
    return true;
  }
}
