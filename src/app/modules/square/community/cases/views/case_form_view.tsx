import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { Block } from '@/app/core/widgets/block';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FormRow } from '@/app/core/widgets/element/form_row';
import { PageNote } from '@/app/core/widgets/page_note';
import { PictureField } from '@/app/core/widgets/picture/picture_field';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { CaseForm, notYetOnline } from '../controllers/case_form';
import css from './case_views.module.css';

/** The form for a repair, a complaint, or feedback on either. */
export const CaseFormView = observer(function CaseFormView() {
  const { questions, type, addressController, detailController, imgList, isOnline, chooseType, submit } =
    useController(CaseForm);
  const readOnly = submit.isRunning;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title={questions.title} />
      <ScrollView className="grow">
        {!isOnline && <PageNote>{notYetOnline}</PageNote>}
        {questions.type && (
          <Block className={css.question}>
            <FormRow required label={questions.type.label} value={type} onTap={chooseType} />
          </Block>
        )}
        {questions.place && (
          <Block className={css.question}>
            <FormRow
              required
              label={questions.place.label}
              hintText={questions.place.hint}
              controller={addressController}
              lines={2}
              readOnly={readOnly}
            />
          </Block>
        )}
        <Block className={css.question}>
          <FormRow
            required
            label={questions.detail.label}
            hintText={questions.detail.hint}
            controller={detailController}
            lines={4}
            readOnly={readOnly}
          />
        </Block>
        <Block title="上传图片" action={<small className={css.limit}>最多可上传{imgList.limit}张</small>}>
          <PictureField pictures={imgList} />
        </Block>
      </ScrollView>
      <BottomBtn text="提交" onTap={submit} />
    </div>
  );
});
