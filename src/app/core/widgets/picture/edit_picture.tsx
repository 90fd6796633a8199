import { nav } from '@/app/core/navigation/navigator';
import { whileHere } from '@/app/core/navigation/while_here';
import type { Tool } from './picture_editing';

/** Opens the picture editor with `tool` selected. Resolves to the edited picture, or to undefined when cancelled. */
export async function editPicture(picture: File, tool: Tool = '裁剪'): Promise<File | undefined> {
  const { PictureEditing, PictureEditor } = await whileHere(import('./picture_editor'));
  const editing = await whileHere(PictureEditing.open(picture, tool));
  return nav.cover<File>((close) => <PictureEditor editing={editing} close={close} />);
}
