export type Type<T> = abstract new (...args: never[]) => T;

/** The services that live as long as the app, one instance each, found by their class from anywhere. */
class Services {
  #made = new Map<unknown, unknown>();

  put<T>(type: Type<T>, service: T): T {
    this.#made.set(type, service);
    return service;
  }

  /** Undefined while the service has not been started (early start-up, tests). */
  maybe<T>(type: Type<T>): T | undefined {
    return this.#made.get(type) as T | undefined;
  }

  find<T>(type: Type<T>): T {
    const service = this.maybe(type);
    if (!service) throw new Error(`${type.name} has not been registered`);
    return service;
  }

  clear() {
    this.#made.clear();
  }
}

export const services = new Services();
