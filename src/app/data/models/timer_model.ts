/** When a service is to be done, in the words that the resident chose from. */
export interface TimerModel {
  /** As "3月7日", or empty. */
  readonly date: string;
  /** As "8:30", or empty. */
  readonly time: string;
}
