import { type MakeDomain, refuse } from '../domain.ts';

/** Takes the reports of what residents do. */
export const behavior: MakeDomain = () => ({
  calls: {
    'POST behavior/behavior/api/report': ({ body }) => {
      const { userId, eventLevel1, categorySmall, eventTime } = body;
      if (!userId || !eventLevel1 || !categorySmall || !eventTime) refuse('参数不完整');
    },
  },
});
