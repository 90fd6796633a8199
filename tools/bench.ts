// `npm run bench`: measures the start, the change of pages and scrolling, with the CPU slowed down four times.
import { chromium } from 'playwright-core';
import { startStandIn } from '../server/stand_in.ts';
import buildApp from '../tests/flows/build.ts';
import { scrollChat } from './bench_chat.ts';
import { swipeFilms } from './bench_feed.ts';
import { scrollCards } from './bench_list.ts';
import { openSignIn } from './bench_sign_in.ts';
import { startSignedIn } from './bench_start.ts';
import { chromiumPath } from './chromium.ts';

const slowdown = 4;
const rounds = 3;

const removeBuild = await buildApp();
const standIn = await startStandIn();
const browser = await chromium.launch({ executablePath: chromiumPath() });

function median<Round>(rounds: Round[], value: (round: Round) => number) {
  const values = rounds.map(value).sort((a, b) => a - b);
  return Math.round(values[values.length >> 1] ?? 0);
}

const signIns: Awaited<ReturnType<typeof openSignIn>>[] = [];
const starts: Awaited<ReturnType<typeof startSignedIn>>[] = [];
const lists: Awaited<ReturnType<typeof scrollCards>>[] = [];
const chats: Awaited<ReturnType<typeof scrollChat>>[] = [];
const feeds: Awaited<ReturnType<typeof swipeFilms>>[] = [];
for (let round = 1; round <= rounds; round++) {
  console.log(`Round ${round} of ${rounds}, some 90 seconds`);
  signIns.push(await openSignIn(browser, standIn, slowdown));
  starts.push(await startSignedIn(browser, standIn, slowdown));
  lists.push(await scrollCards(browser, standIn, slowdown));
  chats.push(await scrollChat(browser, standIn, slowdown));
  feeds.push(await swipeFilms(browser, standIn, slowdown));
}

console.table({
  'KiB until the sign-in page': { median: median(signIns, ({ bytes }) => bytes / 1024), limit: 200 },
  'ms to the first paint': { median: median(signIns, ({ paint }) => paint), limit: 625 },
  'ms to the sign-in page': { median: median(signIns, ({ seen }) => seen) },
  'ms from a tap to the next page': { median: median(signIns, ({ opened }) => opened), limit: 100 },
  'frames dropped in a push and a pop': { median: median(signIns, ({ late }) => late) },
  'ms until a signed-in resident sees the assistant': {
    median: median(starts, ({ ready }) => ready),
    limit: 800,
  },
  'ms of them without an answer to a tap': { median: median(starts, ({ blocked }) => blocked), limit: 250 },
  '% of frames late in a list of 2,000 cards': { median: median(lists, ({ calm }) => calm), limit: 2 },
  '% of frames late when that is flung': { median: median(lists, ({ flung }) => flung), limit: 10 },
  '% of frames late when it is flung on and on': { median: median(lists, ({ rushed }) => rushed) },
  '% of frames late in a chat of 1,000': { median: median(chats, ({ calm }) => calm), limit: 2 },
  '% of frames late when the chat is flung': { median: median(chats, ({ flung }) => flung), limit: 10 },
  '% of frames late when the chat is flung on and on': { median: median(chats, ({ rushed }) => rushed) },
  '% of frames late while films are swiped': { median: median(feeds, ({ late }) => late) },
  'ms from a swipe until the next film plays': {
    median: median(
      feeds.flatMap(({ starts }) => starts),
      (start) => start,
    ),
    limit: 200,
  },
});
await browser.close();
await standIn.close();
await removeBuild();
