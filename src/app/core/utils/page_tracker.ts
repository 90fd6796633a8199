import { type NavigationEvent, nav } from '@/app/core/navigation/navigator';
import { type BehaviorEvent, BehaviorReporter } from './behavior_reporter';

/** A page as the server counts visits to it. */
export interface TrackedPage {
  route: string;
  name: string;
  /** What looking at it counts as. */
  category: string;
}

/** What an event is about. */
export interface TrackedTarget {
  id?: unknown;
  name?: unknown;
}

export const trackedPages = (rows: [route: string, name: string, category: string][]) =>
  new Map(rows.map(([route, name, category]): [string, TrackedPage] => [route, { route, name, category }]));

/** Tells the server what residents look at and do in one area of the app. Nobody ever waits for it. */
export abstract class PageTracker {
  constructor(protected readonly reporter = BehaviorReporter.instance) {}

  /** Follows the pages from now on. */
  start() {
    nav.observers.add((event) => this.follow(event));
  }

  protected abstract follow(event: NavigationEvent): void;

  protected send(
    page: TrackedPage,
    level: string,
    category: string,
    { id, name }: TrackedTarget,
    more: Partial<BehaviorEvent> = {},
  ) {
    this.reporter.report({
      eventLevel1: level,
      categorySmall: category,
      pageUrl: page.route,
      pageName: page.name,
      targetId: String(id ?? ''),
      targetName: String(name ?? ''),
      ...more,
    });
  }
}
