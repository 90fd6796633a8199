/*
 * Serves a family's health records: assessments, station measurements, daily tasks, geofences and
 * reports. Most handlers first turn the relative's id into an archive and then filter a shared
 * array by that archive, while calls with a record id go through `recordFor`. Assessments and
 * reports are seeded from tables keyed by the person's name. Daily tasks are made only when a day
 * is first asked for, so a task must have been fetched through "finish" before "editStatus" can
 * find it.
 */
import type { Int64, Json } from '../../src/app/core/utils/json_value.ts';
import { type Call, type MakeDomain, paged, refuse, requireFields, timeText } from '../domain.ts';
import { constitutionOf, fiveMovements, regulationOf } from '../seeds/five_movements.ts';
import { assessments } from '../seeds/health_assessments.ts';
import { dailyTasks } from '../seeds/health_tasks.ts';
import { uploadedReports } from '../seeds/uploaded_reports.ts';
import { westernChecks } from '../seeds/western_checks.ts';
import { type Archive, familiesOf, memberFor, ownArchive, recordFor } from '../shared/families.ts';
import { type Measurement, measurementsOf } from '../shared/measurements.ts';
import type { World } from '../world.ts';

/**
 * One piece of advice for one archive on one day. The same advice on another day is a separate
 * task with its own id.
 */
interface Task {
  id: Int64;
  archive: Archive;
  day: string;
  /**
   * The group it is shown under: 'exerciseTasks', 'dietAdvices' or 'otherTasks'.
   */
  section: string;
  content: string;
  isDone: boolean;
}

interface Report {
  id: Int64;
  archive: Archive;
  /** Whether the family has uploaded it. Other reports come from a hospital. */
  isUploaded: boolean;
  data: Json;
}

interface Fence {
  id: Int64;
  archive: Archive;
  data: Json;
}

/** For so many days before the server's start, all daily tasks count as done. */
const keptDays = 11;
const dayLength = 86_400_000;

const cabinName = '澄屿花园健康小屋';

/** Newest first. */
const seedAssessments = (world: World) =>
  familiesOf(world).archives.flatMap((archive) =>
    (assessments[String(archive.data.name)] ?? []).map(({ days, ...texts }) => ({
      id: world.newId(),
      archive,
      data: { createTime: timeText(Date.now() - days * dayLength), cabinName, ...texts },
    })),
  );

const seedReports = (world: World): Report[] =>
  familiesOf(world).archives.flatMap((archive) => {
    const name = String(archive.data.name);
    // Either may be undefined, so a person can have a hospital report, an uploaded one, both or
    // none.
    const [found, uploaded] = [westernChecks[name], uploadedReports[name]];
    const dayOf = (days: number) => timeText(Date.now() - days * dayLength).slice(0, 10);
    // An archive may have no owner, and the report then has no avatar.
    const avatar = archive.owner && world.file(archive.owner.avatar);
    const reports: Report[] = [];
    if (found) {
      const data = { ...found, fileName: name, avatar, reportDate: dayOf(45) };
      reports.push({ id: world.newId(), archive, isUploaded: false, data });
    }
    if (uploaded) {
      const { days, picture, ...texts } = uploaded;
      const data = { ...texts, reportDate: dayOf(days), fileUrls: [world.file(picture)] };
      reports.push({ id: world.newId(), archive, isUploaded: true, data });
    }
    return reports;
  });

const signRow = ({ id, time, values }: Measurement) => ({
  id,
  createTime: timeText(time),
  leaderName: '王静',
  cabinName,
  signPressHigh: values.sbp,
  signPressLow: values.dbp,
  signHeartRate: values.heartRate,
  signOxygen: values.oxygen,
  signGluBefore: values.sugarBefore,
  signGluAfter: values.sugarAfter,
  bmi: values.bmi,
});

