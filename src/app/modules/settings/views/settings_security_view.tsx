import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { SettingsSecurityController } from '../controllers/settings_security_controller';
import { SettingsRow } from '../widgets/settings_row';
import css from '../widgets/settings_row.module.css';

export const SettingsSecurityView = observer(function SettingsSecurityView() {
  const security = useController(SettingsSecurityController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="安全中心" />
      <ScrollView className="grow">
        <section className={`${css.card} ${css.compact}`}>
          <SettingsRow
            title="支付密码"
            value={security.payPasswordState}
            onTap={security.onSetPayPasswordTap}
          />
          <SettingsRow title="修改支付密码" onTap={security.onModifyPayPasswordTap} />
          <SettingsRow title="忘记支付密码" onTap={security.onForgetPayPasswordTap} />
          <SettingsRow title="修改绑定手机号" onTap={security.onChangePhoneTap} />
        </section>
      </ScrollView>
    </div>
  );
});
