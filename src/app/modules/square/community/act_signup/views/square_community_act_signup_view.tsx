import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { typedPhoneNumber } from '@/app/core/utils/phone_number';
import { Block } from '@/app/core/widgets/block';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FormRow } from '@/app/core/widgets/element/form_row';
import { Facts } from '@/app/core/widgets/goods/facts';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { SquareCommunityActSignupController } from '../controllers/square_community_act_signup_controller';
import css from './square_community_act_signup_view.module.css';

export const SquareCommunityActSignupView = observer(function SquareCommunityActSignupView() {
  const {
    activity,
    nameController,
    phoneController,
    buildingController,
    attendanceController,
    remarkController,
    submit,
  } = useController(SquareCommunityActSignupController);
  const readOnly = submit.isRunning;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="活动报名" />
      <ScrollView className="grow">
        <Block title="活动信息">
          <Facts
            lines={[
              ['活动时间', activity.dayText || '--'],
              ['活动地点', activity.activityAddress + activity.activityAddressDetail || '--'],
              ['招募人数', activity.recruitingNum > 0 ? `${activity.recruitingNum}人` : '--'],
              ['已报名', `${activity.people}人`],
            ]}
          />
        </Block>
        <Block title="公告名称">
          <b className="cut-2">{activity.orgName || activity.activityName || '--'}</b>
        </Block>
        <Block>
          <FormRow required label="报名人姓名" controller={nameController} readOnly={readOnly} />
          <FormRow
            required
            label="联系方式"
            controller={phoneController}
            keyboardType="tel"
            onChanged={(text) => {
              phoneController.text = typedPhoneNumber(text);
            }}
            readOnly={readOnly}
          />
          <FormRow required label="楼栋号-房号" controller={buildingController} readOnly={readOnly} />
          <FormRow
            required
            label="参与人数"
            controller={attendanceController}
            keyboardType="numeric"
            onChanged={(text) => {
              attendanceController.text = text.replace(/\D/g, '').slice(0, 3);
            }}
            readOnly={readOnly}
          />
          <FormRow label="备注" controller={remarkController} lines={3} readOnly={readOnly} />
        </Block>
        <p className={css.hint}>
          温馨提示：报名成功后请准时参加活动，如有特殊情况无法参与请提前联系活动负责人！
        </p>
      </ScrollView>
      <footer className={css.foot}>
        <PrimaryBtn text="取消" size="middle" look="soft" onTap={() => nav.back()} />
        <PrimaryBtn text="保存" size="middle" onTap={submit} />
      </footer>
    </div>
  );
});
