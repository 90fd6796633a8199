import { observer } from 'mobx-react-lite';
import type { CSSProperties } from 'react';
import { Icon } from '@/app/core/widgets/icon';
import { NetImage } from '@/app/core/widgets/net_image';
import camera from '@/assets/images/add_picture.svg?raw';
import cross from '@/assets/images/icon_white_close.svg?raw';
import retry from '@/assets/images/retry.svg?raw';
import { useAutoRetry } from '../use_auto_retry';
import css from './picture_field.module.css';
import type { FormPicture, PictureList } from './picture_list';

interface Props {
  pictures: PictureList;
  /** Shown below the camera icon on the tile that adds pictures. */
  addText?: string;
}

/** The pictures of a form: add, edit, try again, remove. */
export const PictureField = observer(function PictureField({ pictures, addText }: Props) {
  const { items, isFull, add } = pictures;
  return (
    <div className={css.field}>
      {items.map((item, i) => (
        <div key={item.id} className={css.picture}>
          <button type="button" aria-label={`编辑第${i + 1}张图片`} onClick={() => pictures.edit(item)}>
            <NetImage url={item.address} width="100%" height="100%" isNeeded />
            <span className={css.mark}>编辑</span>
          </button>
          <Progress item={item} onRetry={() => pictures.retry(item)} />
          <button
            type="button"
            className={css.remove}
            aria-label={`移除第${i + 1}张图片`}
            onClick={() => pictures.remove(item)}
          >
            <Icon svg={cross} />
          </button>
        </div>
      ))}
      {!isFull && (
        <button
          type="button"
          className={`${css.picture} ${css.add} press`}
          aria-label="添加图片"
          onClick={add}
        >
          <Icon svg={camera} />
          {addText && <small>{addText}</small>}
        </button>
      )}
    </div>
  );
});

const Progress = observer(function Progress({ item, onRetry }: { item: FormPicture; onRetry: () => void }) {
  useAutoRetry(item.hasFailed, onRetry);
  if (item.uploaded) return null;
  if (item.hasFailed) {
    return (
      <button type="button" className={css.progress} onClick={onRetry}>
        <Icon svg={retry} />
        重试
      </button>
    );
  }
  // At most 99%: once everything is sent, the server still has to respond.
  const percent = `${Math.floor(item.progress * 99)}%`;
  return (
    <span className={`${css.progress} num`} role="progressbar" aria-label="上传中">
      <i className={css.ring} style={{ '--done': percent } as CSSProperties} />
      {percent}
    </span>
  );
});
