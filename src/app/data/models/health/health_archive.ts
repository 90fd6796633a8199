import { BaZiUtil } from '@/app/core/utils/ba_zi_util';
import { asMap, type Json, textOf } from '@/app/core/utils/json_value';
import { countRule, type Model, model, realRule, textRule } from '@/app/core/utils/readers';
import { clock } from '@/platform/clock';
import { id } from './health_readers';

const filled = textRule({ pick: 'filled', trim: true, nullText: true });
/** Removes quotation marks, which some archives have around their texts. */
const text =
  (...keys: string[]) =>
  (json: Json) =>
    filled(...keys)(
      Object.fromEntries(keys.map((key) => [key, json[key] && textOf(json[key]).replaceAll('"', '')])),
    );
const count = countRule<undefined>({ pick: 'readable', reals: 'round', fallback: undefined });
const measure = realRule<undefined>({ pick: 'readable', fallback: undefined });

/** Lifestyle. The texts are values of server dictionaries. */
const HealthArchiveLifeModel = model({
  drinkRate: text('drinkRate'),
  smoke: text('smoke'),
  trainWay: text('trainWay'),
  ifSitin: text('ifSitin'),
});

/** Full years between a birth and today; undefined for a birth that is still to come. */
export function ageOf(birth: Date): number | undefined {
  const today = new Date(clock.now());
  const hadBirthday =
    today.getMonth() > birth.getMonth() ||
    (today.getMonth() === birth.getMonth() && today.getDate() >= birth.getDate());
  const age = today.getFullYear() - birth.getFullYear() - (hadBirthday ? 0 : 1);
  return age < 0 ? undefined : age;
}

/** One person's health archive. Fields such as `sex` and `marry` are values of server dictionaries. */
export const HealthArchiveModel = model(
  {
    fileId: id('id', 'fileId'),
    userId: id('userId', 'uerid', 'ownerId', 'memberId'),
    code: text('code'),
    name: text('name'),
    phone: text('phone'),
    sex: text('sex'),
    marry: text('marry'),
    /** The full number; screens show it masked. */
    idCard: text('idCard'),
    /** "1990-05-17 08", with the hour. */
    birthday: text('birthday'),
    /** 八字 */
    birthdayDetails: text('birthdayDetails'),
    /** In centimetres and kilograms. */
    height: measure('height'),
    weight: measure('weight'),
    /** The age as typed in, perhaps years ago. Measurements use `currentAge`. */
    age: count('age'),
    baby: text('baby'),
    job: text('job'),
    medicalPay: text('medicalPay'),
    eduLevel: text('eduLevel'),
    nativePlace: text('nativePlace'),
    nation: text('nation'),
    area: text('area'),
    addr: text('addr'),
    avatar: text('avatar', 'photoUrl'),
    remarks: text('remarks', 'remark'),
    life: ({ qzFileLife }) => HealthArchiveLifeModel.fromJson(qzFileLife),
    /** The record as received. It is sent back when saving, so that fields unknown to this app aren't lost. */
    raw: (json): Json => asMap(json),
  },
  {
    get currentAge() {
      const birth = BaZiUtil.parseBirthday(this.birthday);
      return (birth && ageOf(birth)) ?? this.age;
    },
    /** `currentAge`, or the typed `age` if that is one or two years higher: it is then counted in 虚岁. */
    get shownAge() {
      const { age = 0, currentAge = age } = this;
      const isNominal = age > currentAge && age <= currentAge + 2;
      return isNominal ? age : this.currentAge;
    },
  },
);
export type HealthArchiveModel = Model<typeof HealthArchiveModel>;
