/** A check-up at the hospital, by the name in the archive. */
export const westernChecks: Record<string, object> = {
  林小满: {
    title: '年度健康体检',
    organizationName: '威海市中心医院',
    qzReportResult: [
      {
        resultData: {
          total_score: '93',
          level: '优秀',
          ConstitutionAnalysis: [
            { title: '体重', value: '体重指数19.8，在正常范围内。' },
            { title: '血压', value: '112/73mmHg，正常。' },
          ],
          LaboratoryReports: {
            CBCReport: [
              { title: '白细胞计数', standard: '3.5-9.5', value: '5.6', result: '正常' },
              { title: '血红蛋白', standard: '115-150', value: '118', result: '正常' },
            ],
            CBCReportAnalysis: '血常规在参考范围内，血红蛋白接近下限，可适当多吃红肉和绿叶菜。',
            UrinalysisReport: [{ title: '尿蛋白', standard: '阴性', value: '阴性', result: '正常' }],
            BiochemistryReport: [
              { title: '空腹血糖', standard: '3.9-6.1', value: '4.8', result: '正常' },
              { title: '低密度脂蛋白', standard: '<3.4', value: '2.3', result: '正常' },
            ],
            BiochemistryReportAnalysis: '血糖、血脂和肝肾功能均正常。',
          },
          InstrumentTests: { UltrasoundReportAnalysis: '甲状腺左叶有一枚3毫米的小结节，每年复查一次。' },
          PhysicalExaminations: [
            { title: '视力', value: '矫正后左眼1.0，右眼1.0' },
            { title: '颈椎', value: '活动稍受限，久坐后请多活动。' },
          ],
          HealthRecommendations: [
            { title: '作息', value: '每坐一小时起身活动五分钟，晚上11点前睡觉。' },
            { title: '复查', value: '一年后复查甲状腺超声。' },
          ],
        },
      },
    ],
  },
  周慧琴: {
    title: '社区老年人年度体检',
    organizationName: '澄屿社区卫生服务中心',
    qzReportResult: [
      {
        resultData: {
          total_score: '81',
          level: '良好',
          ConstitutionAnalysis: [
            { title: '体重', value: '体重指数23.6，在正常范围内。' },
            { title: '血压', value: '138/86mmHg，偏高，请继续规律服药。' },
          ],
          LaboratoryReports: {
            CBCReport: [
              { title: '白细胞计数', standard: '3.5-9.5', value: '6.1', result: '正常' },
              { title: '血红蛋白', standard: '115-150', value: '128', result: '正常' },
              { title: '血小板计数', standard: '125-350', value: '213', result: '正常' },
            ],
            CBCReportAnalysis: '血常规各项在参考范围内。',
            UrinalysisReport: [{ title: '尿蛋白', standard: '阴性', value: '阴性', result: '正常' }],
            BiochemistryReport: [
              { title: '空腹血糖', standard: '3.9-6.1', value: '6.4', result: '偏高' },
              { title: '低密度脂蛋白', standard: '<3.4', value: '3.6', result: '偏高' },
              { title: '肌酐', standard: '41-81', value: '66', result: '正常' },
            ],
            BiochemistryReportAnalysis: '空腹血糖和低密度脂蛋白略高，三个月后复查。',
          },
          InstrumentTests: { UltrasoundReportAnalysis: '轻度脂肪肝，胆囊、胰腺、脾脏未见异常。' },
          PhysicalExaminations: [
            { title: '视力', value: '左眼0.8，右眼0.6' },
            { title: '听力', value: '正常' },
          ],
          HealthRecommendations: [
            { title: '饮食', value: '少盐少油，控制甜食。' },
            { title: '复查', value: '三个月后复查血糖和血脂。' },
          ],
        },
      },
    ],
  },
};
