import { nav } from '@/app/core/navigation/navigator';

/** Goes back to the health page, or to the main tabs. */
export const backHome = () => nav.popUntil(['/health/home', '/main/tab'], { orFirst: true });
