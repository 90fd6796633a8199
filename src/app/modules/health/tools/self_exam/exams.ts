import type { SelfExam } from '@/app/data/models/health/health_self_exam_record';
import eye from '@/assets/images/eye_icon.webp';
import face from '@/assets/images/face_icon.webp';
import tongue from '@/assets/images/tongue_icon.webp';

/** The texts and icon for each exam. */
export const examWords: Record<
  SelfExam,
  { title: string; short: string; part: string; recognition: string; icon: string }
> = {
  face: { title: '中医面诊', short: '面诊', part: '面部', recognition: '面部识别', icon: face },
  tongue: { title: '中医舌诊', short: '舌诊', part: '舌头', recognition: '舌面识别', icon: tongue },
  eye: { title: '中医眼诊', short: '眼诊', part: '眼睛', recognition: '眼部识别', icon: eye },
};

export const examOf = (type: unknown): SelfExam => (type === 'tongue' || type === 'eye' ? type : 'face');
