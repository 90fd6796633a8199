import { nav } from '@/app/core/navigation/navigator';
import { stopIfLeft } from '@/app/core/navigation/stop_if_left';
import type { Tool } from './picture_editing';

/** Opens the picture editor with `tool` selected. Resolves to the edited picture, or to undefined when cancelled. */
export async function editPicture(picture: File, tool: Tool = '裁剪'): Promise<File | undefined> {
  const { PictureEditing, PictureEditor } = await stopIfLeft(import('./picture_editor'));
  const editing = await stopIfLeft(PictureEditing.open(picture, tool));
  return nav.cover<File>((close) => <PictureEditor editing={editing} close={close} />);
}
