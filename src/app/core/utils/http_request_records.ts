import { makeAutoObservable, observableRef } from 'mobx';

/** A request as developers may see it: without secrets and personal data. */
export interface HttpRequestRecord {
  id: number;
  method: string;
  url: string;
  requestHeaders: string;
  queryParameters: string;
  requestBody: string;
  startTime: Date;
  /** Empty until the reply is there. */
  readonly responseBody: string;
  /** Milliseconds; set with the reply or failure. */
  duration?: number;
  error?: string;
}

/** The last 100 requests, newest first, in memory only. */
export class HttpRequestRecords {
  static readonly instance = new HttpRequestRecords();

  records: HttpRequestRecord[] = [];

  constructor() {
    makeAutoObservable(this, { records: observableRef });
  }

  add(record: HttpRequestRecord) {
    this.records = [record, ...this.records].slice(0, 100);
  }

  /** Notifies observers that fields of a record have been filled in. */
  update(record: HttpRequestRecord) {
    if (this.records.includes(record)) this.records = [...this.records];
  }
}
