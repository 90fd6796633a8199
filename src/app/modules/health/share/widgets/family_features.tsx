import hero from '@/assets/images/health_share_family_hero.webp';
import data from '@/assets/images/health_share_feature_data.webp';
import medicine from '@/assets/images/health_share_feature_medicine.webp';
import warning from '@/assets/images/health_share_feature_warning.webp';
import css from './family_features.module.css';

const features = [
  { icon: data, title: '数据共享', text: '家人档案共同维护' },
  { icon: warning, title: '异常提醒', text: '数据异常时时提醒' },
  { icon: medicine, title: '用药提醒', text: '用药情况远程监督' },
];

/** Lists what family health management offers. */
export const FamilyFeatures = () => (
  <>
    <img className={css.hero} src={hero} alt="" />
    <ul className={css.features}>
      {features.map(({ icon, title, text }) => (
        <li key={title}>
          <img src={icon} alt="" />
          <b>{title}</b>
          {text}
        </li>
      ))}
    </ul>
  </>
);
