import { useState } from 'react';
import Cropper, { type MediaSize } from 'react-easy-crop';
import type { Close } from '@/app/core/navigation/navigator';
import { type Crop, cropPicture } from '@/app/core/utils/crop_picture';
import { fileAddress } from '@/app/core/utils/file_address';
import { once } from '@/app/core/utils/once';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { Icon } from '@/app/core/widgets/icon';
import pen from '@/assets/images/icon_edit_square.svg?raw';
import rotate from '@/assets/images/retry.svg?raw';
import { MarkBoard } from './mark_board';
import css from './picture_editor.module.css';

const shapes = [
  ['原图', 0],
  ['1:1', 1],
  ['3:2', 3 / 2],
  ['4:3', 4 / 3],
  ['16:9', 16 / 9],
] as const;

/** Crop and turn a picture, and draw or write on it; `editPicture` opens it. */
export default function PictureEditor({ picture, close }: { picture: File; close: Close<File> }) {
  const [place, setPlace] = useState({ x: 0, y: 0 });
  const [zoom, setZoom] = useState(1);
  const [rotation, setRotation] = useState(0);
  const [shape, setShape] = useState(0);
  const [size, setSize] = useState<MediaSize>();
  const [area, setArea] = useState<Crop['area']>();
  const own = size ? size.naturalWidth / size.naturalHeight : 1;
  const [finish] = useState(() => once(async (crop: Crop) => close(await cropPicture(picture, crop))));
  const [marked, setMarked] = useState<{ picture: File; proportion: number }>();
  const [mark] = useState(() =>
    once(async (crop: Crop) => {
      const { width, height } = crop.area;
      setMarked({ picture: await cropPicture(picture, crop), proportion: width / height });
    }),
  );
  if (marked) return <MarkBoard {...marked} onBack={() => setMarked(undefined)} onDone={close} />;
  return (
    <div className={css.editor}>
      <header>裁剪图片</header>
      <div className={css.picture}>
        <Cropper
          image={fileAddress(picture)}
          crop={place}
          zoom={zoom}
          maxZoom={4}
          rotation={rotation}
          aspect={shape || (rotation % 180 ? 1 / own : own)}
          onCropChange={setPlace}
          onZoomChange={setZoom}
          onCropAreaChange={(_, pixels) => setArea(pixels)}
          onMediaLoaded={setSize}
        />
      </div>
      <div className={css.shapes}>
        {shapes.map(([name, proportion]) => (
          <button
            key={name}
            type="button"
            aria-pressed={shape === proportion}
            onClick={() => setShape(proportion)}
          >
            {name}
          </button>
        ))}
        <button type="button" aria-label="旋转" onClick={() => setRotation((rotation + 90) % 360)}>
          <Icon svg={rotate} size={22} />
        </button>
        <button type="button" aria-label="标注" onClick={() => area && mark({ area, rotation })}>
          <Icon svg={pen} size={22} color="#fff" />
        </button>
      </div>
      <footer>
        <button type="button" className="btn mid quiet" onClick={() => close()}>
          取消
        </button>
        <PrimaryBtn size="middle" text="完成" onTap={() => area && finish({ area, rotation })} />
      </footer>
    </div>
  );
}
