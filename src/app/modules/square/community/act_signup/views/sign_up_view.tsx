import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FormRow } from '@/app/core/widgets/element/form_row';
import { Block } from '@/app/core/widgets/goods/block';
import { Facts } from '@/app/core/widgets/goods/facts';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { SignUpController } from '../controllers/sign_up_controller';
import css from './sign_up_view.module.css';

export const SignUpView = observer(function SignUpView() {
  const { activity, name, phone, home, people, remark, submit } = useController(SignUpController);
  const readOnly = submit.isRunning;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="活动报名" />
      <ScrollView className="grow">
        <Block title={activity.activityName || '--'}>
          <Facts
            lines={[
              ['公告名称', activity.orgName || activity.activityName || '--'],
              ['活动时间', activity.dayText || '--'],
              ['活动地点', activity.place + activity.placeDetail || '--'],
              ['招募人数', activity.places > 0 ? `${activity.places}人` : '--'],
              ['已报名', `${activity.people}人`],
            ]}
          />
        </Block>
        <section className={css.form}>
          <FormRow required label="报名人姓名" controller={name} readOnly={readOnly} />
          <FormRow
            required
            label="联系方式"
            controller={phone}
            keyboardType="tel"
            maxLength={11}
            readOnly={readOnly}
          />
          <FormRow
            required
            label="楼栋号-房号"
            controller={home}
            hintText="例如 3栋-602"
            readOnly={readOnly}
          />
          <FormRow
            required
            label="参与人数"
            controller={people}
            keyboardType="numeric"
            maxLength={3}
            readOnly={readOnly}
          />
          <FormRow label="备注" controller={remark} lines={3} readOnly={readOnly} />
        </section>
        <p className={css.hint}>
          温馨提示：报名成功后请准时参加活动，如有特殊情况无法参与请提前联系活动负责人！
        </p>
      </ScrollView>
      <footer className={css.foot}>
        <PrimaryBtn text="取消" size="big" primary="gray" onTap={() => nav.back()} />
        <PrimaryBtn text="保存" size="big" onTap={submit} />
      </footer>
    </div>
  );
});
