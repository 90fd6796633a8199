import { nav } from '@/app/core/navigation/navigator';
import { whileHere } from '@/app/core/navigation/while_here';
import type { Tool } from './picture_editing';

/**
 * Lets the resident cut, turn and colour a picture, and draw and write on it, beginning with this tool; undefined when they
 * leave it as it is.
 */
export async function editPicture(picture: File, tool: Tool = '裁剪'): Promise<File | undefined> {
  const { PictureEditing, PictureEditor } = await whileHere(import('./picture_editor'));
  const editing = await whileHere(PictureEditing.open(picture, tool));
  return nav.cover<File>((close) => <PictureEditor editing={editing} close={close} />);
}
