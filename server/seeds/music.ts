/** Music for residents' videos. `file` is the name of the sound and of its cover. */
export const pieces: [file: string, name: string, author: string, seconds: number, hot?: 'hot'][] = [
  ['morning-window', '推开窗是早晨', '澄屿乐队', 51, 'hot'],
  ['puppy-downstairs', '小狗下楼啦', '三号楼小乐团', 46, 'hot'],
  ['street-lamps', '路灯一盏一盏亮', '晚风二重奏', 46],
  ['red-lanterns', '红灯笼挂起来', '澄屿民乐社', 44, 'hot'],
  ['after-the-rain', '雨停在三点半', '琴房302', 45],
  ['bamboo-shade', '竹影过东墙', '澄屿民乐社', 46],
  ['slow-weekend', '周末慢半拍', '屿边录音室', 48, 'hot'],
  ['to-the-market', '牵手去买菜', '梧桐里吉他社', 50, 'hot'],
  ['sleepy-moon', '月亮也困了', '琴房302', 34],
  ['home-team', '小区队加油', '澄屿乐队', 42],
  ['square-spin', '广场转圈圈', '东广场舞队', 46, 'hot'],
  ['kitchen-swing', '锅铲响叮当', '三号楼小乐团', 42],
];
