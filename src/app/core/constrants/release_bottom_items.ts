/** The three classified publish forms, which switch between each other in their bottom bar. */
export const ReleaseBottomItems = {
  bottomBarItems: [
    { label: '发闲置', route: '/release/secondh' },
    { label: '发零工', route: '/release/employment' },
    { label: '发房源', route: '/release/house' },
  ],
} as const;
