/*
 * Answers the health calls about residents and their relatives. Most calls first turn a relation
 * or file id into an archive, and then derive what they show from the shared measurements and
 * warnings: a score, the latest values, a list or the points of a chart. Little is stored here;
 * the calls that write change an archive's data or add an archive to a family. Scores and counts
 * are worked out anew on each call, so they follow new measurements and closed warnings.
 */
import { ageOf, byId, type MakeDomain, paged, refuse, requireFields, timeText } from '../domain.ts';
import {
  type Archive,
  addToFamily,
  archiveFor,
  familiesOf,
  mayUse,
  memberFor,
  ownArchive,
  relativesOf,
} from '../shared/families.ts';
import { latest, type Measure, type Measurement, measurementsOf } from '../shared/measurements.ts';
import { type Warning, warningsOf } from '../shared/warnings.ts';

/** The measures in each chart, by the `field` that the app asks for. The keys are the names in the chart's points. */
const charts: Record<string, Record<string, Measure>> = {
  bp: { sbp: 'sbp', dbp: 'dbp' },
  blood_sugar: { sign_glu_after: 'sugarAfter', sign_glu_before: 'sugarBefore' },
  glu: { sign_glu_after: 'sugarAfter', sign_glu_before: 'sugarBefore' },
  oxygen: { value: 'oxygen' },
  sign_oxygen: { value: 'oxygen' },
  heart_rate: { value: 'heartRate' },
  sign_heart_rate: { value: 'heartRate' },
  bmi: { value: 'bmi' },
  temperature: { value: 'temperature' },
  sleep: { value: 'sleep' },
  sleep_duration: { value: 'sleep' },
  pedometer: { value: 'steps' },
};

/** How much of a time's text the points of a chart have: "2026-05-01 08:30", "2026-05-01" or "2026-05". */
const dateLengths = { minute: 16, day: 10, month: 7 };

/**
 * Rounds to whole numbers if all values are whole, else to one decimal: 120, 121 and 123 give 121,
 * while 36.4 and 36.8 give 36.6. An empty list would divide by zero and give NaN, so callers have
 * to pass at least one value.
 */
function meanOf(values: number[]): number {
  const mean = values.reduce((sum, value) => sum + value, 0) / values.length;
  return Number(mean.toFixed(values.every(Number.isInteger) ? 0 : 1));
}

/**
 * Checks the shape alone. The fixed width with leading zeros is what points() relies on, since it
 * compares days as text.
 */
const isDay = (text: unknown) => /^\d{4}-\d\d-\d\d$/.test(String(text));

