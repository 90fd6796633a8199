import { observer } from 'mobx-react-lite';
import { Icon } from '@/app/core/widgets/icon';
import { NetImage } from '@/app/core/widgets/net_image';
import { Face } from '@/app/core/widgets/user/face';
import { type AroundHelpModel, helpKind } from '@/app/data/models/around_help';
import { AppLocationService } from '@/app/data/services/app_location_service';
import near from '@/assets/images/help_near.svg?raw';
import css from './help_info.module.css';

const HelpTag = ({ helpType, text }: { helpType: number; text?: string }) => {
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
  /** A line between the title and the reward. */
  note?: string;
  /** A plain row of a white page, instead of a card. */
  flat?: boolean;
}

export const HelpRow = ({ help, onTap, note, flat }: Props) => (
  <button type="button" className={`press ${flat ? css.flat : 'tile'} ${css.row}`} onClick={onTap}>
    <NetImage url={help.firstPic} width={55} height={55} />
    <HelpInfo help={help} note={note} />
  </button>
);

interface InfoProps {
  help: AroundHelpModel;
  note?: string;
  /** Also shows the publisher. */
  compact?: boolean;
}

/** Title, distance, reward and number of helpers of a request. */
export const HelpInfo = observer(function HelpInfo({ help, note, compact }: InfoProps) {
  const distanceText = AppLocationService.distance(help.distanceText);
  const distance = distanceText && (
    <span className={css.distance}>
      <Icon svg={near} size={13} />
      {distanceText}
    </span>
  );
  return (
    <span className={`num ${css.info}`}>
      <span className={css.title}>
        <HelpTag helpType={help.helpType} />
        <b className="cut">{help.title}</b>
      </span>
      {note && <span className={`cut ${css.note}`}>{note}</span>}
      {compact && (
        <span className={css.by}>
          <Face url={help.memberHeading} size={18} />
          <span className="cut grow">{help.memberName || '发布人'}</span>
          {distance}
        </span>
      )}
      <span className={css.reward}>
        <b className="grow">{help.priceText}</b>
        {!compact && distance}
        <span className={css.count}>{help.applyCountText}</span>
      </span>
    </span>
  );
});
