/**
 * Assessments by the health managers of the estate's station, by the name in the archive, newest first. `days` is how
 * long ago they were written.
 */
export const assessments: Record<string, { days: number; score: number; [text: string]: string | number }[]> =
  {
    周慧琴: [
      {
        days: 5,
        score: 82,
        leaderName: '王静',
        leaderTitle: '主管护师',
        assessContent:
          '血压控制较上月平稳，早晨偶有偏高；空腹血糖接近目标。请继续按时服药，每天早晚各测一次血压。',
        suggEat: '每天食盐不超过5克，主食三分之一换成杂粮，晚饭七分饱。',
        suggSport: '每天散步30至40分钟，避开清晨低温时段。',
        suggOther: '晚上10点半前睡觉，起床时先坐一分钟再站起来。',
      },
      {
        days: 36,
        score: 78,
        leaderName: '王静',
        leaderTitle: '主管护师',
        assessContent: '收缩压多次超过140，建议固定服药时间，并记录每天的血压。',
        suggEat: '少吃腌制食品，多吃绿叶菜。',
        suggSport: '每周五天，每天快走20分钟。',
      },
      {
        days: 68,
        score: 76,
        leaderName: '陈莉',
        leaderTitle: '全科医生',
        assessContent: '血脂偏高，已建议到社区卫生服务中心复查。',
        suggEat: '少吃动物内脏和油炸食品。',
      },
    ],
    林小满: [
      {
        days: 20,
        score: 91,
        leaderName: '陈莉',
        leaderTitle: '全科医生',
        assessContent: '各项指标正常，近期睡眠偏少。',
        suggSport: '每工作一小时起来活动五分钟。',
        suggOther: '尽量在23点前睡觉。',
      },
    ],
  };
