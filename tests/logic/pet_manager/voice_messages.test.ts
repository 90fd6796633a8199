import { expect, test, vi } from 'vitest';
import { CameraUtils } from '@/app/core/utils/camera_utils';
import type { PetSpokenAnswers } from '@/app/modules/pet_manager/controllers/pet_spoken_answers';
import { VoiceMessages } from '@/app/modules/pet_manager/controllers/voice_messages';
import { recordVoice } from '@/platform/voice_recorder';

vi.mock('@/platform/voice_recorder', () => ({ recordVoice: vi.fn() }));

test('a short tap before a voice message leaves no microphone open', async () => {
  let openMicrophones = 0;
  vi.spyOn(CameraUtils, 'requestMicrophonePermission').mockResolvedValue(true);
  vi.mocked(recordVoice).mockImplementation(async () => {
    openMicrophones++;
    const stop = async () => {
      openMicrophones--;
      return new Blob(['sound']);
    };
    return { stop };
  });
  const voice = new VoiceMessages({ stopSpeechOutput() {} } as PetSpokenAnswers, vi.fn());
  const tap = voice.press();
  voice.release();
  await Promise.all([tap, voice.press()]);
  expect([openMicrophones, voice.isRecording]).toEqual([1, true]);
  await voice.release();
  expect([openMicrophones, voice.isRecording]).toEqual([0, false]);
});
