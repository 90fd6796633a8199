import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FormRow } from '@/app/core/widgets/element/form_row';
import { Icon } from '@/app/core/widgets/icon';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { NetImage } from '@/app/core/widgets/net_image';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { LoadingState } from '@/app/core/widgets/states';
import camera from '@/assets/images/addimg.svg?raw';
import place from '@/assets/images/health_warning_location_design.svg?raw';
import { HealthPhotoVerifyController } from '../controllers/health_photo_verify_controller';
import css from './health_photo_verify_view.module.css';

export const HealthPhotoVerifyView = observer(function HealthPhotoVerifyView() {
  const { archive, submit } = useController(HealthPhotoVerifyController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="个人信息录入校验" />
      <ScrollView className="grow">
        <LoadedView of={archive} loading={<LoadingState shape="form" />}>
          {() => <Form />}
        </LoadedView>
      </ScrollView>
      {archive.value && <BottomBtn text="提交" onTap={submit} />}
    </div>
  );
});

const Form = observer(function Form() {
  const page = useController(HealthPhotoVerifyController);
  const { cabinName, instrumentName, photoUrl, choosePhoto } = page;
  return (
    <>
      <p className={css.why}>请核对并完善个人信息，确保健康档案准确有效</p>
      <section className={`panel ${css.card}`}>
        <p className={css.place}>
          <Icon svg={place} size={20} />
          <b className="cut">{cabinName}</b>
          {instrumentName}
        </p>
        <FormRow label="姓名" required controller={page.name} maxLength={20} />
        <FormRow label="身份证号" required controller={page.idCard} maxLength={18} />
        <FormRow label="手机号" required controller={page.phone} keyboardType="tel" maxLength={11} />
        <FormRow label="性别" required value={page.sexLabel} onTap={page.chooseSex} />
        <FormRow label="身高" required controller={page.height} keyboardType="decimal">
          cm
        </FormRow>
        <FormRow label="体重" required controller={page.weight} keyboardType="decimal">
          kg
        </FormRow>
      </section>
      <section className={`panel ${css.photo}`}>
        <h2>本人正脸照片</h2>
        <button type="button" className="press" aria-label="选择正脸照片" onClick={choosePhoto}>
          {photoUrl ? (
            <NetImage url={photoUrl} width="100%" height="100%" label="正脸照片" />
          ) : (
            <Icon svg={camera} />
          )}
        </button>
        <p>{photoUrl ? '点照片可重新上传' : '正对镜头，不戴帽子和墨镜'}</p>
      </section>
    </>
  );
});
