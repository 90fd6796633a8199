/** The options of each dictionary. A value stands before its label; without one, it is the option's index. */
export const dictionaries: Record<string, (string | [value: string, label: string])[]> = {
  sys_user_sex: ['男', '女', '未知'],

  health_edu_level: ['小学', '初中', '高中', '大专', '本科', '硕士及以上'],
  health_marry: ['未婚', '已婚', '离异', '丧偶'],
  health_baby: ['未生育', '已生育', '备孕中', '怀孕中'],
  health_job: ['在职', '自由职业', '学生', '退休', '务农', '其他'],
  health_medical_pay: ['城镇职工医保', '城乡居民医保', '商业保险', '公费医疗', '自费'],
  health_drink_rate: ['从不', '偶尔', '经常', '每天'],
  healt_smoke: ['从不吸烟', '已戒烟', '吸烟'],
  health_train_way: ['不锻炼', '散步', '跑步', '太极', '广场舞', '游泳', '球类', '其他'],
  health_if_sitin: ['每天', '每周一次以上', '偶尔', '不锻炼'],

  qz_med_freq: [
    ['DAILY', '每日一次'],
    ['DAILY_2', '每日两次'],
    ['DAILY_3', '每日三次'],
    ['EVERY_2_DAY', '每两日一次'],
    ['EVERY_7_DAY', '每周一次'],
  ],
  qz_med_dose_unit: [
    ['TABLET', '片'],
    ['CAPSULE', '粒'],
    ['BAG', '袋'],
    ['ML', '毫升'],
    ['DROP', '滴'],
  ],
  qz_med_take_time: [
    ['AFTER_BREAKFAST', '早餐后'],
    ['AFTER_LUNCH', '午餐后'],
    ['BEFORE_MEAL', '饭前'],
    ['AFTER_MEAL', '饭后'],
    ['WITH_MEAL', '随餐'],
    ['BEFORE_SLEEP', '睡前'],
    ['EMPTY_STOMACH', '空腹'],
  ],
  qz_med_take_method: [
    ['ORAL', '口服'],
    ['SUBLINGUAL', '含服'],
    ['EXTERNAL', '外用'],
    ['INHALE', '吸入'],
    ['INJECT', '注射'],
  ],

  house_type: ['整租', '合租', '出售', '短租'],
  house_decoration: ['毛坯', '简装', '精装修', '豪华装修'],
  house_elevator: ['有电梯', '无电梯'],
  house_orientation: ['东', '南', '西', '北', '南北通透'],
  secondhand_condition: ['全新', '几乎全新', '轻微使用痕迹', '明显使用痕迹'],
  trade: ['维修安装', '家政保洁', '居家照护', '教育辅导', '餐饮烹饪', '搬运物流', '美容美发', '其他'],
  work_experience: ['1年以内', '1-3年', '3-5年', '5-10年', '10年以上'],
};
