import { observer } from 'mobx-react-lite';
import { type Ref, useRef } from 'react';
import { page } from '@/app/core/navigation/entry';
import { AppQrCode } from '@/app/core/widgets/app_qr_code';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { ShareActions } from '@/app/core/widgets/share/share_actions';
import { TokenService } from '@/app/data/services/token_service';
import css from './mine_qr_code_view.module.css';

/** The resident's card, for neighbours to scan. */
const MineQrCodeView = observer(function MineQrCodeView() {
  const card = useRef<SVGSVGElement>(null);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="我的二维码" />
      <div className={`grow ${css.content}`}>
        <QrCard ref={card} name={TokenService.to.userInfo?.nickName ?? ''} />
        <ShareActions card={card} fileName="mine_qr" />
      </div>
    </div>
  );
});

/** Styled by attributes only, as style sheets don't apply to the picture that `ShareActions` makes of it. */
const QrCard = ({ name, ref }: { name: string; ref: Ref<SVGSVGElement> }) => (
  <svg
    ref={ref}
    viewBox="0 0 266 334"
    role="img"
    aria-label={`${name}的二维码`}
    fontFamily="PingFang SC, HarmonyOS Sans SC, MiSans, Noto Sans SC, Noto Sans CJK SC, sans-serif"
    textAnchor="middle"
    fill="#fff"
  >
    <linearGradient id="qr-card" y1="1" y2="0">
      <stop stopColor="#c7ffeb" />
      <stop offset="1" stopColor="#38dae0" />
    </linearGradient>
    <rect width="266" height="334" rx="40" fill="url(#qr-card)" />
    <text x="133" y="55" fontSize="22" fontWeight="600">
      我的二维码
    </text>
    <rect x="38" y="84" width="190" height="190" rx="5" />
    <svg x="51" y="97" width="164" height="164" aria-hidden="true">
      <AppQrCode data={name} />
    </svg>
    <text x="133" y="308" fontSize="14" fill="#077583">
      扫一扫，加我为好友
    </text>
  </svg>
);

export default page(MineQrCodeView);
