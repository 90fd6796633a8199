/*
 * Takes pulse reports from a device and exams from photos, and lists both. A pulse report grows
 * over several calls: "start" creates it without hands, "part" stores the waves of one hand, and
 * "generate" turns the hands into a result, without which the list leaves it out. An exam is
 * complete at once, since its text is looked up by kind in `examReadings`. Reports are appended
 * and reversed for the list, while exams are put in front and listed as they stand.
 */
import { asMap, asMaps, type Int64, type Json } from '../../src/app/core/utils/json_value.ts';
import { byId, type Call, type MakeDomain, paged, refuse, requireFields, timeText } from '../domain.ts';
import { analyse, readPulse } from '../seeds/pulse_reports.ts';
import { examReadings } from '../seeds/self_exams.ts';
import { type Archive, archiveFor, archiveOrOwn, familiesOf, recordFor } from '../shared/families.ts';
import type { Resident, World } from '../world.ts';

type Hand = ReturnType<typeof readHand>;

interface PulseReport {
  id: Int64;
  archive: Archive;
  /**
   * When the report was started, in milliseconds. "generate" uses it too, so the analysis carries
   * the start time and not the time of generating.
   */
  time: number;
  /** The hands that have been measured: 0 left, 1 right. */
  hands: Map<number, Hand>;
  /** Set by the call "report/generate". */
  result?: Json;
}

/**
 * Reduces the three wave lists of one hand to one reading each. "part" makes sure that none of
 * them is empty before calling this.
 */
const readHand = ({ cunData, guanData, chiData }: Json) => ({
  cun: readPulse(asMaps(cunData)),
  guan: readPulse(asMaps(guanData)),
  chi: readPulse(asMaps(chiData)),
});

/**
 * Belongs to a resident and not to an archive, unlike a pulse report, so only the resident who
 * sent the photo can open it.
 */
interface Exam {
  id: Int64;
  resident: Resident;
  /** 0 eye, 1 face, 2 tongue. */
  kind: number;
  imageUrl: string;
  time: number;
}

const pulseTexts = 'graphPath graphValue id pulseResult standardId visitId outVisitId';

const handNames = ['左手', '右手'];
const day = 86_400_000;

function seedReports(world: World): PulseReport[] {
  // One frame for each position, where only `freq` differs between the seeded reports.
  const beat = (freq: number) => ({
    cunData: [{ freq, pos: 1500, peak: 180 }],
    guanData: [{ freq, pos: 1600, peak: 140 }],
    chiData: [{ freq, pos: 1900, peak: 130 }],
  });
  // Must stay oldest first, because the list reverses the array to show the newest on top.
  const past: [name: string, days: number, hand: number, rate: number][] = [
    ['周慧琴', 9, 0, 71],
    ['林国栋', 6, 1, 68],
    ['周慧琴', 2, 0, 72],
    ['林小满', 1, 0, 76],
  ];
  return past.map(([name, days, hand, rate]) => {
    const archive = familiesOf(world).archives.find(({ data }) => data.name === name) as Archive;
    const time = Date.now() - days * day;
    const hands = new Map([[hand, readHand(beat(rate))]]);
    // The result is set at once, so seeded reports appear in the list without a call to
    // "generate".
    return { id: world.newId(), archive, time, hands, result: analyse(name, timeText(time), hands) };
  });
}

