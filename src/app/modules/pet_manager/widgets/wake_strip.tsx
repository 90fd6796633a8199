import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { wakePhrase } from '@/platform/wake_word';
import { PetManagerController } from '../controllers/pet_manager_controller';
import css from './wake_strip.module.css';

/** The wake word, whether 小屿 is listening for it, and the state of a hands-free conversation. */
export const WakeStrip = observer(function WakeStrip() {
  const { status, isListening } = useController(PetManagerController).wake;
  return (
    <div className={css.strip} data-listening={isListening}>
      <i />
      <span className="grow cut">{status}</span>
      <b>唤醒词：{wakePhrase}</b>
    </div>
  );
});
