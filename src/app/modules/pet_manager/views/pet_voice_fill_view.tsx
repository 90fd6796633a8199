import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { RadioIcon } from '@/app/core/widgets/list_row/radio_icon';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import wave from '@/assets/images/pet/ic_langdu.svg?raw';
import mascot from '@/assets/images/pet/ic_mascot_chat.webp';
import mic from '@/assets/images/pet/ic_voice.svg?raw';
import { PetVoiceFillController } from '../controllers/pet_voice_fill_controller';
import { holdToTalk } from '../widgets/hold_to_talk';
import css from './pet_voice_fill_view.module.css';

/** A form that the resident fills in by speaking. */
export const PetVoiceFillView = observer(function PetVoiceFillView() {
  const { fields, index, prompt, status, select, skip } = useController(PetVoiceFillController);
  return (
    <div className={`screen air ${css.page}`}>
      <CommonAppBar
        title="语音信息录入"
        backgroundColor="transparent"
        actions={
          <button type="button" onClick={skip}>
            跳过
          </button>
        }
      />
      <ScrollView className={`grow ${css.form}`}>
        <img src={mascot} alt="" />
        <p className={`panel ${css.prompt}`}>{prompt}</p>
        {fields.length > 0 && (
          <>
            <output>{status}</output>
            <progress
              aria-label={`第${index + 1}项，共${fields.length}项`}
              value={index + 1}
              max={fields.length}
            />
            <div className={`panel ${css.fields}`}>
              {fields.map(({ key, label, isRequired, value }, i) => (
                <button
                  key={key}
                  type="button"
                  className="row press"
                  aria-current={i === index}
                  onClick={() => select(i)}
                >
                  <RadioIcon selected={value !== ''} showUnchecked />
                  <span className="grow">
                    <span>
                      {label}
                      {isRequired && <i> *</i>}
                    </span>
                    <b data-empty={!value}>{value || '等待语音输入'}</b>
                  </span>
                </button>
              ))}
            </div>
          </>
        )}
      </ScrollView>
      {fields.length > 0 && <Buttons />}
    </div>
  );
});

const Buttons = observer(function Buttons() {
  const { state, isLast, startSpeaking, stopSpeaking, reset, next } = useController(PetVoiceFillController);
  const words = { idle: '按住说话', listening: '松开结束', recognising: '正在识别' };
  const isListening = state === 'listening';
  return (
    <footer className={css.buttons}>
      <button type="button" className="btn quiet" disabled={state === 'recognising'} onClick={() => reset()}>
        重置
      </button>
      <button
        type="button"
        className={`btn ${css.hold}`}
        data-listening={isListening || undefined}
        {...holdToTalk(isListening, startSpeaking, stopSpeaking)}
      >
        <Icon svg={isListening ? wave : mic} size={18} color="currentColor" />
        {words[state]}
      </button>
      <button type="button" className="btn soft" disabled={state === 'recognising'} onClick={() => next()}>
        {isLast ? '确认' : '下一步'}
      </button>
    </footer>
  );
});
