import { safeSubstring } from '@/app/core/utils/common';
import type { Json } from '@/app/core/utils/json_value';
import { withChanges } from '@/app/core/utils/with_changes';
import { LocationConstants, LocationInfoModel } from '@/app/data/models/location_info_model';
import { type ListingKind, listingNames } from '@/app/data/models/my_listing';
import { picturesOf } from '@/app/data/models/picture_address';
import { TokenService } from '@/app/data/services/token_service';
import { listingForms, type Question, type Term } from './listing_forms';

const questionsOf = (kind: ListingKind, record: Json): (Question | Term)[] => {
  const { about, terms } = listingForms[kind];
  return [...about, ...terms(record)];
};

export function keysOf(asked: Question | Term): string[] {
  if ('fields' in asked) return asked.fields.map(({ key }) => key);
  return 'numbers' in asked ? asked.numbers.map(({ key }) => key) : [asked.key];
}

/** The keys of the answers that the server expects as numbers. */
function numbersOf(asked: Question | Term): string[] {
  if ('numbers' in asked) return keysOf(asked);
  if (!('fields' in asked)) return [];
  return asked.fields.filter(({ keyboardType }) => keyboardType === 'decimal').map(({ key }) => key);
}

/** The server has 0 for amounts that nobody has entered. The form leaves them empty. */
const answerOf = (value: unknown) => (value === 0 ? '' : String(value ?? ''));

/** The form's answers, read from the server's record. */
export function answersIn(kind: ListingKind, record: Json): Json {
  const known = { ...record, ...listingForms[kind].read?.(record) };
  const place = LocationInfoModel.fromJson(record);
  const keys = questionsOf(kind, record).flatMap(keysOf);
  return {
    ...Object.fromEntries(keys.map((key) => [key, answerOf(known[key])])),
    description: answerOf(record.description),
    images: picturesOf(record.images).join(),
    // A listing without a place stays without one; `undefined` would become the current location.
    place: place.latitude || place.longitude ? place : LocationConstants.noneLocation,
  };
}

/** The title is the beginning of the text, unless the listing already had another one. */
function titleOf({ title, description }: Json, text: string): string {
  const isOwn = title && !String(description).startsWith(String(title));
  return isOwn ? String(title) : safeSubstring(text);
}

/** The record to send to the server, with these answers. */
export function withAnswers(kind: ListingKind, record: Json, given: Json): Json {
  const { fresh, write, notInRecord = [] } = listingForms[kind];
  const asked = questionsOf(kind, record);
  const answers = Object.fromEntries(asked.flatMap(keysOf).map((key) => [key, String(given[key]).trim()]));
  const description = String(given.description).trim();
  const place = given.place as LocationInfoModel | undefined;
  const shown = place && LocationConstants.hasRealLocation(place) ? place : new LocationInfoModel();
  const whole: Json = {
    ...Object.fromEntries(Object.entries(fresh).map(([key, none]) => [key, record[key] ?? none])),
    ...answers,
    ...Object.fromEntries(asked.flatMap(numbersOf).map((key) => [key, Number(answers[key])])),
    ...write?.(answers),
    ...shown.toLocationFieldsJson(),
    [listingNames[kind].owner]: TokenService.userId,
    title: titleOf(record, description),
    description,
    images: given.images,
  };
  for (const key of notInRecord) delete whole[key];
  return whole;
}

/** The latest record with only this form's changes; it may have been sold, taken down or made cheaper meanwhile. */
export function changesOver(kind: ListingKind, latest: Json, opened: Json, given: Json): Json {
  const { id } = listingNames[kind];
  const whole = (record: Json) => withAnswers(kind, record, answersIn(kind, record));
  // A job without a rating is shown with 100%. The 0 of a new job would take that away.
  const ratingScore = latest.ratingScore ?? opened.ratingScore ?? 100;
  return withChanges(
    whole({ ...opened, ...latest, [id]: opened[id], ratingScore }),
    whole(opened),
    withAnswers(kind, opened, given),
    [
      ...questionsOf(kind, opened).map(keysOf),
      ['title', 'description'],
      Object.keys(new LocationInfoModel().toLocationFieldsJson()),
    ],
  );
}
