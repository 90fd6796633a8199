import { makeAutoObservable, observable } from 'mobx';
import { services } from '@/app/core/services';
import { isMap, type Json } from '@/app/core/utils/json_value';
import { textRule } from '@/app/core/utils/readers';
import { msgSnackbar } from '@/app/core/widgets/msg_snackbar';
import { EmotionController } from '@/emotions/providers/emotion_controller';
import { PetChatMessage, type PetChatRole } from '../data/pet_assistant_models';
import { ownUserId, PetManagerApi } from '../data/pet_manager_api';
import { PetAiWsClient } from '../services/pet_ai_ws_client';
import type { PetManagerController } from './pet_manager_controller';

export const waitingText = '……';

const standingId = 'default_user';
const idKeys = ['conversationId', 'conversation_id', 'chatId', 'chat_id', 'sessionId', 'session_id', 'id'];
const wrappers = ['conversation', 'chat', 'result', 'data', 'rows'];
const idOf = textRule({ pick: 'filled', trim: true });

/** The id of a conversation in a server's record, or in what the record wraps. */
export function readConversationId(record: Json, depth = 0): string {
  const id = idOf(...idKeys)(record);
  if (id || depth === 2) return id;
  for (const inner of wrappers.map((key) => record[key]).filter(isMap)) {
    const found = readConversationId(inner, depth + 1);
    if (found) return found;
  }
  return '';
}

const sameMessage = ({ messageId, role, time, text }: PetChatMessage) =>
  messageId ? `id:${messageId}` : `${role}|${time.getTime()}|${text}`;

/**
 * One conversation with the assistant. Another conversation is another object, so an answer or a page of history that
 * comes late ends up where it belongs, unseen.
 */
export class PetAiChat {
  conversationId = standingId;
  readonly chatMessages = observable.array<PetChatMessage>([], { deep: false });
  inputText = '';
  /** The server knows the conversation. */
  isOpen = false;
  isLoadingHistory = false;
  hasFailed = false;
  /** The server may have older messages than the ones shown. */
  hasOlder = false;
  /** Completes once the conversation has its id; questions wait for that. */
  ready: Promise<void> = Promise.resolve();

  /** The answer that the open question is waiting for. */
  private answering?: PetChatMessage = undefined;
  private client?: PetAiWsClient = undefined;
  private historyPage = 0;
  private isClosed = false;

  constructor(private readonly pet: PetManagerController) {
    makeAutoObservable<this, 'pet' | 'client' | 'historyPage' | 'isClosed'>(
      this,
      { chatMessages: false, pet: false, client: false, ready: false, historyPage: false, isClosed: false },
      { autoBind: true },
    );
  }

  get isAiReplying() {
    return this.answering !== undefined;
  }

  get isNew() {
    return this.isOpen && this.chatMessages.length === 0;
  }

  /** Starts a new conversation, or goes on with the resident's standing one. */
  initializeAiChat(createNew: boolean, preferredId: string): Promise<void> {
    this.ready = this.open(createNew, preferredId);
    return this.ready;
  }

  /** Shows an earlier conversation. */
  async openHistory(conversationId: string) {
    this.conversationId = conversationId.trim() || standingId;
    this.hasFailed = false;
    try {
      await this.loadChatHistory();
      this.isOpen = true;
    } catch {
      this.hasFailed = true;
    }
  }

  /** The next ten older messages, above the ones in view. */
  async loadChatHistory() {
    // The first page takes the place of what is shown; an answer that is still growing must not lose its bubble.
    if (this.isLoadingHistory || this.chatMessages.some((message) => !message.isComplete)) return;
    this.isLoadingHistory = true;
    try {
      const page = this.historyPage + 1;
      const messages = await PetManagerApi.aiLoadChatHistory(this.conversationId, page);
      const known = new Set(page === 1 ? [] : this.chatMessages.map(sameMessage));
      const older = messages.filter((message) => {
        const key = sameMessage(message);
        return !known.has(key) && known.add(key);
      });
      this.hasOlder = older.length > 0;
      if (!this.hasOlder) return;
      if (page === 1) this.chatMessages.replace(older);
      else this.chatMessages.unshift(...older);
      this.historyPage = page;
    } finally {
      this.isLoadingHistory = false;
    }
  }