/** The health archives of a resident and their family, with metrics and warnings. */
export const healthArchives: MakeDomain = (world) => {
  // Every state other than 'END' counts as open. The score and all the warning counts rest on
  // this.
  const openWarnings = (archive: Archive) =>
    warningsOf(world, archive).filter(({ state }) => state !== 'END');

  const scoreOf = (archive: Archive) => {
    const isMeasured = measurementsOf(world).some((one) => one.archive === archive);
    // Starts at 96 and loses 4 for each open warning, but stops at 60: three warnings give 84, and
    // nine or more give 60. An archive without measurements has no score, which is different from
    // a low one.
    return isMeasured ? Math.max(60, 96 - 4 * openWarnings(archive).length) : undefined;
  };
  // The data is spread after the id, user and age, so a field of the same name in it would win
  // over them. The score comes last and stays the computed one.
  const detail = (archive: Archive) => {
    const { id, owner, data } = archive;
    return {
      id,
      userId: owner?.id,
      age: ageOf(data.birthday, world.now()),
      ...data,
      score: scoreOf(archive),
    };
  };

  // A warning about sbp shows both pressures, such as "150/95", with "--" if dbp was not measured.
  // Other warnings show just the value that the limit is about.
  const warningRow = ({ id, measurement: { values, time }, limit, state }: Warning) => ({
    id,
    signName: limit.name,
    warnMsg: `${limit.message}，请留意`,
    signValue: limit.of === 'sbp' ? `${values.sbp}/${values.dbp ?? '--'}` : String(values[limit.of]),
    warnTime: timeText(time),
    warnStatus: state,
    handleResult: limit.advice,
    remarks: '120.152, 30.2905',
  });

  /** The points of a chart, from one day to another: the mean values of each minute, day or month. */
  function points(
    archive: Archive,
    fields: Record<string, Measure>,
    [from, until]: [from: string, until: string],
    each: keyof typeof dateLengths,
  ) {
    // A Map keeps the order of insertion, so the points come in the order of the measurements and
    // are not sorted here.
    const groups = new Map<string, Measurement[]>();
    for (const measurement of measurementsOf(world)) {
      const at = timeText(measurement.time);
      // The day serves the range check and the date is the key of the group. They are the same
      // only in charts by day.
      const [day, date] = [at.slice(0, 10), at.slice(0, dateLengths[each])];
      const isMeasured = Object.values(fields).some((measure) => measurement.values[measure] !== undefined);
      // Comparing the texts works because dates in this form sort like the days they name. Both
      // ends of the range are included. Measurements with none of the chart's measures are
      // skipped, or they would make points without a value.
      if (measurement.archive !== archive || day < from || day > until || !isMeasured) continue;
      groups.set(date, [...(groups.get(date) ?? []), measurement]);
    }
    return [...groups].map(([date, group]) => {
      // A field that nobody measured in the group is left out of its point: a chart of bp with
      // only sbp measured has points without dbp. This also keeps an empty list away from meanOf.
      const means = Object.entries(fields).flatMap(([field, measure]) => {
        // The empty array makes flatMap drop missing values, while a measured 0 stays in the mean.
        const values = group.flatMap((one) => one.values[measure] ?? []);
        return values.length > 0 ? [[field, meanOf(values)]] : [];
      });
      return { date, ...Object.fromEntries(means) };
    });
  }

  return {
    calls: {
      'GET health/front/file/index/getRelations': ({ resident }) =>
        relativesOf(world, resident).map(({ id, relationship, archive }) => ({
          relativeId: id,
          relationship,
          name: archive.data.name,
          fileId: archive.id,
          phone: archive.data.phone,
          avatar: archive.owner ? world.file(archive.owner.avatar) : '',
          warningCount: openWarnings(archive).length,
        })),

      'GET health/front/index/getHealthInfo': ({ resident, query }) => {
        requireFields(query, { texts: 'relativeId' });
        const archive = memberFor(world, resident, query.relativeId);
        // Asks for each measure separately, so the values shown together may come from different
        // measurements.
        const known = (measure: Measure) => latest(world, archive, measure);
        return {
          fileId: archive.id,
          name: archive.data.name,
          phone: archive.data.phone,
          warns: openWarnings(archive).length,
          score: scoreOf(archive),
          signPressHigh: known('sbp'),
          signPressLow: known('dbp'),
          signOxygen: known('oxygen'),
          signGluAfter: known('sugarAfter'),
          signGluBefore: known('sugarBefore'),
          signHeartRate: known('heartRate'),
          temperature: known('temperature'),
          sleepHours: known('sleep'),
          pedometer: known('steps'),
        };
      },

      'GET health/front/file/getDetail': ({ resident, query }) => {
        // Without a file id, the resident gets their own archive.
        if (!query.fileId) return detail(ownArchive(world, resident));
        const archive = byId(familiesOf(world).archives, query.fileId) ?? refuse('该健康档案不存在');
        if (mayUse(world, resident, archive)) return detail(archive);
        // Scanning somebody else's code shows who they are, but no health data.
        const { id, owner, data } = archive;
        return {
          id,
          userId: owner?.id,
          name: data.name,
          phone: data.phone,
          sex: data.sex,
          age: ageOf(data.birthday, world.now()),
          area: data.area,
          avatar: owner && world.file(owner.avatar),
          remarks: owner?.remark,
        };
      },
      'GET health/front/file/index/info': ({ resident, query }) => {
        requireFields(query, { texts: 'relationId' });
        const { id, data } = memberFor(world, resident, query.relationId);
        return { fileId: id, name: data.name, phone: data.phone };
      },
      'PUT health/front/file/update': ({ resident, body }) => {
        requireFields(body, { numbers: 'id' });
        // The id only picks the archive. If it stayed in the data, it would be stored there, and
        // detail would answer it in place of the archive's own id.
        const { id, ...data } = body;
        const archive = archiveFor(world, resident, id);
        // Looks at the name as it will be after merging: leaving it out is fine if the archive has
        // one, but sending only spaces is refused. Both checks come before the assignment, so a
        // refused update changes nothing.
        if (!String(data.name ?? archive.data.name ?? '').trim()) refuse('姓名不能为空');
        // An empty number passes. Otherwise it takes 17 digits and then a digit or an X in either
        // case.
        if (data.idCard && !/^\d{17}[\dXx]$/.test(String(data.idCard))) refuse('身份证号格式不正确');
        // Some screens send only the fields that they change.
        archive.data = { ...archive.data, ...data };
      },

      'POST health/front/file/index/addRelations': ({ resident, body }) => {
        requireFields(body, { numbers: 'isEmergencyContact', texts: 'relationship phone name code' });
        if (body.isRelation !== true) refuse('参数不正确：isRelation');
        const phone = String(body.phone);
        const { archives } = familiesOf(world);
        const owner = world.findByPhone(phone);
        if (owner === resident) refuse('不能添加自己');
        if (!body.relationship || !body.name) refuse('请填写称呼和姓名');
        // Comes after the other refusals, so a mistake in the form ends the call before takeCode
        // is reached.
        if (!world.takeCode(phone, String(body.code))) refuse('验证码错误或已过期');
        const isKnown = (one: Archive) => relativesOf(world, resident).some(({ archive }) => archive === one);
        // A resident's own archive comes first, else the first one with that phone. If it is
        // already in the family under another name, the search below is repeated with phone and
        // name together. So adding a second person with a known number finds nothing and leads to
        // a new archive, instead of linking the first person again.
        let archive = owner ? ownArchive(world, owner) : archives.find(({ data }) => data.phone === phone);
        // Two people may share a phone number, as old couples often do. Then the name decides.
        if (archive && isKnown(archive) && archive.data.name !== body.name)
          archive = archives.find(({ data }) => data.phone === phone && data.name === body.name);
        if (!archive) {
          // Has no owner, as nobody signs in as this person. That is why other calls have to allow
          // for an archive without a user id or avatar.
          archive = { id: world.newId(), data: { name: body.name, phone } };
          archives.push(archive);
        }
        addToFamily(world, resident, archive, String(body.relationship));
        return { newFileId: archive.id };
      },
      'POST health/front/file/index/addRelationsById': ({ resident, query }) => {
        requireFields(query, { texts: 'fileId relationship' });
        const archive = byId(familiesOf(world).archives, query.fileId) ?? refuse('该健康档案不存在');
        // With ||, an empty relationship falls back to the general word as well, which ?? would
        // let through.
        addToFamily(world, resident, archive, query.relationship || '家人');
      },

      'GET health/front/warn/getWarnTotal': ({ resident }) =>
        [ownArchive(world, resident), ...relativesOf(world, resident).map(({ archive }) => archive)].reduce(
          (sum, archive) => sum + openWarnings(archive).length,
          0,
        ),
      'GET health/front/warn/getWarnList': ({ resident, query }) => {
        requireFields(query, { texts: 'pageNum pageSize' });
        const warnings = warningsOf(world, memberFor(world, resident, query.relationId));
        // A missing or empty warnStatus asks for all warnings, including those that have ended.
        const asked = warnings.filter(({ state }) => !query.warnStatus || state === query.warnStatus);
        return paged(asked.map(warningRow), query);
      },

      'POST health/front/chart/line': ({ resident, body }) => {
        // The two optional dates matter only to the last kind of chart. If they are missing they
        // become empty texts below, and isDay refuses them there.
        requireFields(body, {
          texts: 'field timeType specificDate year month relativeId startDate? endDate?',
        });
        const archive = memberFor(world, resident, body.relativeId);
        const fields = charts[String(body.field)] ?? refuse('不支持的指标');
        const [specificDate, startDate, endDate] = ['specificDate', 'startDate', 'endDate'].map((key) =>
          String(body[key] ?? ''),
        ) as [string, string, string];
        // Runs before the kind of chart is looked at, so a chart of a year needs a well-formed
        // specificDate too.
        if (!isDay(specificDate)) refuse('日期格式不正确');
        // The same day at both ends covers exactly that day, as the range includes its ends.
        if (body.timeType === 'day') return points(archive, fields, [specificDate, specificDate], 'minute');
        // Grouping a whole year by month gives at most twelve points, and months without
        // measurements have none.
        if (body.timeType === 'year')
          return points(archive, fields, [`${body.year}-01-01`, `${body.year}-12-31`], 'month');
        if (!isDay(startDate) || !isDay(endDate)) refuse('日期格式不正确');
        return points(archive, fields, [startDate, endDate], 'day');
      },
      'GET front/health/data/sleep': ({ resident, query }) => {
        const { startDate = '', endDate = '' } = query;
        // Missing dates default to empty texts, so they get the same refusal as malformed ones.
        if (!isDay(startDate) || !isDay(endDate)) refuse('日期格式不正确');
        return points(ownArchive(world, resident), { sleep: 'sleep' }, [startDate, endDate], 'day');
      },
    },
  };
};
