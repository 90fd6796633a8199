/** The estate's doors. The QR code of a door is "qztkm_" and its id. */
export const doors: { id: bigint; name: string; home?: string; isOffline?: true }[] = [
  { id: 1948327650219480001n, name: '南门人行闸机' },
  { id: 1948327650219480002n, name: '3栋2单元大门', home: '3栋2单元' },
  { id: 1948327650219480003n, name: '2栋1单元大门', home: '2栋1单元' },
  { id: 1948327650219480004n, name: '地下车库步行门', isOffline: true },
];
