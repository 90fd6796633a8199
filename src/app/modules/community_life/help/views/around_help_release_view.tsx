/*
 * Draws the form for publishing a help request. The controller holds the texts, choices, pictures
 * and errors; the view binds each field to it and asks `errorAt` for the message belonging to that
 * field. Fields that are typed get a text controller, while the place, type, times and sign-in way
 * show a value and open a chooser when tapped. The chosen type decides which rows appear, and
 * after a failed check the page scrolls to the first message.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { Block } from '@/app/core/widgets/block';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { SmsCodeButton } from '@/app/core/widgets/button/sms_code_button';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FormRow } from '@/app/core/widgets/element/form_row';
import { TextField } from '@/app/core/widgets/element/text_field';
import { PictureField } from '@/app/core/widgets/picture/picture_field';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { helpRequest, volunteerCall } from '@/app/data/models/around_help';
import {
  AroundHelpReleaseController,
  helpTypes,
  signInTypes,
} from '../controllers/around_help_release_controller';
import css from './around_help_release_view.module.css';

/**
 * Finds the label of a chosen number. A number that isn't among the options, such as one standing
 * for no choice yet, gives '' so that the row has no value to show.
 */
const labelOf = (options: { value: number; label: string }[], chosen: number) =>
  options.find(({ value }) => value === chosen)?.label ?? '';

/**
 * The line breaks in this literal are part of the hint. Indenting its lines to match the code
 * would put the spaces into the field.
 */
const contentHint = `请输入求助内容不少于15个字

温馨提示
1.设置合理的预算报价可以吸引更多帮助
2.需求详情中含必要信息（如时间，地点等要求）`;

/**
 * Shows the message under fields that aren't a `FormRow`, which gets its error as a prop instead.
 * The role does more than announce the text: the view finds the place to scroll to by it, so it
 * can't be dropped or changed alone.
 */
const Wrong = ({ text }: { text?: string }) =>
  text && (
    <p className={css.wrong} role="alert">
      {text}
    </p>
  );

export const AroundHelpReleaseView = observer(function AroundHelpReleaseView() {
  const form = useController(AroundHelpReleaseController);
  // `errorAt` is taken off the form and called on its own, so it must keep working without `form.`
  // in front of it.
  const { texts, helpType, lastProblem, errorAt } = form;
  const page = useRef<HTMLDivElement>(null);
  // Effects run after the page is updated, so the messages of the failed check are already in
  // place when this searches for them. `querySelector` returns the first match in document order,
  // which is the topmost problem whichever one `lastProblem` refers to. If there is no match,
  // nothing scrolls.
  useEffect(() => {
    const wrong = lastProblem && page.current?.querySelector('[role="alert"]');
    wrong?.scrollIntoView({ block: 'center', behavior: 'smooth' });
  }, [lastProblem]);
  // The organization row belongs to a volunteer call; sign-in way, price and total belong to a
  // help request; a type that is neither shows none of them. Times are cut to 16 characters, which
  // turns "YYYY-MM-DD HH:mm:ss" into "YYYY-MM-DD HH:mm" for display and leaves the form's value
  // whole. `data-open` is given undefined and not false once there is a total, because React would
  // write "false" as the attribute's value and a selector for its presence would still match.
  return (
    <div ref={page} className={`screen ${css.page}`}>
      <CommonAppBar title="发布求助" />
      <ScrollView className="grow">
        <Block title="求助标题">
          <TextField
            className={css.text}
            controller={texts.title}
            hintText="请输入求助标题不少于15个字"
            isWrong={Boolean(errorAt('title'))}
            maxLength={100}
            lines={2}
          />
          <Wrong text={errorAt('title')} />
        </Block>
        <Block title="求助详细说明">
          <TextField
            className={css.text}
            controller={texts.content}
            hintText={contentHint}
            isWrong={Boolean(errorAt('content'))}
            maxLength={300}
            lines={7}
          />
          <Wrong text={errorAt('content')} />
        </Block>
        <Block>
          <FormRow
            label="地址选择:"
            error={errorAt('place')}
            value={texts.place.text}
            hintText="定位具体位置"
            onTap={form.openLocationPicker}
          />
          <FormRow
            label="详细地址:"
            error={errorAt('address')}
            controller={texts.address}
            hintText="详细地址-门牌号"
            maxLength={100}
          />
        </Block>
        <Block title="添加图片">
          <PictureField pictures={form.pictures} />
          <Wrong text={errorAt('pictures')} />
        </Block>
        <Block>
          <FormRow
            label="求助分类:"
            error={errorAt('helpType')}
            value={labelOf(helpTypes, helpType)}
            hintText="请选择分类"
            onTap={form.selectHelpType}
          />
        </Block>
        <Block>
          {helpType === volunteerCall && (
            <FormRow
              label="发布组织:"
              error={errorAt('organization')}
              controller={texts.organization}
              hintText="请填写发布组织姓名"
            />
          )}
          <FormRow
            label="联系电话:"
            error={errorAt('phone')}
            controller={texts.phone}
            hintText="请填写联系人电话"
            keyboardType="tel"
            onChanged={form.typePhone}
          >
            <SmsCodeButton code={form.sms} text="发送验证码" />
          </FormRow>
          <FormRow
            label="验证码"
            error={errorAt('code')}
            controller={texts.code}
            hintText="输入验证码"
            keyboardType="numeric"
            maxLength={6}
          />
          <FormRow
            label="开始时间:"
            error={errorAt('startTime')}
            value={form.startTime.slice(0, 16)}
            hintText="请选择开始时间"
            onTap={() => form.selectDateTime('startTime')}
          />
          <FormRow
            label="结束时间:"
            error={errorAt('endTime')}
            value={form.endTime.slice(0, 16)}
            hintText="请选择结束时间"
            onTap={() => form.selectDateTime('endTime')}
          />
          {helpType === helpRequest && (
            <>
              <FormRow
                label="签到方式:"
                error={errorAt('signInType')}
                value={labelOf(signInTypes, form.signInType)}
                hintText="请选择签到方式"
                onTap={form.selectSignInType}
              />
              <FormRow
                label="出价:"
                error={errorAt('reward')}
                controller={texts.reward}
                hintText="请输入每人金额"
                keyboardType="decimal"
                maxLength={9}
                onChanged={form.typeReward}
              >
                元/人
              </FormRow>
              <FormRow label="总价:">
                <span className={`num ${css.total}`} data-open={!form.total || undefined}>
                  {form.total ? `${form.total}元` : '根据出价和申请人次自动计算'}
                </span>
              </FormRow>
            </>
          )}
          <FormRow
            label="申请人次:"
            error={errorAt('people')}
            controller={texts.people}
            hintText="请填写申请人次"
            keyboardType="numeric"
            maxLength={4}
            onChanged={form.typePeople}
          />
        </Block>
      </ScrollView>
      <BottomBtn text={form.submit.isRunning ? '提交中...' : '提交发布'} onTap={form.submit} />
    </div>
  );
});
