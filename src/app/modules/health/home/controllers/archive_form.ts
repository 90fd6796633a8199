import { makeAutoObservable } from 'mobx';
import { BaZiUtil } from '@/app/core/utils/ba_zi_util';
import { normalizeBirthdayText } from '@/app/core/utils/birthday_parser';
import { asMap, encodeJson, type Int64, type Json, parseInt64 } from '@/app/core/utils/json_value';
import { typedPhoneNumber } from '@/app/core/utils/phone_number';
import { withChanges } from '@/app/core/utils/with_changes';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { ageOf, HealthArchiveModel } from '@/app/data/models/health/health_archive';
import { text } from '@/app/data/models/health/health_readers';
import { DictionaryService } from '@/app/data/services/dictionary_service';
import { isIdCard, maskIdCard } from './id_card';

/** What is chosen from one of the server's dictionaries. */
export const archiveChoices = {
  sex: 'sys_user_sex',
  marry: 'health_marry',
  baby: 'health_baby',
  drinkRate: 'health_drink_rate',
  smoke: 'healt_smoke',
  ifSitin: 'health_if_sitin',
  trainWay: 'health_train_way',
  job: 'health_job',
  medicalPay: 'health_medical_pay',
  eduLevel: 'health_edu_level',
};
export type ArchiveChoice = keyof typeof archiveChoices;

const orNull = (value: string) => value.trim() || null;

/** Numbers as a keyboard may leave them: 12.345 and 12a become 12.34 and 12. */
const decimal = (typed: string) => /^\d+\.?\d{0,2}/.exec(typed)?.[0] ?? '';
const digits = (typed: string) => typed.replace(/\D/g, '');

/** One archive as it stands on the screen. */
export class ArchiveForm {
  readonly name = new TextController();
  /** Masked until somebody types another: a star can't be corrected, and is refused. */
  readonly idCard = new TextController();
  readonly phone = new TextController();
  readonly age = new TextController();
  readonly height = new TextController();
  readonly weight = new TextController();
  readonly nativePlace = new TextController();
  readonly nation = new TextController();
  /** Values, not labels. */
  choices: Partial<Record<ArchiveChoice, string>> = {};
  birthday = '';
  /** 八字 */
  birthdayDetails = '';

  #fileId: Int64 = 0;
  #raw: Json = {};
  /** As it was when it was filled. */
  #before: Json = {};
  private code = '';
  private storedIdCard = '';

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  async fill(archive: HealthArchiveModel) {
    const { life } = archive;
    this.#fileId = archive.fileId;
    this.#raw = archive.raw;
    this.code = archive.code;
    this.storedIdCard = archive.idCard;
    this.name.text = archive.name;
    this.idCard.text = maskIdCard(archive.idCard);
    this.phone.text = archive.phone;
    this.age.text = String(archive.shownAge ?? '');
    this.height.text = String(archive.height ?? '');
    this.weight.text = String(archive.weight ?? '');
    this.nativePlace.text = archive.nativePlace;
    this.nation.text = archive.nation;
    const { sex, marry, baby, job, medicalPay, eduLevel } = archive;
    const { drinkRate, smoke, ifSitin, trainWay } = life;
    this.choices = {
      sex,
      marry,
      baby,
      job,
      medicalPay,
      eduLevel,
      drinkRate,
      smoke,
      ifSitin,
      trainWay,
    };
    this.birthday = BaZiUtil.normalizeBirthday(archive.birthday);
    this.birthdayDetails = archive.birthdayDetails || (await BaZiUtil.getBaZi(this.birthday));
    this.#before = this.toJson();
  }

  /** What somebody has said or typed elsewhere counts more than what was stored. */
  async prefill(value: unknown) {
    const given = asMap(value);
    const set = (field: TextController, ...keys: string[]) => {
      field.text = text(...keys)(given) || field.text;
    };
    set(this.name, 'name', 'relativeName');
    set(this.phone, 'phone');
    set(this.idCard, 'idCard', 'id_card', 'identityCard');
    set(this.age, 'age');
    this.code = text('code')(given) || this.code;
    const sex = text('sex', 'gender')(given);
    if (sex) this.chooseSaidSex(sex);
    const birthday = text('birthday', 'birthDay', 'birth_date')(given);
    const birth = BaZiUtil.parseBirthday(normalizeBirthdayText(birthday) ?? birthday);
    if (birth) await this.updateBirthDate(birth);
  }

  /** Few say just the word: "女的". What names neither sex changes nothing. */
  private chooseSaidSex(said: string) {
    const sexes = DictionaryService.to.getOptions(archiveChoices.sex);
    const sex = sexes.find(
      ({ dictLabel, dictValue }) => said === dictValue || (dictLabel && said.includes(dictLabel)),
    );
    if (sex) this.choose('sex', sex.dictValue);
  }

