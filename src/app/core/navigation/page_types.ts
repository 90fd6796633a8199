declare global {
  /**
   * The arguments and the result of each page, so that TypeScript checks every call that opens it. Pages declare theirs
   * beside their binding:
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
export type RouteName = keyof typeof import('@/app/routes/app_pages').routes;

/** A string literal has to be the name of a page. Any other string is looked up when the page opens. */
export type Known<Target extends string> = string extends Target
  ? Target
  : NameIn<Target> extends RouteName | keyof PageTypes
    ? Target
    : never;

/** Pages that aren't in `PageTypes` take and return nothing. For names only known at run time, both are `unknown`. */
type Declared<Target> = string extends Target
  ? { args?: unknown; result: unknown }
  : NameIn<Target> extends keyof PageTypes
    ? PageTypes[NameIn<Target>]
    : { args?: undefined; result: undefined };

export type PageArgs<Target> =
  Declared<Target> extends { args?: unknown } ? Declared<Target>['args'] : undefined;
export type PageResult<Target> = Declared<Target> extends { result: infer Result } ? Result : undefined;

/** The parameters after the page's name: optional when the page can do without arguments. */
export type Opening<Target> =
  undefined extends PageArgs<Target> ? [args?: PageArgs<Target>] : [args: PageArgs<Target>];
