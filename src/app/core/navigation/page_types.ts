declare global {
  /**
   * What pages take and answer, so that nobody opens one with the wrong record. Each declares its own beside its binding:
   *
   *   declare global {
   *     interface PageTypes {
   *       '/address/info': { args?: AddressModel; result: true };
   *     }
   *   }
   */
  interface PageTypes {}
}

/** Names may be followed by a query, as in "/mall/group-detail?productId=17". */
type NameIn<Target> = Target extends `${infer Name}?${string}` ? Name : Target;
type RouteName = keyof typeof import('@/app/routes/app_pages').routes;

/** Names that are written out have to be those of pages; names that come from elsewhere are looked up when the page opens. */
export type Known<Target extends string> = string extends Target
  ? Target
  : NameIn<Target> extends RouteName | keyof PageTypes
    ? Target
    : never;

/** Pages that declare nothing take and answer nothing; those whose name is only known at run time, anything. */
type Declared<Target> = string extends Target
  ? { args?: unknown; result: unknown }
  : NameIn<Target> extends keyof PageTypes
    ? PageTypes[NameIn<Target>]
    : { args?: undefined; result: undefined };

export type PageArgs<Target> =
  Declared<Target> extends { args?: unknown } ? Declared<Target>['args'] : undefined;
export type PageResult<Target> = Declared<Target> extends { result: infer Result } ? Result : undefined;

/** The arguments of a page after its name: left out where the page can do without. */
export type Opening<Target> =
  undefined extends PageArgs<Target> ? [args?: PageArgs<Target>] : [args: PageArgs<Target>];
