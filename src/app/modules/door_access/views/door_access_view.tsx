import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { BackBarWidget } from '@/app/core/widgets/back_bar';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CodeScanner } from '@/app/core/widgets/camera/code_scanner';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Facts } from '@/app/core/widgets/goods/facts';
import { Price } from '@/app/core/widgets/goods/price';
import { NetImage } from '@/app/core/widgets/net_image';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import type { DoorOpenResult } from '@/app/data/providers/door_access';
import { DoorAccessController } from '../controllers/door_access_controller';
import css from './door_access_view.module.css';

export const DoorAccessView = observer(function DoorAccessView() {
  const { reply } = useController(DoorAccessController);
  return reply ? <Result reply={reply} /> : <Scanner />;
});

const Scanner = observer(function Scanner() {
  const { camera, verifyAndOpen, isOpening } = useController(DoorAccessController);
  return (
    <div className={css.scanner}>
      <CodeScanner camera={camera} onCode={verifyAndOpen} frameClass={css.window} />
      <div className={css.bar}>
        <BackBarWidget title="扫码开门" titleColor="#fff" />
      </div>
      <p className={css.how}>将取景框对准门禁二维码，即可自动扫描</p>
      <p className={css.hint}>{isOpening ? '请勿离开当前页面' : '仅支持小区门禁二维码'}</p>
      {isOpening && (
        <div className={css.veil}>
          <div className={css.waiting} role="status">
            <i className="spin" />
            <b>开锁中</b>
            正在连接门禁设备，请稍候
          </div>
        </div>
      )}
    </div>
  );
});

const tick = 'm6.5 12.4 3.7 3.7 7.4-7.6';
const exclamationMark = 'M12 6.5v7m0 3.8v.2';

const Result = ({ reply }: { reply: DoorOpenResult }) => {
  const { open, scanAgain, closePage } = useController(DoorAccessController);
  const { isOpen } = reply;
  return (
    <div className={`screen ${css.result}`}>
      <CommonAppBar title="扫码开门" />
      <ScrollView className="grow">
        <div className={css.outcome} role={isOpen ? 'status' : 'alert'}>
          <svg viewBox="0 0 24 24" data-open={isOpen} aria-hidden="true">
            <path d={isOpen ? tick : exclamationMark} />
          </svg>
          <h2>{isOpen ? '开锁成功' : '设备异常'}</h2>
          <p>{isOpen ? '门禁已开启，请注意通行安全' : reply.message}</p>
        </div>
        <section className={css.door}>
          <Facts
            lines={[
              ['所属小区', (isOpen && reply.community) || '所属小区'],
              ['当前门禁', (isOpen && reply.door) || '门禁入口'],
              ['开锁时间', isOpen && reply.time],
            ]}
          />
        </section>
        <DoorRecommendationSection />
      </ScrollView>
      {!isOpen && (
        <button type="button" className={`reach ${css.again}`} onClick={scanAgain}>
          重新扫码
        </button>
      )}
      <BottomBtn text={isOpen ? '完成' : '重新开门'} onTap={isOpen ? closePage : open} />
    </div>
  );
};

const DoorRecommendationSection = observer(function DoorRecommendationSection() {
  const { value: products = [] } = useController(DoorAccessController).products;
  if (products.length === 0) return null;
  return (
    <section className={css.recommended}>
      <header>
        <h2>为你推荐</h2>
        <small>左右滑动查看更多</small>
      </header>
      <div>
        {products.map((product) => (
          <button
            key={product.id}
            type="button"
            className="press"
            onClick={() => nav.push('/mall/group-detail', { product })}
          >
            <NetImage url={product.image} width="100%" height={94} />
            <b className="cut">{product.title}</b>
            {product.price ? <Price text={product.price} size={15} /> : <span>精选推荐</span>}
          </button>
        ))}
      </div>
    </section>
  );
});
