import { DioHttp, unreadable } from '@/app/core/utils/dio_http';
import { Failure } from '@/app/core/utils/failure';
import { isMap } from '@/app/core/utils/json_value';
import { FileModel } from '@/app/data/models/file_model';

function form(field: string, files: File[]): FormData {
  const data = new FormData();
  for (const file of files) data.append(field, file, file.name);
  return data;
}

function readFile(data: unknown): FileModel {
  if (data !== undefined && !isMap(data)) throw new Failure(unreadable);
  return FileModel.fromJson(data);
}

const loading = { extra: { loading: true } };

export async function uploadSingleFile(file: File): Promise<FileModel> {
  return readFile((await DioHttp.post('file/upload', { data: form('file', [file]), ...loading })).data);
}

type Progress = (sent: number, total: number) => void;

/**
 * Uploads all files in one request; the results are in the order of the files. The loading veil covers the app, unless
 * the page shows the progress itself with `onSendProgress`.
 */
export async function publishMultiFile(files: File[], onSendProgress?: Progress): Promise<FileModel[]> {
  const { data = [] } = await DioHttp.post('file/uploadFiles', {
    data: form('files', files),
    ...(onSendProgress ? { onSendProgress } : loading),
  });
  if (!Array.isArray(data)) throw new Failure(unreadable);
  return data.map(readFile);
}

/** Without the loading veil: the page shows the progress itself. */
export async function uploadSingleVideo(file: File, onSendProgress: Progress): Promise<FileModel> {
  const { data } = await DioHttp.post('file/uploadVideo', {
    data: form('file', [file]),
    sendTimeout: 300_000,
    receiveTimeout: 120_000,
    onSendProgress,
  });
  return readFile(data);
}
