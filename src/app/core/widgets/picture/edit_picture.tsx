import { lazy, Suspense } from 'react';
import { nav } from '@/app/core/navigation/navigator';

const PictureEditor = lazy(() => import('./picture_editor'));

/** Lets the resident crop and turn a picture; undefined when they leave it as it is. */
export const editPicture = (picture: File) =>
  nav.cover<File>((close) => (
    <Suspense>
      <PictureEditor picture={picture} close={close} />
    </Suspense>
  ));
