import type { Close } from '@/app/core/navigation/navigator';
import { AgreementLink } from '@/app/core/widgets/agreement_link';
import { DialogButtons } from '@/app/core/widgets/dialog_buttons';
import css from './agreement_dialog.module.css';

const summary = [
  '请您点击同意前仔细阅读并充分理解相关条款，尤其是重要条款。',
  '为了便于您理解《澄屿坊用户服务协议》特向您说明如下:',
  '1.为向您提供相关基本业务功能，我们会收集处理您必要的个人信息;',
  '2为了向您提供更契合您需求的页面展示，产品及服务(比如展示所在地附近的门店等)，您需要授权我们获取您的位置权限，您有权拒绝我们获取您的位置权限，拒绝或者撤回授权后会影响您使用我们提供的基本业务功能;',
  '3我们会采取业界新进的安全措施保护您的信息安全;',
  '4未经您同意，我们不会从第三方获取，共享或向其提供您的信息;',
  '如您对以上协议有任何疑问，您可以通过以上协议中披露的联系方式与我们取得联系。如您同意以上协议内容，请点击“同意”并开始使用我们的产品和服务!',
];

export function AgreementDialog({ close }: { close: Close<boolean> }) {
  return (
    <div className={css.dialog}>
      <h2>温馨提示</h2>
      <div className={css.text}>
        <p>亲爱的用户，感谢您信任并使用澄屿坊!</p>
        <p>
          我们根据相关法律法规制定了
          <AgreementLink title="用户协议">澄屿坊用户服务协议</AgreementLink>和
          <AgreementLink title="隐私政策">澄屿坊隐私条款</AgreementLink>
        </p>
        {summary.map((line) => (
          <p key={line}>{line}</p>
        ))}
      </div>
      <DialogButtons cancelText="不同意" confirmText="同意" close={close} />
    </div>
  );
}

export function RefusalDialog({ close }: { close: Close<boolean> }) {
  return (
    <div className={css.dialog}>
      <p className={css.lead}>
        您需要同意本隐私政策
        <wbr />
        才能继续使用澄屿坊
      </p>
      <p className={css.reason}>若您不同意本隐私权政策，很遗憾我们将无法为您提供服务</p>
      <DialogButtons cancelText="退出应用" confirmText="再次查看" close={close} />
    </div>
  );
}
