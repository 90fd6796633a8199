import { DioHttp } from '@/app/core/utils/dio_http';
import { messageOr } from '@/app/data/models/response_model';

/** Returns `baseText` in better words. If that is empty, the server writes a text for the picture. */
export async function optimizedTextLayout(baseText: string, imageUrl: string): Promise<string> {
  const { msg } = await DioHttp.post('velmora-langchain4j/api/text-optimization/generate-essay', {
    data: { imageUrl, baseText },
    extra: { loading: true, onlyReads: true },
  });
  return messageOr(msg, '');
}
