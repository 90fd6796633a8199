import { parseBool } from '@/app/core/utils/json_value';
import { type Model, model, textRule } from '@/app/core/utils/readers';

const text = textRule();

/** What the server says about newer versions of the app. */
export const AppUpdateCheck = model({
  needUpdate: (json) => parseBool(json.needUpdate),
  forceUpdate: (json) => parseBool(json.forceUpdate),
  downloadUrl: text('downloadUrl', 'updateUrl'),
  versionName: text('versionName', 'latestVersionName', 'version'),
  releaseNotes: text('releaseNotes', 'updateContent', 'content'),
});
export type AppUpdateCheck = Model<typeof AppUpdateCheck>;
