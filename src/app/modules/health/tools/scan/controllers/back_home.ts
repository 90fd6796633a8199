import { nav } from '@/app/core/navigation/navigator';

/** Back to where the family's health is shown. */
export const backHome = () => nav.popUntil(['/health/home', '/main/tab'], { orFirst: true });
