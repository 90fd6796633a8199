import { EmptyState } from '@/app/core/widgets/states';

/** The resident's contacts and conversations. */
export const ChatHome = () => <EmptyState text="和邻居的聊天很快在这里见面" />;
