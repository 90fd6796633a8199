import { makeAutoObservable, observableRef } from 'mobx';
import { asMap, isMap, type Json, parseBool, textOf } from '@/app/core/utils/json_value';
import {
  countRule,
  listOf,
  type Model,
  model,
  nameOf,
  readDate,
  readJson,
  textRule,
} from '@/app/core/utils/readers';
import { publicName } from '@/app/data/models/user_info_model';
import { clock } from '@/platform/clock';

const text = textRule({ pick: 'filled' });
const trimmed = textRule({ pick: 'filled', trim: true });
const feedText = textRule({ pick: 'filled', trim: true, nullText: true });
const present = textRule();
const count = countRule({ pick: 'readable' });

/** Whether a link is a web address. Links in answers come from outside, so nothing else is opened. */
export const isWebAddress = (address: unknown) => /^https?:\/\//i.test(String(address));

const link = text('detailUrl', 'linkUrl', 'url', 'webUrl', 'jumpUrl');

/** A card under an answer: a product, a shop, a sight, an activity. */
export const PetAiCardItem = model({
  title: text('title', 'name', 'productName', 'spotName', 'activityName'),
  subtitle: text('subtitle', 'desc', 'description', 'address', 'content'),
  image: text('image', 'imageUrl', 'cover', 'pic', 'avatar'),
  price: text('price', 'amount', 'salePrice'),
  tag: text('tag', 'label', 'typeName'),
  detailUrl: (json) => (isWebAddress(link(json)) ? link(json) : ''),
  raw: (json) => json,
});
export type PetAiCardItem = Model<typeof PetAiCardItem>;

/** What an answer is about. */
export type PetCardTaskType = 'text' | 'scenic' | 'activity' | 'order' | 'payment';

const taskTypes = {
  scenic: ['scenic', 'spot', '景点', '1'],
  activity: ['activity', 'community', '社区活动', '2'],
  order: ['order', 'food', '点单', '3'],
  payment: ['payment', 'pay', '支付', '4'],
};

/** A whole answer of the assistant, however the question was asked. */
export const PetAiStreamResult = model({
  answer: present('answer'),
  messageId: present('message_id'),
  emotion: present('emotion'),
  emoji: present('emoji'),
  taskType: (json): PetCardTaskType => nameOf(taskTypes, present('task_type', 'taskType')(json)) ?? 'text',
  cards: listOf('cards', PetAiCardItem),
  /** Speech as base64 text. */
  audio: ({ audio }) => String((isMap(audio) ? audio.data : audio) ?? ''),
});
export type PetAiStreamResult = Model<typeof PetAiStreamResult>;

export type PetChatRole = 'user' | 'assistant';

/** Stands in a bubble until the first words are there. */
export const waitingText = '……';
/** Shown instead of `waitingText` after a question about a picture or a file. */
export const readingTexts = { picture: '正在识别中…', file: '正在读取文件…' };
const placeholders = [waitingText, ...Object.values(readingTexts)];

/** The text of a question that consists of a picture or a file alone. */
export const fileTexts = { picture: '[图片]', file: '[文件]' };

/** One message of the chat with the assistant. An answer's text grows while it arrives. */
export class PetChatMessage {
  time = new Date(clock.now());
  /** A picture or file that the resident sent. */
  imagePath?: string = undefined;
  fileName?: string = undefined;
  /** The picture or file itself, to ask about it again. Messages from the history lack it. */
  file?: File = undefined;
  messageId = '';
  /** False while the answer is still awaited or growing. */
  isComplete = true;
  /** Why there is no answer, or only a part of one. */
  failure = '';
  cards: PetAiCardItem[] = [];
  /** The answer's speech as base64 text. */
  audio = '';

  constructor(
    readonly role: PetChatRole,
    public text: string,
    fields: Partial<PetChatMessage> = {},
  ) {
    makeAutoObservable(Object.assign(this, fields), { cards: observableRef, file: observableRef });
  }

  /** The text, or an empty one if it only stands for a picture or file. */
  get words(): string {
    const hasFile = Boolean(this.imagePath || this.fileName);
    return hasFile && Object.values(fileTexts).includes(this.text) ? '' : this.text;
  }

