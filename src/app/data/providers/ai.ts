import { DioHttp } from '@/app/core/utils/dio_http';
import { saidIn } from '@/app/data/models/response_model';

/** The same text in better words; for a picture alone, words of the server's own. */
export async function optimizedTextLayout(baseText: string, imageUrl: string): Promise<string> {
  const { msg } = await DioHttp.post('velmora-langchain4j/api/text-optimization/generate-essay', {
    data: { imageUrl, baseText },
    extra: { loading: true, asks: true },
  });
  return saidIn(msg, '');
}
