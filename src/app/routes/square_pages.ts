import type { Routes } from '@/app/core/navigation/navigator';

/** Videos, posts, search, user pages, publishing, listings. */
export const squarePages: Routes = {
  '/square/home': () => import('@/app/modules/square/home/bindings/square_home_binding'),
  '/square/video/info': () => import('@/app/modules/square/video/bindings/square_video_info_binding'),
  '/user/follow': () => import('@/app/modules/square/user/bindings/user_follow_binding'),
  '/search/home': () => import('@/app/modules/square/search/bindings/search_home_binding'),
  '/search/list': () => import('@/app/modules/square/search/bindings/search_list_binding'),
  '/discovery/rank': () => import('@/app/modules/square/discovery/bindings/discovery_rank_binding'),
  '/release/home': () => import('@/app/modules/square/release/bindings/release_home_binding'),
  '/release/imgt': () => import('@/app/modules/square/release/bindings/release_imgt_binding'),
  '/imgt/detail': () => import('@/app/modules/square/imgt/bindings/imgt_detail_binding'),
  '/square/imgt/imgd': () => import('@/app/modules/square/imgt/bindings/square_imgt_imgd_binding'),
  '/secondh/home': () => import('@/app/modules/square/listing/bindings/secondh_home_binding'),
  '/house/home': () => import('@/app/modules/square/listing/bindings/house_home_binding'),
  '/employment/home': () => import('@/app/modules/square/listing/bindings/employment_home_binding'),
  '/square/secondh/detail': () => import('@/app/modules/square/listing/bindings/secondh_detail_binding'),
  '/house/detail': () => import('@/app/modules/square/listing/bindings/house_detail_binding'),
  '/employment/detail': () => import('@/app/modules/square/listing/bindings/employment_detail_binding'),
  '/release/secondh': () => import('@/app/modules/square/release/bindings/release_secondh_binding'),
  '/release/house': () => import('@/app/modules/square/release/bindings/release_house_binding'),
  '/release/employment': () => import('@/app/modules/square/release/bindings/release_employment_binding'),
  '/album/album': () => import('@/app/modules/album/bindings/album_album_binding'),
  '/album/img': () => import('@/app/modules/album/bindings/album_img_binding'),
  '/album/video': () => import('@/app/modules/album/bindings/album_video_binding'),
  '/square/camera/video': () => import('@/app/modules/square/camera/bindings/square_camera_video_binding'),
  '/square/release/video': () => import('@/app/modules/square/release/bindings/release_video_binding'),
};
