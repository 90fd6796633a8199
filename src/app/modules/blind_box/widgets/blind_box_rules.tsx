import { giftCrystals } from '@/app/core/utils/point_names';
import css from './blind_box_rules.module.css';

const rules: [title: string, ...lines: string[]][] = [
  [`1. 奖池${giftCrystals}`, `1${giftCrystals}=人民币0.01元`],
  [
    '2. 屿坊奖池',
    '倒计时结束最后消费者有机会获得本奖池全部奖励；后台隐设封顶奖额，触发被动派奖时，无需等待倒计时，最后消费者直接获得屿坊奖池50%的奖金',
  ],
  [
    '3. 普爱奖池',
    '获得荣钥可以瓜分本奖池奖励，荣钥数量越多瓜分奖励越大；后台隐设封顶奖额，触发被动派奖时，持有荣钥有1%概率平分屿坊奖池50%的奖金',
  ],
  ['4. 获取荣钥', '消费单笔≥￥10获得荣钥×2把', '邀请好友注册获荣钥×1把，好友消费单笔≥￥10可再获得荣钥×1把'],
  ['5. 幸运继续', '每轮结束没收50%荣钥，剩下的钥匙进入下一轮继续享受游戏奖励'],
];

export const BlindBoxRules = () => (
  <section className={css.rules}>
    <h2>规则说明</h2>
    {rules.map(([title, ...lines]) => (
      <div key={title}>
        <h3>{title}</h3>
        {lines.map((line) => (
          <p key={line}>{line}</p>
        ))}
      </div>
    ))}
  </section>
);
