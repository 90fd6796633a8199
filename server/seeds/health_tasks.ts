type Section = 'exerciseTasks' | 'dietAdvices' | 'otherTasks';

/** What the health manager has set for each day, by the name in the archive. */
export const dailyTasks: Record<string, [Section, string][]> = {
  周慧琴: [
    ['exerciseTasks', '有氧走路30分钟'],
    ['exerciseTasks', '晚饭后散步20分钟'],
    ['dietAdvices', '每日肉蛋奶'],
    ['otherTasks', '每日睡眠达7-8小时'],
  ],
  林国栋: [
    ['exerciseTasks', '太极拳20分钟'],
    ['dietAdvices', '食盐少于5克'],
  ],
  林小满: [
    ['exerciseTasks', '快走40分钟'],
    ['dietAdvices', '每天喝水1500毫升'],
    ['otherTasks', '23点前睡觉'],
  ],
};
