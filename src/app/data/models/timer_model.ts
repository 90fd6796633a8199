/** The time chosen for a service, in the texts of the picker. */
export interface TimerModel {
  /** As "3月7日", or empty. */
  readonly date: string;
  /** As "8:30", or empty. */
  readonly time: string;
}
