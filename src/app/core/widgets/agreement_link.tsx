import type { ReactNode } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { settings } from '@/settings';

const pages = {
  免责声明: 'velmoramzsm.html',
  用户协议: 'yhxy.html',
  隐私政策: 'ysxy.html',
};

interface Props {
  title: keyof typeof pages;
  /** Other words than the title. */
  children?: ReactNode;
}

/** Opens one of the product's agreement pages over whatever is shown. A link and not a button, so that it wraps. */
export const AgreementLink = ({ title, children = title }: Props) => {
  const url = new URL(pages[title], settings.webHost).href;
  return (
    <a
      href={url}
      onClick={(event) => {
        event.preventDefault();
        nav.push('/common/web', { title, url });
      }}
    >
      《{children}》
    </a>
  );
};
