/*
 * Stores the uploads that came under the expected field name and answers with the address and
 * original name of each.
 */
import { type Call, type MakeDomain, refuse } from '../domain.ts';
import { keepUpload } from '../files.ts';

/** What residents attach. It is kept and served until the server stops. */
export const file: MakeDomain = (world) => {
  const keep = ({ files }: Call, field: string) =>
    files
      .filter((upload) => upload.field === field)
      .map((upload) => ({ url: world.file(keepUpload(upload.file)), name: upload.file.name }));
  // All files of the field are stored before the first is picked. No file means a refusal here,
  // while uploadFiles answers an empty list.
  const keepOne = (call: Call) => keep(call, 'file')[0] ?? refuse('请选择要上传的文件');

  return {
    calls: {
      'POST file/upload': keepOne,
      'POST file/uploadVideo': keepOne,
      'POST file/uploadFiles': (call) => keep(call, 'files'),
    },
  };
};