  /** The text to read aloud, copy or share. Half an answer says so there, too: the rest may be a warning. */
  get quote(): string {
    const isWhole = this.isComplete && !this.failure;
    return isWhole || !this.text ? this.text : `${this.text}……（以上内容不完整）`;
  }

  /** Ends the answer with a failure. Text that has arrived stays. */
  fail(reason: string) {
    if (placeholders.includes(this.text)) this.text = '';
    this.failure = reason;
    this.isComplete = true;
  }
}

const conversationId = (json: Json) =>
  trimmed('conversationId', 'conversation_id', 'chatId')(json) ||
  trimmed('sessionId', 'session_id', 'id')(json);

/** An earlier conversation with the assistant. */
export const PetAiHistoryItem = model({
  conversationId,
  title: trimmed('title'),
  lastMessageContent: trimmed(
    'lastMessageContent',
    'last_message_content',
    'lastMessage',
    'last_message',
    'content',
    'message',
  ),
  lastMessageTime: (json) =>
    readDate(trimmed('lastMessageTime', 'last_message_time', 'lastMessageAt', 'updateTime')(json)),
  targetName: trimmed('targetName', 'target_name', 'name', 'nickName'),
  type: trimmed('type'),
  targetAvatar: trimmed('targetAvatar', 'target_avatar', 'avatar', 'avatarUrl'),
  isPinned: (json) => parseBool(json.isPinned ?? json.is_pinned),
  unreadCount: countRule()('unreadCount', 'unread_count', 'unread'),
});
export type PetAiHistoryItem = Model<typeof PetAiHistoryItem>;

export const PetRecommendFocusFeedAuthor = model({
  id: feedText('id', 'ownerId', 'userId'),
  nickName: publicName(feedText('nickName')),
  avatar: feedText('avatar'),
});

export const PetRecommendFocusFeedStats = model({
  viewCount: count('view_count', 'viewCount'),
  likeCount: count('like_count', 'likeCount'),
  commentCount: count('comment_count', 'commentCount'),
});

/** A post's text: plain, or a list of parts, sometimes once more wrapped in JSON. */
function description({ description: value }: Json): string {
  const parts = Array.isArray(value) ? value : readJson(String(value ?? ''));
  if (!Array.isArray(parts)) return text('description')({ description: value });
  return parts
    .map((part) => textOf(asMap(part).text))
    .filter((part) => part.trim())
    .join('\n');
}

function author(json: Json) {
  const user = asMap(json.publisherUser ?? json.publisher_user ?? json.author);
  return PetRecommendFocusFeedAuthor.fromJson(Object.keys(user).length ? user : json.author);
}

/** A post that the assistant recommends. */
export const PetRecommendFocusFeedItem = model({
  id: feedText('content_id', 'contentId', 'id', 'postId', 'dynamicId', 'targetId'),
  title: feedText('title'),
  description,
  coverUrl: feedText('cover_url', 'coverUrl', 'mediaUrl'),
  mediaUrl: feedText('media_url', 'mediaUrl'),
  location: feedText('location'),
  stats: (json) => PetRecommendFocusFeedStats.fromJson(json.stats),
  author,
  isVideo: (json) => ['2', 'video'].includes(feedText('type')(json).toLowerCase()),
  titleText: (json) => feedText('title')(json) || description(json).trim() || '动态内容',
  authorNameText: (json) => author(json).nickName || '匿名作者',
  publishDateText: (json) => feedText('publish_time', 'publishTime', 'createdAt')(json).slice(0, 10),
  raw: (json) => json,
});
export type PetRecommendFocusFeedItem = Model<typeof PetRecommendFocusFeedItem>;

const posts = (key: string) => listOf(key, PetRecommendFocusFeedItem);

/** The recommended posts: one mixed list, or one of the two lists by kind. */
export const PetRecommendFocusFeedModel = {
  fromJson(value: unknown) {
    const reply = asMap(value);
    const json = isMap(reply.data) && !('posts' in reply) ? reply.data : reply;
    const mixed = posts('posts')(json);
    const currentItems = mixed.length
      ? mixed
      : posts(feedText('type')(json) === '2' ? 'video' : 'image_text')(json);
    return { currentItems };
  },
};
