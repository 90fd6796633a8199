const items = (lines: Record<string, string>) =>
  Object.entries(lines).map(([title, value]) => ({ title, value }));

/** What the product's server reads from a photo, by the number of the exam's kind. */
export const examReadings = [
  {
    title: '中医眼诊报告',
    total_score: 84,
    level: '良好',
    body_analysis: items({ 平和质: '整体气血调和，近期用眼偏多。' }),
    recognition_result: items({ 白睛: '色泽洁净，少量血丝', 眼睑: '无明显浮肿' }),
    health_advice: items({ 用眼: '每四十分钟远眺五分钟', 饮食: '可常喝枸杞菊花茶' }),
  },
  {
    title: '中医面诊报告',
    total_score: 88,
    level: '良好',
    body_analysis: items({ 平和质: '面色红润有光泽，精神状态较好。' }),
    recognition_result: items({ 面色: '红润', 唇色: '淡红', 光泽: '有光泽' }),
    health_advice: items({ 起居: '保持规律作息，晚上十点半前入睡', 运动: '每天散步三十分钟' }),
  },
  {
    title: '中医舌诊报告',
    total_score: 79,
    level: '一般',
    body_analysis: items({ 痰湿质: '舌体稍胖，湿气偏重，容易困倦。' }),
    recognition_result: items({ 舌色: '淡红', 舌形: '稍胖，有浅齿痕', 舌苔: '白，略厚' }),
    health_advice: items({ 饮食: '少吃甜食和油腻，可用薏米、赤小豆煮水', 运动: '微微出汗即可' }),
  },
];
