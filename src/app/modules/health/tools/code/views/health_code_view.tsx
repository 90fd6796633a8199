import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { AppQrCode } from '@/app/core/widgets/app_qr_code';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import retry from '@/assets/images/retry.svg?raw';
import { HealthCodeController } from '../controllers/health_code_controller';
import css from './health_code_view.module.css';

export const HealthCodeView = observer(function HealthCodeView() {
  const { archive, displayName, displayCode, qrPayload, refreshCode } = useController(HealthCodeController);
  const { isRunning } = refreshCode;
  return (
    <div className="screen air">
      <CommonAppBar title="健康码" backgroundColor="none" />
      <ScrollView className="grow">
        <LoadedView of={archive}>
          {() => (
            <section className={`panel ${css.card}`}>
              <h2>{displayName}</h2>
              <p className="num">{displayCode}</p>
              <div data-old={isRunning || undefined}>
                <AppQrCode data={qrPayload} />
              </div>
              <button type="button" disabled={isRunning} onClick={refreshCode}>
                {isRunning ? <i className="spin" /> : <Icon svg={retry} color="currentColor" />}
                {isRunning ? '刷新中...' : '点击刷新'}
              </button>
            </section>
          )}
        </LoadedView>
      </ScrollView>
    </div>
  );
});
