/** Labels by dictionary type; an option's value is its place. */
export const dictionaries: Record<string, string[]> = {
  sys_user_sex: ['男', '女', '未知'],
  health_edu_level: ['小学', '初中', '高中', '大专', '本科', '硕士及以上'],
  house_orientation: ['东', '南', '西', '北', '南北通透'],
  secondhand_condition: ['全新', '几乎全新', '轻微使用痕迹', '明显使用痕迹'],
};
