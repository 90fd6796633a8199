import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { TextField } from '@/app/core/widgets/element/text_field';
import { SettingsAppealController } from '../controllers/settings_appeal_controller';
import css from './settings_appeal_view.module.css';

export const SettingsAppealView = observer(function SettingsAppealView() {
  const { content, keep, submit: finish } = useController(SettingsAppealController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="申诉" />
      <div className={`grow ${css.form}`}>
        <TextField controller={content} hintText="请输入申诉内容" lines={8} onChanged={keep} />
        <p>申诉暂未开放提交。您写下的内容会保存在本机，开放后可继续提交。</p>
        <PrimaryBtn size="big" text="保存" onTap={content.text.trim() ? finish : undefined} />
      </div>
    </div>
  );
});
