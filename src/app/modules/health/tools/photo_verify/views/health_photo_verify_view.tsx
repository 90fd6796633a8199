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
import { idCardSigns } from '@/app/modules/health/home/controllers/id_card';
import camera from '@/assets/images/add_picture.svg?raw';
import album from '@/assets/images/health_family_scan_tab_album.svg?raw';
import shield from '@/assets/images/health_verify_shield.svg?raw';
import place from '@/assets/images/health_warning_location_design.svg?raw';
import retry from '@/assets/images/retry.svg?raw';
import { HealthPhotoVerifyController, photoSources } from '../controllers/health_photo_verify_controller';
import css from './health_photo_verify_view.module.css';

const photoIcons = { camera, album };

export const HealthPhotoVerifyView = observer(function HealthPhotoVerifyView() {
  const { archive, submit, choosePhoto } = useController(HealthPhotoVerifyController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="个人信息录入校验" />
      <ScrollView className="grow" inert={submit.isRunning}>
        <LoadedView
          of={archive}
          loading={<LoadingState shape="form" />}
          errorTexts={{ title: '操作失败，请重试', retryText: '重新加载' }}
        >
          {() => <Form />}
        </LoadedView>
      </ScrollView>
      {/* During an upload, the photo before it would be sent. */}
      {archive.value && <BottomBtn text="提交" onTap={choosePhoto.isRunning ? undefined : submit} />}
    </div>
  );
});

const Form = observer(function Form() {
  const page = useController(HealthPhotoVerifyController);
  const { cabinName, instrumentName, photoUrl, choosePhoto, replacePhoto } = page;
  return (
    <>
      <p className={css.why}>
        <Icon svg={shield} size={20} />
        请核对并完善个人信息，确保健康档案准确有效
      </p>
      <section className={`panel ${css.card}`}>
        <p className={css.place}>
          <Icon svg={place} size={20} />
          <b className="cut">{cabinName}</b>
          {instrumentName}
        </p>
        <FormRow label="姓名" required controller={page.name} hintText="必填项，请输入" maxLength={50} />
        <FormRow
          label="身份证号"
          required
          controller={page.idCard}
          hintText="必填项，请输入身份证号"
          tidy={(text) => idCardSigns(text).replaceAll('*', '')}
          maxLength={18}
        />
        <FormRow
          label="手机号"
          required
          controller={page.phone}
          hintText="必填项，请输入手机号"
          keyboardType="tel"
          onChanged={page.phoneTyped}
        />
        <FormRow
          label="性别"
          required
          value={page.sexLabel}
          hintText="必填项，请选择"
          onTap={page.chooseSex}
        />
        <FormRow
          label="身高"
          required
          controller={page.height}
          hintText="必填项，请输入"
          keyboardType="decimal"
        >
          厘米
        </FormRow>
        <FormRow
          label="体重"
          required
          controller={page.weight}
          hintText="必填项，请输入"
          keyboardType="decimal"
        >
          公斤
        </FormRow>
      </section>
      <section className={`panel ${css.photo}`}>
        <h2>本人正脸照片</h2>
        {photoUrl ? (
          <div>
            <NetImage url={photoUrl} width={104} height={130} label="正脸照片" />
            <button type="button" className="press" onClick={replacePhoto}>
              <Icon svg={retry} color="currentColor" />
              重新上传
            </button>
          </div>
        ) : (
          <div>
            {photoSources.map(({ value, label }) => (
              <button key={value} type="button" className="press" onClick={() => choosePhoto(value)}>
                <Icon svg={photoIcons[value]} color="currentColor" />
                {label}
              </button>
            ))}
          </div>
        )}
        {choosePhoto.isRunning && (
          <p role="status">
            <i className="spin teal" />
            照片上传中...
          </p>
        )}
      </section>
    </>
  );
});
