import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { AlbumUtils } from '@/app/core/utils/album_utils';
import { fileAddress } from '@/app/core/utils/file_address';
import { once } from '@/app/core/utils/once';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { Camera } from '@/app/core/widgets/camera/camera';
import { CodeScanner } from '@/app/core/widgets/camera/code_scanner';
import css from '../kit_view.module.css';

export const title = '相机与扫码';

function newCamera() {
  const camera = new Camera();
  camera.isOn = false;
  return camera;
}

export default observer(function Cameras() {
  const [camera] = useState(newCamera);
  const [codes, setCodes] = useState<string[]>([]);
  const [photo, setPhoto] = useState<File>();
  const [shoot] = useState(() => once(async () => setPhoto(await camera.takePhoto())));
  const [pick] = useState(() =>
    once(async () => {
      const code = await AlbumUtils.pickCode();
      if (code !== undefined) setCodes((all) => [...all, code || '未识别到二维码']);
    }),
  );
  const turn = () => {
    camera.isOn = !camera.isOn;
  };
  return (
    <div className={css.stack}>
      <div style={{ height: 440 }}>
        <CodeScanner camera={camera} onCode={(code) => setCodes((all) => [...all, code])}>
          将取景框对准二维码，即可自动扫描
        </CodeScanner>
      </div>
      <div className={css.flow}>
        <PrimaryBtn size="middle" text={camera.isOn ? '关闭相机' : '打开相机'} onTap={turn} />
        <PrimaryBtn size="middle" text="翻转" look="line" onTap={camera.switchLens} />
        {camera.hasLight && <PrimaryBtn size="middle" text="照明" look="line" onTap={camera.switchLight} />}
        <PrimaryBtn size="middle" text="拍照" look="line" onTap={shoot} />
        <PrimaryBtn size="middle" text="相册识别" look="line" onTap={pick} />
      </div>
      {photo && <img src={fileAddress(photo)} alt="照片" height={120} />}
      <output aria-label="扫码结果">{codes.join('、')}</output>
    </div>
  );
});
