import { nav } from '@/app/core/navigation/navigator';
import { useEntry } from '@/app/core/navigation/use_controller';
import { SampleNote } from '@/app/core/widgets/page_note';
import { squareTracker } from '@/app/modules/square/behavior/square_behavior_tracker';
import food from '@/assets/images/temp/food.webp';
import type { CaseQuestions } from './controllers/case_form';
import { CaseDetailView } from './views/case_detail_view';

export interface PropertyComplaintItem {
  complaintType: string;
  address: string;
  description: string;
  isHandled: boolean;
}

declare global {
  interface PageTypes {
    '/square/community/property-complaint/detail': { args: PropertyComplaintItem };
    '/square/community/property-complaint/feedback': { args: PropertyComplaintItem };
  }
}

/** The server has no complaints yet; these show how they will look. */
const sample = { complaintType: '垃圾障碍', address: '测试123', description: '噜啦啦啦啦' };
export const sampleComplaints: PropertyComplaintItem[][] = [false, true].map((isHandled) => [
  { ...sample, isHandled },
  { ...sample, isHandled },
]);
const samplePictures = Array.from({ length: 5 }, () => food);

export const complaintQuestions: CaseQuestions = {
  title: '我要投诉',
  name: 'complaint',
  type: {
    label: '投诉类型',
    hint: '请选择投诉类型',
    missing: '请选择投诉类型',
    options: ['装修扰民', '道路杂物', '违章搭建', '广告垃圾', '宠物问题', '其他'],
  },
  place: { label: '投诉对象', hint: '请输入投诉地址', missing: '请输入投诉对象' },
  detail: { label: '投诉详情', hint: '请输入具体的投诉详情', missing: '请输入具体的投诉详情' },
};

export const complaintFeedback: CaseQuestions = {
  title: '反馈',
  name: 'complaint_feedback',
  detail: {
    label: '投诉反馈详情',
    hint: '请输入具体的投诉反馈详情',
    missing: '请输入具体的投诉反馈详情',
  },
};

/** Shown when the page opens without a complaint, as the assistant may open it. */
const example: PropertyComplaintItem = {
  complaintType: '垃圾障碍',
  address: '教育小区1号楼2单元楼道',
  description: '请输入具体的投诉详情'.repeat(7),
  isHandled: false,
};

export function SquareCommunityPropertyComplaintDetailView() {
  const args = useEntry<'/square/community/property-complaint/detail'>().args;
  const complaint = args?.complaintType ? args : example;
  return (
    <CaseDetailView
      title="投诉详情"
      top={<SampleNote what="投诉" />}
      typeLabel="投诉类型"
      type={complaint.complaintType}
      lines={[
        ['投诉地址', complaint.address],
        ['投诉详情', complaint.description],
      ]}
      pictures={samplePictures}
      isHandled={complaint.isHandled}
      onWithdraw={() => squareTracker.trackAction('click', '撤销物业投诉', { name: complaint.complaintType })}
      onFeedback={() => nav.push('/square/community/property-complaint/feedback', complaint)}
    />
  );
}
