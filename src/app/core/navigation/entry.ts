import type { ComponentType } from 'react';
import { runSafely } from '@/app/core/handle_error';
import { services, type Type } from '@/app/core/services';
import type { nav } from './navigator';
import type { Known, Opening, PageArgs, PageResult } from './page_types';
import { StackItem } from './stack_item';

/** The logic behind a screen. Its constructor gets the page's `Entry`, and it lives as long as that. */
export interface Controller {
  /** Called after the constructor: read the arguments, start the first load. */
  onInit?(): void;
  /** Called once the screen has been drawn for the first time. */
  onReady?(): void;
  /** Called when the screen closes: stop timers, sockets, players. */
  onClose?(): void;
}

/** `never` lets constructors take the typed entry of their page, such as `Entry<'/address/info'>`. */
type ControllerType<T> = new (entry: never) => T;

/** What a route opens: its view, and the binding that says which controllers it needs. */
export interface Page {
  view: ComponentType;
  binding?: (entry: Entry) => void;
}

export const page = (view: ComponentType, binding?: (entry: Entry) => void): Page => ({ view, binding });

/**
 * One page on the navigation stack: its name, its arguments and the controllers made for it.
 * A controller is looked up here first, then in the pages underneath, then among the permanent services.
 */
export class Entry<Name extends string = string> extends StackItem {
  #controllers = new Map<unknown, Controller>();
  #makers = new Map<unknown, () => Controller>();
  #drawn = false;
  /** For calls: pages and dialogs that open meanwhile go under this page instead of covering it. */
  staysOnTop = false;
  /** The animation with which the page opens. */
  motion: 'none' | 'slide' | 'fade' = 'slide';

  constructor(
    readonly name: string,
    readonly view: ComponentType,
    /** Whatever the opener passed, including live objects. */
    readonly args: PageArgs<Name>,
    /** The query of the opened name, as in "/mall/group-detail?productId=17". */
    readonly params: Record<string, string>,
    readonly below: Entry | undefined,
    private readonly navigator: Pick<typeof nav, 'close' | 'replace'>,
  ) {
    super();
  }

  /** One argument, when the arguments are a map. */
  arg(key: string): unknown {
    return typeof this.args === 'object' && this.args !== null
      ? (this.args as Record<string, unknown>)[key]
      : undefined;
  }

  /** Closes this page, even if others have been opened above it, and passes `result` to its opener. */
  close = (result?: PageResult<Name>) => this.navigator.close(this, result);

  /** Opens another page in place of this one, below any pages above it. Does nothing if this page has been closed. */
  replace<Target extends string>(target: Known<Target>, ...[args]: Opening<Target>) {
    const opened = this.navigator.replace(this as unknown as Entry, target, args);
    return opened as Promise<PageResult<Target> | undefined>;
  }

  /** Makes the controller now, or takes the one that a page underneath already has. */
  put<T extends object>(type: ControllerType<T>, make = () => new type(this as never)): T {
    this.lazyPut(type, make);
    return this.find(type);
  }

  /** Like `put`, but makes the controller only when it is first looked up. */
  lazyPut<T extends object>(type: ControllerType<T>, make = () => new type(this as never)) {
    this.#makers.set(type, make);
  }

  find<T>(type: Type<T>): T {
    return this.maybe(type) ?? services.find(type);
  }

  maybe<T>(type: Type<T>): T | undefined {
    return (
      (this.#controllers.get(type) as T | undefined) ??
      this.#make(type) ??
      this.below?.maybe(type) ??
      services.maybe(type)
    );
  }

  #make<T>(type: Type<T>): T | undefined {
    const make = this.#makers.get(type);
    if (!make) return undefined;
    // Two pages of one route never share controllers, such as a resident's page opened from another resident's page.
    const shared = this.#madeBelow(type) ?? services.maybe(type);
    if (shared) return shared;
    const controller = make();
    this.#controllers.set(type, controller);
    controller.onInit?.();
    if (this.#drawn) requestAnimationFrame(() => this.isOpen && controller.onReady?.());
    return controller as T;
  }

  #madeBelow<T>(type: Type<T>): T | undefined {
    for (let entry = this.below; entry; entry = entry.below) {
      const made = entry.name === this.name ? undefined : entry.#controllers.get(type);
      // While this page slides out, it keeps the controller that it shows, even if the page below has closed as well.
      if (made && (entry.isOpen || !this.isOpen)) return made as T;
    }
    return undefined;
  }

  /** Called by the view after each mount; only the first counts. */
  drawn() {
    if (this.#drawn || !this.isOpen) return;
    this.#drawn = true;
    for (const controller of this.#controllers.values()) controller.onReady?.();
  }

  dispose() {
    for (const controller of [...this.#controllers.values()].reverse())
      runSafely(() => controller.onClose?.());
  }
}
