import { lazy, Suspense } from 'react';
import { nav } from '@/app/core/navigation/navigator';

const PictureEditor = lazy(() => import('./picture_editor'));
const MarkBoard = lazy(() => import('./mark_board').then(({ MarkBoard }) => ({ default: MarkBoard })));

/** Lets the resident crop and turn a picture; undefined when they leave it as it is. */
export const editPicture = (picture: File) =>
  nav.cover<File>((close) => (
    <Suspense>
      <PictureEditor picture={picture} close={close} />
    </Suspense>
  ));

/** Goes straight to drawing and writing on it. */
export async function markPicture(picture: File) {
  const { width, height } = await createImageBitmap(picture);
  return nav.cover<File>((close) => (
    <Suspense>
      <MarkBoard picture={picture} proportion={width / height} onBack={() => close()} onDone={close} />
    </Suspense>
  ));
}
