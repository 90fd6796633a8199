import type { ReactNode } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { settings } from '@/settings';

const pages = {
  免责声明: 'velmoramzsm.html',
  用户协议: 'yhxy.html',
  隐私政策: 'ysxy.html',
};

type Title = keyof typeof pages;

const addressOf = (title: Title) => new URL(pages[title], settings.webHost).href;

/** Opens one of the product's agreement pages over whatever is shown. */
export const openAgreement = (title: Title) => nav.push('/common/web', { title, url: addressOf(title) });

interface Props {
  title: Title;
  /** Shown instead of the title. */
  children?: ReactNode;
}

/** Links to an agreement from within a text. An `<a>`, because a button wouldn't wrap with the text. */
export const AgreementLink = ({ title, children = title }: Props) => (
  <a
    href={addressOf(title)}
    onClick={(event) => {
      event.preventDefault();
      openAgreement(title);
    }}
  >
    《{children}》
  </a>
);
