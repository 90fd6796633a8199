import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { Icon } from '@/app/core/widgets/icon';
import answer from '@/assets/images/pet/ic_call_answer.svg?raw';
import end from '@/assets/images/pet/ic_call_end.svg?raw';
import flip from '@/assets/images/pet/ic_call_flip.svg?raw';
import mute from '@/assets/images/pet/ic_call_mute.svg?raw';
import camera from '@/assets/images/pet/ic_call_video.svg?raw';
import cameraOff from '@/assets/images/pet/ic_call_video_off.svg?raw';
import mascot from '@/assets/images/pet/ic_mascot_main.webp';
import mic from '@/assets/images/pet/ic_voice.svg?raw';
import { onForegroundChange } from '@/platform/app_lifecycle';
import { PetVideoCallController } from '../controllers/pet_video_call_controller';
import css from './pet_video_call_view.module.css';

/** A call with sound, or with picture and sound. */
export const PetVideoCallView = observer(function PetVideoCallView() {
  const call = useController(PetVideoCallController);
  const { config, statusText, isVideoCall, localStream, remoteStream, cameraEnabled } = call;
  const [isSeen, setSeen] = useState(false);
  const showsPicture = isVideoCall && isSeen;
  const isBack = localStream?.getVideoTracks()[0]?.getSettings().facingMode === 'environment';
  return (
    <div className={css.page}>
      <div className={css.stage} data-video={isVideoCall} data-hidden={showsPicture} aria-hidden>
        <img src={mascot} alt="" />
        <b className="cut">{config.displayName}</b>
        <span>{statusText}</span>
      </div>
      <Stream
        stream={remoteStream}
        className={css.remote}
        isShown={showsPicture}
        onSeen={() => setSeen(true)}
      />
      <header className={css.top}>
        <h1 className="cut">{config.displayName}</h1>
        <span role="status">{statusText}</span>
      </header>
      {isVideoCall && (
        <div className={css.preview} data-back={isBack}>
          {localStream && cameraEnabled ? (
            <Stream stream={localStream} className={css.own} isShown isMuted />
          ) : (
            <Icon svg={cameraOff} />
          )}
        </div>
      )}
      {/* After 接听, other buttons take its place. They are delayed, too, or a double tap would hang up. */}
      <footer className={`${css.buttons} ${config.isCaller ? '' : 'delayed-buttons'}`}>
        {!call.isOver && (call.isIncoming ? <Answer /> : <Switches />)}
      </footer>
    </div>
  );
});

interface StreamProps {
  stream?: MediaStream;
  className?: string;
  isShown: boolean;
  isMuted?: boolean;
  /** Called when the stream has a picture. */
  onSeen?: () => void;
}

function Stream({ stream, className, isShown, isMuted = false, onSeen }: StreamProps) {
  const video = useRef<HTMLVideoElement>(null);
  useEffect(() => {
    const player = video.current;
    if (!player || !stream) return;
    player.srcObject = stream;
    // An iPhone may have paused it for a phone call.
    return onForegroundChange((isHere) => isHere && player.play().catch(() => undefined));
  }, [stream]);
  return (
    <video
      ref={video}
      className={className}
      data-hidden={!isShown}
      aria-hidden
      autoPlay
      playsInline
      muted={isMuted}
      onResize={({ currentTarget }) => currentTarget.videoWidth > 0 && onSeen?.()}
    />
  );
}

interface ButtonProps {
  icon: string;
  label: string;
  look?: 'end' | 'answer';
  onTap: () => void;
}

const Button = ({ icon, label, look, onTap }: ButtonProps) => (
  <button type="button" data-look={look} onClick={() => onTap()}>
    <Icon svg={icon} color="#fff" />
    {label}
  </button>
);

const Answer = observer(function Answer() {
  const call = useController(PetVideoCallController);
  return (
    <>
      <Button icon={end} label="拒绝" look="end" onTap={call.rejectIncomingCall} />
      <Button icon={answer} label="接听" look="answer" onTap={call.acceptIncomingCall} />
    </>
  );
});

const Switches = observer(function Switches() {
  const call = useController(PetVideoCallController);
  const { micEnabled, cameraEnabled, isVideoCall } = call;
  return (
    <>
      <Button
        icon={micEnabled ? mic : mute}
        label={micEnabled ? '静音' : '取消静音'}
        onTap={call.toggleMic}
      />
      {isVideoCall && (
        <>
          <Button
            icon={cameraEnabled ? camera : cameraOff}
            label={cameraEnabled ? '关闭视频' : '打开视频'}
            onTap={call.toggleCamera}
          />
          <Button icon={flip} label="翻转摄像头" onTap={call.switchCamera} />
        </>
      )}
      <Button icon={end} label="挂断" look="end" onTap={call.hangup} />
    </>
  );
});
