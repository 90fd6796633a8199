import { Icon } from '@/app/core/widgets/icon';
import { toast } from '@/app/core/widgets/toast';
import arrow from '@/assets/images/arrow_right.svg?raw';
import mascot from '@/assets/images/pet/ic_mascot_small.webp';
import css from '../kit_view.module.css';

export const title = '样式：row、face、badge、talk、bubble';

export default function Looks() {
  return (
    <div className={css.stack}>
      <div className="card">
        {['系统通知', '新朋友'].map((name) => (
          <button key={name} type="button" className="row press" onClick={() => toast(name)}>
            <img className="face" src={mascot} alt="" />
            <span className="grow">
              <p className="t cut">{name}</p>
              <p className="s cut">您的快递已放入三栋快递柜，凭取件码领取</p>
            </span>
            <span className="badge">3</span>
            <Icon svg={arrow} />
          </button>
        ))}
      </div>
      <div>
        <article className="talk">
          <span className="who">
            <img src={mascot} alt="" />
          </span>
          <div className="say">
            <p className="bubble">物业费在社区广场里缴纳，支持微信和支付宝。</p>
          </div>
        </article>
        <article className="talk me">
          <div className="say">
            <p className="bubble">谢谢小屿</p>
          </div>
        </article>
      </div>
    </div>
  );
}
