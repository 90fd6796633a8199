import care from '@/assets/images/service_care.svg';
import child from '@/assets/images/service_child.svg';
import cleaning from '@/assets/images/service_cleaning.svg';
import home from '@/assets/images/service_home.svg';
import repair from '@/assets/images/service_repair.svg';

const icons = [care, repair, cleaning, child, home];

/** For a service without a picture of its own, by its place among the others. */
export const serviceIcon = (place: number) => icons[place % icons.length] ?? care;
