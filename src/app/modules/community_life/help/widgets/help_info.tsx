import { Icon } from '@/app/core/widgets/icon';
import { NetImage } from '@/app/core/widgets/net_image';
import { type AroundHelpModel, helpKind } from '@/app/data/models/around_help';
import near from '@/assets/images/help_near.svg?raw';
import css from './help_info.module.css';

export const HelpTag = ({ helpType, text }: { helpType: number; text?: string }) => {
  const { word, look } = helpKind(helpType);
  return (
    <i className={css.tag} data-kind={look}>
      {text ?? word}
    </i>
  );
};

interface Props {
  help: AroundHelpModel;
  onTap: () => void;
}

/** A request among others. */
export const HelpRow = ({ help, onTap }: Props) => (
  <button type="button" className={`press tile ${css.row}`} onClick={onTap}>
    <NetImage url={help.firstPic} width={64} height={64} />
    <HelpInfo help={help} />
  </button>
);

/** What it is, who asks, how far away, and what they give. */
export const HelpInfo = ({ help }: { help: AroundHelpModel }) => (
  <span className={`num ${css.info}`}>
    <span className={css.title}>
      <HelpTag helpType={help.helpType} />
      <b className="cut">{help.title}</b>
    </span>
    <span className={css.by}>
      <NetImage url={help.memberHeading} width={18} height={18} />
      <span className="cut grow">{help.memberName || '发布人'}</span>
      <Icon svg={near} size={13} />
      {help.distanceText}
    </span>
    <span className={css.reward}>
      <b>{help.priceText}</b>
      {help.applyCountText}
    </span>
  </span>
);