  /** The day only: nobody says at which hour they were born. */
  private async updateBirthDate(date: Date) {
    const day = BaZiUtil.formatBirthday(date).slice(0, 10);
    const [knownDay = '', hour = ''] = this.birthday.split(' ');
    if (day !== knownDay) await this.updateBirthday(`${day} ${hour}`.trim());
  }

  choose(choice: ArchiveChoice, value: string) {
    this.choices = { ...this.choices, [choice]: value };
  }

  /** With its hour, where that is known: "1990-05-17 08". */
  async updateBirthday(birthday: string) {
    this.birthday = birthday;
    const birth = BaZiUtil.parseBirthday(birthday);
    this.age.text = String((birth && ageOf(birth)) ?? this.age.text);
    this.birthdayDetails = await BaZiUtil.getBaZi(birthday);
  }

  phoneTyped(typed: string) {
    this.phone.text = typedPhoneNumber(typed);
  }

  ageTyped(typed: string) {
    this.age.text = digits(typed);
  }

  heightTyped(typed: string) {
    this.height.text = decimal(typed);
  }

  weightTyped(typed: string) {
    this.weight.text = decimal(typed);
  }

  private get wholeIdCard() {
    const typed = this.idCard.text.trim();
    return this.storedIdCard && typed === maskIdCard(this.storedIdCard) ? this.storedIdCard : typed;
  }

  /** The first thing that keeps it from being saved. */
  get problem(): string | undefined {
    if (!this.name.text.trim()) return '请输入姓名';
    if (this.phone.text && !/^1\d{10}$/.test(this.phone.text)) return '请输入正确手机号';
    if (this.wholeIdCard && !isIdCard(this.wholeIdCard)) return '请输入正确身份证号';
    return undefined;
  }

  get isChanged() {
    return encodeJson(this.toJson()) !== encodeJson(this.#before);
  }

  /** What was changed, as far as it may stay on the phone: no number of an identity card. */
  get draft(): Json | undefined {
    const changes = Object.entries(this.toJson()).filter(
      ([key, value]) => key !== 'idCard' && encodeJson(value) !== encodeJson(this.#before[key]),
    );
    return changes.length > 0 ? Object.fromEntries(changes) : undefined;
  }

  /** Goes on with what was written before the phone ended the app. */
  async resume({ raw, fileId }: HealthArchiveModel, draft: Json) {
    const before = this.#before;
    await this.fill(HealthArchiveModel.with(HealthArchiveModel.fromJson({ ...raw, ...draft }), { fileId }));
    this.#before = before;
  }

  /** What was changed here, over an archive that somebody else in the family may have saved meanwhile. */
  async changesOver(latest: HealthArchiveModel): Promise<Json> {
    const theirs = new ArchiveForm();
    await theirs.fill(latest);
    const mine = this.toJson();
    const { birthday, birthdayDetails, age } = mine;
    return {
      ...withChanges(theirs.toJson(), this.#before, mine),
      // They follow from the birthday, also where they happen to be the same as before.
      ...(birthday !== this.#before.birthday && { birthdayDetails, age }),
    };
  }

  /** The whole archive; whatever this app doesn't know goes back as it came. */
  private toJson(): Json {
    const id = this.#fileId;
    const value = (choice: ArchiveChoice) => orNull(this.chosenValue(choice));
    return {
      ...this.#raw,
      id,
      code: this.code,
      name: this.name.text.trim(),
      phone: orNull(this.phone.text),
      sex: this.chosenValue('sex'),
      marry: value('marry'),
      idCard: orNull(this.wholeIdCard),
      birthday: orNull(this.birthday),
      birthdayDetails: orNull(this.birthdayDetails),
      height: orNull(this.height.text),
      weight: orNull(this.weight.text),
      age: parseInt64(this.age.text) ?? null,
      baby: value('baby'),
      job: value('job'),
      medicalPay: value('medicalPay'),
      eduLevel: value('eduLevel'),
      nativePlace: orNull(this.nativePlace.text),
      nation: orNull(this.nation.text),
      qzFileLife: {
        ...asMap(this.#raw.qzFileLife),
        fileId: id,
        drinkRate: value('drinkRate'),
        smoke: value('smoke'),
        ifSitin: value('ifSitin'),
        trainWay: value('trainWay'),
      },
    };
  }

  /** Some archives hold the word in place of its value. */
  private chosenValue(choice: ArchiveChoice): string {
    const chosen = (this.choices[choice] ?? '').trim();
    const options = DictionaryService.to.getOptions(archiveChoices[choice]);
    return options.find(({ dictLabel }) => dictLabel === chosen)?.dictValue ?? chosen;
  }
}
