import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FormRow } from '@/app/core/widgets/element/form_row';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { HealthAddMemberController } from '../controllers/health_add_member_controller';
import css from './health_add_member_view.module.css';

export const HealthAddMemberView = observer(function HealthAddMemberView() {
  const { title, name, phone, code, phoneTyped, relationTitle, isAdded, submit } =
    useController(HealthAddMemberController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="添加亲友" />
      <ScrollView className="grow">
        <div className={css.who}>
          <b aria-hidden="true">{[...relationTitle][0]}</b>
          {relationTitle}
        </div>
        <div className={`panel ${css.card}`}>
          <FormRow label="称呼" required controller={title} maxLength={10} />
          <FormRow label="姓名" required controller={name} maxLength={50} />
          <FormRow label="手机号" required controller={phone} keyboardType="tel" onChanged={phoneTyped} />
          <FormRow label="验证码" required controller={code} keyboardType="numeric" maxLength={6}>
            <CodeButton />
          </FormRow>
        </div>
        <p className={css.note}>验证码会发送到对方手机，请向对方确认后填写</p>
      </ScrollView>
      <BottomBtn text={isAdded ? '完善档案' : '确定添加'} onTap={submit} />
    </div>
  );
});

const CodeButton = observer(function CodeButton() {
  const { sms, canSendCode } = useController(HealthAddMemberController);
  const { left } = sms.countdown;
  return (
    <button type="button" className="btn mini soft num" disabled={!canSendCode} onClick={sms.send}>
      {sms.send.isRunning ? '发送中...' : left > 0 ? `${left}s后重发` : '获取验证码'}
    </button>
  );
});
