import type { ReactNode } from 'react';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import css from './wallet_scaffold.module.css';

/** The frame of the wallet's plain pages. */
export const WalletScaffold = ({ title, children }: { title: string; children: ReactNode }) => (
  <div className={`screen ${css.page}`}>
    <CommonAppBar title={title} />
    {children}
  </div>
);
