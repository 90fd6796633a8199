import { type Model, model, textRule } from '@/app/core/utils/readers';

/** A search that the resident made before. */
export const SearchModel = model({ content: textRule()('content') });
export type SearchModel = Model<typeof SearchModel>;
