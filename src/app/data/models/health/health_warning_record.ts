import { type Model, model } from '@/app/core/utils/readers';
import { id, text, textOr } from './health_readers';

const metricName = text('metricName', 'signName', 'warnName', 'warnMsg', 'typeName', 'itemName', 'name');
const warnMsg = text('warnMsg', 'msg', 'message');

/** A warning about a measured value outside its normal range. */
export const HealthWarningRecordModel = model(
  {
    id: id('id', 'warnId', 'warningId', 'recordId'),
    title: (json) => {
      const name = metricName(json);
      return text('title', 'warnTitle', 'warningTitle')(json) || (name ? `${name}异常` : '健康预警');
    },
    content: (json) =>
      text('content', 'desc', 'remark', 'suggestion')(json) ||
      warnMsg(json) ||
      '检测到健康指标异常，请及时关注。',
    warnMsg,
    warningTime: text('warningTime', 'warnTime', 'warnDate', 'createTime', 'createdTime', 'time'),
    metricValue: textOr('--')('metricValue', 'signValue', 'signErr', 'warnValue', 'value', 'result'),
    handleResult: text('handleResult', 'handleAdvice', 'suggestion', 'disposeRemark'),
    /** Where it was measured, as "longitude,latitude". */
    remarks: text('remarks', 'remark'),
  },
  {
    get warnMessageText() {
      return this.warnMsg || (this.content === this.title ? '' : this.content);
    },
    get dateText() {
      return this.warningTime.slice(0, 10) || '--';
    },
    get timeText() {
      return (this.warningTime.length < 16 ? this.warningTime : this.warningTime.slice(11, 16)) || '--';
    },
  },
);
export type HealthWarningRecordModel = Model<typeof HealthWarningRecordModel>;
