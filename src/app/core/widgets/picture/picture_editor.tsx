import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { type Close, nav } from '@/app/core/navigation/navigator';
import { once } from '@/app/core/utils/once';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { askConfirm } from '@/app/core/widgets/confirm_dialog';
import { Icon } from '@/app/core/widgets/icon';
import crop from '@/assets/images/img_cropper.svg?raw';
import blur from '@/assets/images/picture/blur.svg?raw';
import brush from '@/assets/images/picture/brush.svg?raw';
import emoji from '@/assets/images/picture/emoji.svg?raw';
import filter from '@/assets/images/picture/filter.svg?raw';
import redo from '@/assets/images/picture/redo.svg?raw';
import text from '@/assets/images/picture/text.svg?raw';
import tune from '@/assets/images/picture/tune.svg?raw';
import undo from '@/assets/images/picture/undo.svg?raw';
import { PictureEditing, type Tool } from './picture_editing';
import css from './picture_editor.module.css';
import { PictureStage } from './picture_stage';
import { PictureTools } from './picture_tools';

export { PictureEditing };

const tools: Record<Tool, string> = {
  裁剪: crop,
  画笔: brush,
  文字: text,
  滤镜: filter,
  调节: tune,
  模糊: blur,
  表情: emoji,
};

interface Props {
  editing: PictureEditing;
  close: Close<File>;
}

/** The whole screen for one picture; `editPicture` opens it. */
export const PictureEditor = observer(function PictureEditor({ editing, close }: Props) {
  const [finish] = useState(() => once(async () => close(await editing.finish())));
  const [leave] = useState(() => async () => {
    if (!editing.canUndo || (await askConfirm({ message: '放弃对图片的修改？', danger: true }))) close();
  });
  useEffect(() => {
    const cover = nav.top;
    if (cover)
      cover.onBack = () => {
        leave();
        return false;
      };
  }, [leave]);
  return (
    <div className={css.editor}>
      <header>
        <button type="button" className="reach" onClick={leave}>
          取消
        </button>
        <span>
          <Step name="撤销" icon={undo} isOff={!editing.canUndo} onTap={editing.undo} />
          <Step name="重做" icon={redo} isOff={!editing.canRedo} onTap={editing.redo} />
        </span>
        <PrimaryBtn size="low" text="完成" onTap={finish} />
      </header>
      <PictureStage editing={editing} />
      <div className={css.panel}>
        <PictureTools editing={editing} />
      </div>
      <nav className={css.tools} aria-label="工具">
        {Object.entries(tools).map(([name, icon]) => (
          <button
            key={name}
            type="button"
            aria-pressed={name === editing.tool}
            onClick={() => editing.selectTool(name as Tool)}
          >
            <Icon svg={icon} size={24} color="currentColor" />
            {name}
          </button>
        ))}
      </nav>
    </div>
  );
});

interface StepProps {
  name: string;
  icon: string;
  isOff: boolean;
  onTap: () => void;
}

const Step = ({ name, icon, isOff, onTap }: StepProps) => (
  <button type="button" className="reach" aria-label={name} disabled={isOff} onClick={onTap}>
    <Icon svg={icon} size={24} />
  </button>
);
