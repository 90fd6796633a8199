import { type NavigationEvent, nav } from '@/app/core/navigation/navigator';
import type { RouteName } from '@/app/core/navigation/page_types';
import { type BehaviorEvent, BehaviorReporter } from './behavior_reporter';

/** A page as the server counts visits to it. */
export interface TrackedPage {
  route: string;
  name: string;
  /** The category under which a visit is reported. */
  category: string;
}

/** What an event is about. */
export interface TrackedTarget {
  id?: unknown;
  name?: unknown;
}

export const trackedPages = (rows: [route: RouteName, name: string, category: string][]) =>
  new Map(rows.map(([route, name, category]): [string, TrackedPage] => [route, { route, name, category }]));

/** Reports to the server what residents view and do in one area of the app. Nothing waits for these reports. */
export abstract class PageTracker {
  constructor(protected readonly reporter = BehaviorReporter.instance) {}

  /** Starts to follow the navigation. Called at every sign-in; only the first call has an effect. */
  start() {
    nav.observers.add(this.#observer);
  }

  readonly #observer = (event: NavigationEvent) => this.follow(event);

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
