import css from './wake_strip.module.css';

/** Whether 小屿 hears its name. The recogniser isn't part of the app yet, and the strip says so. */
export const WakeStrip = () => (
  <div className={css.strip}>
    <i />
    <span className="grow cut">语音唤醒尚未开启</span>
    <b>唤醒词：小屿 小屿</b>
  </div>
);
