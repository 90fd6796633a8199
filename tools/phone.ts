// `npm run phone`: the projects for Android Studio and Xcode, made anew from the app and its settings.
import { build, loadEnv } from 'vite';
import { makeProjects, type Settings } from './phone_projects.ts';

await build({ logLevel: 'warn' });
await makeProjects('.', loadEnv('production', '.', '') as Settings);
console.log(
  'Made the projects. "npx cap open android" opens one in Android Studio, "npx cap open ios" the other in Xcode.',
);
