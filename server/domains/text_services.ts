import { Envelope, type MakeDomain, refuse } from '../domain.ts';

const wishes = ['欢迎邻居们来聊聊～', '有同样想法的邻居，留言告诉我吧！', '大家有空也来看看～'];

/** Rewords the texts of residents' posts. */
export const textServices: MakeDomain = () => ({
  calls: {
    'POST velmora-langchain4j/api/text-optimization/generate-essay': ({ body }) => {
      const text = String(body.baseText ?? '').trim();
      if (!text && !body.imageUrl) refuse('请输入描述或上传图片');
      // Already reworded.
      if (text.startsWith('✨')) return new Envelope({ msg: text });
      const wish = wishes[text.length % wishes.length];
      const first = text
        ? text.replace(/([^。！？!?～~…])$/, '$1。')
        : '随手拍下的一刻，小区的日子就是这样慢慢变好的。';
      return new Envelope({ msg: `✨ ${first}\n${wish}` });
    },
  },
});