  setInput(text: string) {
    this.inputText = text;
  }

  async sendCurrentMessage() {
    const text = this.inputText.trim();
    if (!text) return;
    this.inputText = '';
    this.chatMessages.push(new PetChatMessage('user', text));
    await this.ask(text, this.addWaitingAnswer());
  }

  /** Asks the question of this answer once more; the new answer takes its place. */
  async regenerateAnswer(answer: PetChatMessage) {
    if (this.isAiReplying || !answer.isComplete || answer.role !== 'assistant') return;
    const place = this.chatMessages.indexOf(answer);
    const question = this.chatMessages.slice(0, Math.max(place, 0)).findLast(({ role }) => role === 'user');
    if (question?.imagePath || question?.fileName) return msgSnackbar('图片或文件问题请重新发送');
    if (!question?.text.trim()) return;
    this.pet.speech.stopSpeechOutput();
    const { text, messageId, cards, audio } = answer;
    Object.assign(answer, { text: waitingText, messageId: '', cards: [], audio: '', isComplete: false });
    await this.ask(question.text, answer, (reason) => {
      Object.assign(answer, { text, messageId, cards, audio });
      msgSnackbar(reason);
    });
  }

  /** 小屿 says something that needs no server. */
  receiveLocalSocketMessage(text: string) {
    if (text.trim()) this.chatMessages.push(new PetChatMessage('assistant', text.trim()));
  }

  addWaitingAnswer(): PetChatMessage {
    const answer = new PetChatMessage('assistant', waitingText, { isComplete: false });
    this.chatMessages.push(answer);
    return answer;
  }

  close() {
    this.isClosed = true;
    this.answering = undefined;
    this.client?.close();
  }

  private async ask(
    question: string,
    answer: PetChatMessage,
    onRefused = (reason: string) => {
      answer.text = reason;
    },
  ) {
    services.maybe(EmotionController)?.clearPendingGesture();
    this.answering ??= answer;
    await this.ready;
    if (this.isClosed) return;
    this.client ??= new PetAiWsClient({ sessionId: this.conversationId, userId: this.pet.userId });
    const settle = () => {
      answer.isComplete = true;
      if (this.answering === answer) this.answering = undefined;
    };
    await this.client.sendText(question, {
      onChunk: (text) => {
        answer.text = text;
      },
      onDone: (result) => {
        const { messageId, cards, audio } = result;
        Object.assign(answer, { text: result.answer || answer.text, messageId, cards, audio });
        settle();
        this.pet.speech.playAiResponse(result);
      },
      onError: (reason) => {
        onRefused(reason);
        settle();
      },
    });
  }

  private async open(createNew: boolean, preferredId: string) {
    this.conversationId = preferredId.trim() || standingId;
    try {
      const record = await (createNew ? PetManagerApi.createAiConversation() : PetManagerApi.fetchAiFriend());
      this.conversationId = readConversationId(record) || this.conversationId;
      const last = idOf('lastMessageContent')(record);
      this.hasOlder = last !== '' && !createNew;
      if (this.hasOlder)
        this.chatMessages.unshift(new PetChatMessage(this.roleOf(record.lastMessageSender), last));
      this.isOpen = true;
    } catch {
      // The question itself will tell when the server can't be reached.
    }
  }

  private roleOf(sender: unknown): PetChatRole {
    const name = String(sender ?? '')
      .trim()
      .toLowerCase();
    const own = ['user', 'self', 'me', this.pet.userId.toLowerCase(), ownUserId()];
    return name && own.includes(name) ? 'user' : 'assistant';
  }
}