/** Pulse reports from devices, and exams of eyes, face and tongue from photos. */
export const healthMeasurements: MakeDomain = (world) => {
  // A function, so the seeds are made when a call first needs them. "start" pushes onto what it
  // returns, which relies on the world giving the same array each time.
  const reports = () => world.part('pulse reports', () => seedReports(world));
  const reportFor = (resident: Resident, id: unknown) =>
    recordFor(world, resident, reports(), id, '报告不存在');
  const exams = world.part('self-exams', (): Exam[] => []);
  // Makes the handler for one kind of photo. The picture's address is stored and sent back, but
  // has no influence on the reading.
  const readPhoto =
    (kind: number) =>
    ({ resident, query }: Call) => {
      const imageUrl = query.fileUrl || refuse('请上传照片');
      const exam = { id: world.newId(), resident, kind, imageUrl, time: world.now() };
      // Added in front, as the exam list is paged in array order.
      exams.unshift(exam);
      return examRow(exam);
    };
  const examRow = ({ id, kind, imageUrl, time }: Exam) => ({
    id,
    title: examReadings[kind]?.title,
    summary: examReadings[kind]?.body_analysis.map(({ title, value }) => `${title}：${value}`).join(''),
    imageUrl,
    detectTime: timeText(time).slice(0, 16),
  });

  // The hands are named in the order they were first measured, since a Map keeps insertion order:
  // right before left gives '右手、左手'.
  const summary = ({ id, archive, time, hands, result }: PulseReport) => ({
    id,
    fileId: archive.id,
    name: `${archive.data.name ?? ''}的脉诊报告`,
    reportCreateTime: timeText(time).slice(0, 16),
    handPart: [...hands.keys()].map((part) => handNames[part]).join('、'),
    status: result ? 1 : 0,
  });

  return {
    calls: {
      'POST health/front/device/report/start': ({ resident, body }) => {
        requireFields(body, { numbers: 'fileId', texts: 'deviceCode' });
        if (!String(body.deviceCode ?? '').trim()) refuse('设备编码不能为空');
        const archive = archiveFor(world, resident, body.fileId);
        const report = { id: world.newId(), archive, time: world.now(), hands: new Map() };
        reports().push(report);
        return { reportId: report.id };
      },
      'POST health/front/device/report/part': ({ resident, body }) => {
        requireFields(body, { numbers: 'id part' });
        const report = reportFor(resident, body.id);
        const data = asMap(body.pulseData);
        requireFields(data, { numbers: 'cunEffect guanEffect chiEffect part', texts: pulseTexts });
        // The hand is sent twice, in the body and inside the pulse data. The two must be strictly
        // equal, so 0 and '0' do not match.
        if (![0, 1].includes(Number(body.part)) || data.part !== body.part) refuse('请选择测量手');
        if (![data.cunData, data.guanData, data.chiData].every((frames) => asMaps(frames).length > 0))
          refuse('脉波数据不完整，请重新测量');
        // The key is a number, as `handNames` is indexed by it. Measuring a hand again replaces
        // its earlier reading, but an existing result stays until "generate" runs again.
        report.hands.set(Number(body.part), readHand(data));
      },
      'POST health/front/device/report/generate/:id': ({ resident, params }) => {
        const report = reportFor(resident, params.id);
        const { archive, hands, time } = report;
        if (hands.size === 0) refuse('还没有脉波数据');
        report.result = analyse(String(archive.data.name ?? ''), timeText(time), hands);
      },
      'GET health/front/device/report/list': ({ resident, query }) => {
        const archive = archiveOrOwn(world, resident, query.fileId);
        return reports()
          .filter((report) => report.archive === archive && report.result)
          .map(summary)
          .reverse();
      },
      'GET health/front/device/report/:id': ({ resident, params }) => {
        const report = reportFor(resident, params.id);
        // The result is spread last, so its fields win over those of the summary. A report without
        // a result simply adds nothing here.
        return { ...summary(report), examTime: timeText(report.time).slice(0, 16), ...report.result };
      },

      'POST tcm/ai/assess/uploadEyeImage': readPhoto(0),
      'POST tcm/ai/assess/uploadFaceImage': readPhoto(1),
      'POST tcm/ai/assess/uploadTongueImage': readPhoto(2),
      'GET tcm/ai/assess/getTcmByUser': ({ resident, query }) => {
        requireFields(query, { texts: 'uid type pageNum pageSize' });
        if (query.uid !== String(resident.id)) refuse('只能查看自己的检测记录');
        // The kind arrives as text, so it is compared as text: '2' finds the tongue exams.
        const own = exams.filter((exam) => exam.resident === resident && String(exam.kind) === query.type);
        return paged(own.map(examRow), query);
      },
      'GET tcm/ai/assess/getById': ({ resident, query }) => {
        const exam = byId(exams, query.id);
        // An unknown id and another resident's exam get the same answer, because a missing exam
        // has an undefined resident.
        if (exam?.resident !== resident) return refuse('检测记录不存在');
        return { id: exam.id, report: { name: resident.nickName, ...examReadings[exam.kind] } };
      },
    },
  };
};
