import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { BottomBtn, BottomBtns } from '@/app/core/widgets/button/bottom_btn';
import { CodeScanner } from '@/app/core/widgets/camera/code_scanner';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { TextField } from '@/app/core/widgets/element/text_field';
import { FallbackPicture } from '@/app/core/widgets/fallback_picture';
import { Icon } from '@/app/core/widgets/icon';
import { useBack } from '@/app/core/widgets/use_back';
import happy from '@/assets/brand/character/mood/happy.svg';
import worried from '@/assets/brand/character/mood/worried.svg';
import album from '@/assets/images/health_family_scan_tab_album.svg?raw';
import scan from '@/assets/images/health_family_scan_tab_scan.svg?raw';
import nobody from '@/assets/images/scan_friend_assets/profile_art.webp';
import { HealthScanController, type Neighbour } from '../controllers/health_scan_controller';
import css from './health_scan_view.module.css';

export const HealthScanView = observer(function HealthScanView() {
  const { state } = useController(HealthScanController);
  if (state === 'manual') return <Manual />;
  return state === 'scan' ? <Live /> : <Outcome isBound={state === 'success'} />;
});

const Live = observer(function Live() {
  const page = useController(HealthScanController);
  const {
    camera,
    onConfirmScanResult,
    bindsDevices,
    neighbour,
    pickImageAndScan,
    backToScan,
    openManualInput,
  } = page;
  return (
    <div className={`screen ${css.dark}`}>
      <CommonAppBar title="扫一扫" />
      <div className={css.view}>
        <CodeScanner camera={camera} onCode={onConfirmScanResult}>
          {!neighbour && (bindsDevices ? '扫描设备上的二维码' : '将取景框对准二维码，即可自动扫描')}
        </CodeScanner>
        {neighbour ? (
          <Found neighbour={neighbour} />
        ) : (
          <div className={css.ways}>
            <button type="button" aria-pressed={true} onClick={backToScan}>
              <Icon svg={scan} color="#fff" />
              扫码
            </button>
            <button type="button" onClick={pickImageAndScan}>
              <Icon svg={album} color="#fff" />
              相册
            </button>
          </div>
        )}
        {bindsDevices && (
          <p className={css.manually}>
            无法扫描?{' '}
            <button type="button" className="reach" onClick={openManualInput}>
              点击此处
            </button>{' '}
            手动绑定
          </p>
        )}
      </div>
    </div>
  );
});

const Found = observer(function Found({ neighbour }: { neighbour: Neighbour }) {
  const { backToScan, copyUnifiedResult, addUnifiedFriend } = useController(HealthScanController);
  const { text, found, isAsked, isLoading, error } = neighbour;
  return (
    <section className={css.found} aria-live="polite">
      <h2>扫码结果</h2>
      <div>
        {isLoading && <i className="spin teal" role="img" aria-label="正在查询" />}
        {found && (
          <>
            <FallbackPicture className="face" src={found.avatar} fallback={nobody} />
            <b className="grow cut">{found.name || '未知用户'}</b>
            {isAsked ? (
              '已申请'
            ) : (
              <button type="button" className={css.add} onClick={() => addUnifiedFriend(neighbour)}>
                添加好友
              </button>
            )}
          </>
        )}
        {error && (
          <div className="grow">
            <b className="cut-2">{text}</b>
            <p role="alert">{error}</p>
          </div>
        )}
      </div>
      <div>
        <button type="button" className="btn quiet line" onClick={backToScan}>
          重新扫码
        </button>
        <button type="button" className="btn quiet line" onClick={copyUnifiedResult}>
          复制内容
        </button>
      </div>
    </section>
  );
});

const Manual = observer(function Manual() {
  const { typed, submitManualCode, backToScan, onConfirmScanResult } = useController(HealthScanController);
  const field = useRef<HTMLElement>(null);
  useBack(true, backToScan);
  useEffect(() => field.current?.focus(), []);
  return (
    <div className={`screen ${css.light}`}>
      <CommonAppBar title="手动绑定" onBack={backToScan} />
      <div className={`grow ${css.manual}`}>
        <h2>手动输入设备编码</h2>
        <div className={css.field}>
          <TextField
            controller={typed}
            hintText="设备背面或包装上的编码"
            focusNode={field}
            label="设备编码"
          />
        </div>
      </div>
      <BottomBtn text="确定" onTap={submitManualCode} loading={onConfirmScanResult.isRunning} />
    </div>
  );
});

const Outcome = observer(function Outcome({ isBound }: { isBound: boolean }) {
  const { problem, showDevice, openManualInput, backToScan } = useController(HealthScanController);
  return (
    <div className={`screen ${css.light}`}>
      <CommonAppBar title="绑定设备" />
      <div className={`grow ${css.outcome}`}>
        <img src={isBound ? happy : worried} alt="" />
        <h2>{isBound ? '绑定成功' : '连接失败...'}</h2>
        <p data-bound={isBound}>{isBound ? '100%' : problem || '请核对设备编码，或重新扫描'}</p>
      </div>
      <BottomBtns>
        {!isBound && (
          <button type="button" className="btn quiet" onClick={backToScan}>
            重新扫码
          </button>
        )}
        <button type="button" className="btn" onClick={isBound ? showDevice : openManualInput}>
          {isBound ? '确定' : '手动绑定'}
        </button>
      </BottomBtns>
    </div>
  );
});