/** Assessments, vital signs, tasks, fences and uploaded reports. */
export const healthRecords: MakeDomain = (world) => {
  const tasks = world.part('health tasks', (): Task[] => []);
  // Holds keys of archive id and day, parted by a space. `tasksOn` must build its key in the same
  // way as "delStatus" does.
  const closed = world.part('closed health tasks', () => new Set<string>());
  const dayBefore = (days: number) => timeText(world.now() - days * dayLength).slice(0, 10);
  // Worked out once, when the domain is made, and then fixed, as is `startDay`. With a start on
  // 2024-05-20 it is 2024-05-09, so the days from the 9th to the 19th are the 11 that count as
  // done.
  const firstDay = dayBefore(keptDays);
  const startDay = dayBefore(0);

  // Returns the stored tasks of a day and creates them on the first request. A closed day, or one
  // before `firstDay`, gives an empty list and creates nothing.
  const tasksOn = (archive: Archive, day: string): Task[] => {
    const isOn = (task: Task) => task.archive === archive && task.day === day;
    if (closed.has(`${archive.id} ${day}`) || day < firstDay) return [];
    // Guards against duplicates: without it each request would add the day's tasks again, with new
    // ids and no ticks.
    if (!tasks.some(isOn)) {
      for (const [section, content] of dailyTasks[String(archive.data.name)] ?? []) {
        // Days before the start are made as done, the start day and later ones as open.
        tasks.push({ id: world.newId(), archive, day, section, content, isDone: day < startDay });
      }
    }
    return tasks.filter(isOn);
  };

  const assessed = world.part('assessments', () => seedAssessments(world));
  const assessmentRow = ({ id, data }: (typeof assessed)[number]) => ({ id, ...data });
  /** What the station measured, newest first. */
  const checksOf = (archive: Archive) =>
    measurementsOf(world)
      .filter((one) => one.archive === archive && one.source === 'station')
      .reverse();

  const reports = world.part('health reports', () => seedReports(world));
  // The id is spread last, so nothing in the report's data can replace it.
  const reportRow = ({ id, data }: Report) => ({ ...data, id });

  const fences = world.part('fences', (): Fence[] => []);
  // Checks a fence and keeps just its centre and radius. Creating and changing a fence both use
  // it, so they follow the same rules.
  const readFence = (body: Json) => {
    requireFields(body, { numbers: 'relativeId? centerLongitude centerLatitude radius' });
    const { centerLatitude, centerLongitude, radius } = body;
    // `Number` gives NaN for text and for a missing value, so these are refused, and so is 0.
    if (![centerLatitude, centerLongitude].every((degrees) => Number(degrees))) refuse('请选择围栏圆心');
    // Written as a negation so that NaN is refused as well. Both 100 and 400 are allowed.
    if (!(Number(radius) >= 100 && Number(radius) <= 400)) refuse('围栏半径必须在100到400米之间');
    return { centerLatitude, centerLongitude, radius };
  };

  // Passes the birthday on as the text that was sent, once it is known to parse as a date.
  const born = ({ query }: Call) =>
    Number.isNaN(Date.parse(query.birthday ?? '')) ? refuse('生日格式不正确') : String(query.birthday);

  return {
    calls: {
      'GET velmora-langchain4j/api/Movements5/chart': (call) => {
        requireFields(call.query, { texts: 'year' });
        return fiveMovements(born(call));
      },
      'GET velmora-langchain4j/api/Movements5/constitution': (call) => constitutionOf(born(call)),
      'GET velmora-langchain4j/api/Movements5/regulation': (call) => regulationOf(born(call)),

      'GET health/front/report/list': ({ resident, query }) => {
        requireFields(query, { texts: 'relationId title? pageNum pageSize' });
        const archive = memberFor(world, resident, query.relationId);
        // Two lists use this call. Only the one of uploaded reports can be searched, and sends a `title`.
        const { title } = query;
        // An empty `title` still selects the uploaded reports, and all of them, as every text
        // includes ''. Without a `title` the last test is true for the same reason, so hospital
        // reports need no title.
        const found = reports.filter(
          (one) =>
            one.archive === archive &&
            one.isUploaded === (title !== undefined) &&
            String(one.data.title).includes(title ?? ''),
        );
        return paged(found.map(reportRow), query);
      },
      'GET health/front/report/getInfo/:id': ({ resident, params }) =>
        reportRow(recordFor(world, resident, reports, params.id, '报告不存在')),
      'POST health/front/report/add': ({ resident, body }) => {
        requireFields(body, { numbers: 'relationId?', texts: 'title reportDate organizationName?' });
        const { title, fileUrls, reportDate, organizationName } = body;
        // Tests the form only, and a time is required: '2024-05-20 08:00:00' passes, '2024-05-20'
        // does not.
        if (!/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/.test(String(reportDate))) refuse('体检日期格式不正确');
        if (!String(title ?? '').trim()) refuse('报告标题不能为空');
        if (!Array.isArray(fileUrls) || fileUrls.length === 0) refuse('请上传报告图片');
        const archive = memberFor(world, resident, body.relationId);
        const data = { title, fileUrls, reportDate, organizationName, createTime: timeText(world.now()) };
        // Put in front, so that a new upload is at the top of the first page.
        reports.unshift({ id: world.newId(), archive, isUploaded: true, data });
      },

      'GET health/iot/app/fence/relative': ({ resident, query }) => {
        requireFields(query, { texts: 'relativeId' });
        const archive = memberFor(world, resident, query.relativeId);
        return fences.filter((one) => one.archive === archive).map(({ id, data }) => ({ id, ...data }));
      },
      'POST health/iot/app/fence': ({ resident, body }) => {
        const archive = memberFor(world, resident, body.relativeId);
        fences.push({ id: world.newId(), archive, data: readFence(body) });
      },
      'PUT health/iot/app/fence': ({ resident, body }) => {
        // Replaces the data as a whole but keeps the fence's id and archive. If `readFence`
        // refuses, nothing is assigned and the old fence stays.
        recordFor(world, resident, fences, body.id, '围栏不存在').data = readFence(body);
      },

      'GET health/front/assess/list': ({ resident, query }) => {
        requireFields(query, { texts: 'pageNum pageSize relationId' });
        const archive = memberFor(world, resident, query.relationId);
        return paged(assessed.filter((one) => one.archive === archive).map(assessmentRow), query);
      },
      'GET health/front/assess/getCreateAssess': ({ resident, query }) => {
        const archive = memberFor(world, resident, query.relationId);
        // The newest assessment, as the seeds are in that order, or undefined if there is none.
        return assessed.filter((one) => one.archive === archive).map(assessmentRow)[0];
      },
      'GET health/front/assess/:id': ({ resident, params }) =>
        assessmentRow(recordFor(world, resident, assessed, params.id, '评估不存在')),
      'GET health/front/sign/getSignInfo': ({ resident, query }) =>
        checksOf(memberFor(world, resident, query.relationId)).map(signRow)[0],
      'GET health/front/sign/getSign': ({ resident, query }) =>
        checksOf(memberFor(world, resident, query.relationId)).map(signRow),
      'GET health/front/sign/getSign/:id': ({ resident, params }) =>
        signRow(recordFor(world, resident, measurementsOf(world), params.id, '检测记录不存在')),

      'POST health/front/task/index/finish': ({ resident, body }) => {
        requireFields(body, { numbers: 'relationId?', texts: 'createDate' });
        const archive = memberFor(world, resident, body.relationId);
        // A date with a time is accepted, since only the first ten characters are used as the day.
        const day = String(body.createDate ?? '').slice(0, 10);
        if (Number.isNaN(Date.parse(day))) refuse('日期不正确');
        const all = tasksOn(archive, day);
        const section = (key: string) => ({
          tasks: all
            .filter((task) => task.section === key)
            .map(({ id, content, isDone }) => ({ id, taskContent: content, status: isDone ? '1' : '0' })),
        });
        // Ticked tasks from the start day on. Earlier days are left out because `keptDays` already
        // covers them.
        const kept = tasks.filter((task) => task.archive === archive && task.day >= startDay && task.isDone);
        // Adds one for each day with at least one ticked task: two ticks on the start day and one
        // on the next give 11 + 2 = 13. A person without daily tasks gets 0.
        const recordedDays = dailyTasks[String(archive.data.name)]
          ? keptDays + new Set(kept.map((task) => task.day)).size
          : 0;
        return {
          createDate: day,
          recordedDays,
          exerciseTasks: section('exerciseTasks'),
          dietAdvices: section('dietAdvices'),
          otherTasks: section('otherTasks'),
        };
      },
      'POST health/front/task/index/editStatus': ({ resident, body }) => {
        requireFields(body, { numbers: 'healthTaskId', texts: 'healthTaskName status' });
        const task = recordFor(world, resident, tasks, body.healthTaskId, '任务不存在');
        // Despite its name this field carries the section, such as 'dietAdvices', and it must fit
        // the task.
        if (task.section !== body.healthTaskName) refuse('任务不存在');
        // Compares with the current day and not with `startDay`, so that later days open up while
        // the server runs.
        if (task.day > dayBefore(0)) refuse('还没到这一天，不能打卡');
        // '1' ticks the task, and any other status clears it.
        task.isDone = body.status === '1';
      },
      'GET health/front/task/index/delStatus': ({ resident }) => {
        // Closes today for the resident's own archive, so `tasksOn` returns an empty list for it.
        // The tasks themselves stay stored, and those already ticked still count in
        // `recordedDays`.
        closed.add(`${ownArchive(world, resident).id} ${dayBefore(0)}`);
      },
    },
  };
};
