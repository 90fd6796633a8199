import { BackButton } from './back_button';
import css from './bars.module.css';

interface Props {
  title: string;
  titleColor?: string;
  /** See-through unless given. */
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

/** The same, kept in view by the scrolling box that it stands in. */
export const BackBar = (props: Omit<Props, 'titleColor'>) => (
  <div className={css.pinned}>
    <BackBarWidget {...props} />
  </div>
);
