import type { MakeDomain } from '../domain.ts';

/** Assessments, vital signs, tasks, medication, fences and uploaded reports. */
export const healthRecords: MakeDomain = () => ({ calls: {} });
