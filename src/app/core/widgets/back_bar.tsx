import { BackButton } from './back_button';
import css from './bars.module.css';

interface Props {
  title: string;
  titleColor?: string;
  /** Transparent by default. */
  backgroundColor?: string;
}

export const BackBarWidget = ({ title, titleColor, backgroundColor = 'transparent' }: Props) => (
  <header
    className={`${css.bar} ${css.tall}`}
    data-ground={titleColor === '#fff' ? 'dark' : undefined}
    style={{ background: backgroundColor, color: titleColor }}
  >
    <BackButton color="currentColor" />
    <h1 className="cut">{title}</h1>
  </header>
);

/** The same bar, pinned to the top of the scrolling element around it. */
export const BackBar = (props: Omit<Props, 'titleColor'>) => (
  <div className={css.pinned}>
    <BackBarWidget {...props} />
  </div>
);
