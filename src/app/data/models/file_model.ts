import { type Model, model, textRule } from '@/app/core/utils/readers';

const text = textRule();

/** A file that the server keeps. */
export const FileModel = model({ url: text('url'), name: text('name') });
export type FileModel = Model<typeof FileModel>;
