import { useEffect, useRef } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { focusAtEnd } from '@/app/core/widgets/element/focus_at_end';
import { TextField } from '@/app/core/widgets/element/text_field';
import { ProfileTextController } from '../controllers/profile_text_controller';
import css from './profile_text_view.module.css';

export function ProfileTextView() {
  const { text, content, cancel, tellTooLong, save } = useController(ProfileTextController);
  const field = useRef<HTMLInputElement | HTMLTextAreaElement>(null);
  useEffect(() => focusAtEnd(field.current), []);
  return (
    <div className={`screen ${css.page}`}>
      <header>
        <button type="button" onClick={cancel}>
          取消
        </button>
        <h1>{text.title}</h1>
        <button type="button" onClick={save}>
          保存
        </button>
      </header>
      <TextField
        controller={content}
        focusNode={field}
        hintText={text.hint}
        label={text.title}
        maxLength={text.maxLength}
        lines={text.lines}
        onCut={tellTooLong}
        onSubmitted={save}
      />
    </div>
  );
}
