import care from '@/assets/images/service_care.svg';
import child from '@/assets/images/service_child.svg';
import cleaning from '@/assets/images/service_cleaning.svg';
import home from '@/assets/images/service_home.svg';
import repair from '@/assets/images/service_repair.svg';

const icons = [care, repair, cleaning, child, home];

/** The icon for a service without a picture. `place` is its index in the list. */
export const serviceIcon = (place: number) => icons[place % icons.length] ?? care;
