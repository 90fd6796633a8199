import { nav } from '@/app/core/navigation/navigator';
import { Icon } from '@/app/core/widgets/icon';
import phone from '@/assets/images/pet/ic_call.svg?raw';
import video from '@/assets/images/pet/ic_call_film.svg?raw';
import type { PetCallMode } from '../services/pet_video_call_context';
import css from './call_sheet.module.css';

/** Resolves to the chosen kind of call, or to undefined when the resident cancels. */
export const askCallMode = () =>
  nav.sheet<PetCallMode>((close) => (
    <div className={css.sheet}>
      <button type="button" onClick={() => close('video')}>
        <Icon svg={video} />
        视频通话
      </button>
      <button type="button" onClick={() => close('audio')}>
        <Icon svg={phone} />
        语音通话
      </button>
      <button type="button" onClick={() => close()}>
        取消
      </button>
    </div>
  ));
