/*
 * Answers the calls for the device catalogue, for binding and unbinding devices, and for stations.
 * Both calls that bind a device go through `bind`, which compares codes in their plain form and
 * reuses a binding that the archive already has. The bindings are one array in the world's part
 * 'health devices', and handlers change it in place with push and splice. Replies about devices
 * are shaped by `row`, so the stored `Archive` object itself is not sent.
 */
import type { Int64 } from '../../src/app/core/utils/json_value.ts';
import { byId, type MakeDomain, refuse, requireFields } from '../domain.ts';
import {
  type DeviceKind,
  type DeviceProduct,
  deviceShelves,
  instruments,
  stations,
} from '../seeds/health_devices.ts';
import {
  type Archive,
  archiveFor,
  archiveOrOwn,
  familiesOf,
  mayUse,
  memberFor,
  ownArchive,
  recordFor,
} from '../shared/families.ts';
import type { Resident, World } from '../world.ts';

interface Binding {
  id: Int64;
  archive: Archive;
  code: string;
  name: string;
  /**
   * True for seeded bindings and those from "insertQztHealthDevice", false for those bound by
   * serial number. The device list shows only the true ones.
   */
  isWorn: boolean;
  kind?: DeviceKind;
  product?: DeviceProduct;
}

const kinds = deviceShelves.flatMap((shelf) => shelf.kinds);
/**
 * Makes codes comparable however they were typed: 'AXW2-260518' and 'axw2 260518' both become
 * 'axw2260518'. A missing code becomes ''.
 */
const plainCode = (code: unknown) =>
  String(code ?? '')
    .toLowerCase()
    .replace(/[\s:-]/g, '');

/** 林小满's father wears a watch, so that the geofence can be tried: it needs one. */
function seedBindings(world: World): Binding[] {
  // The cast relies on the seeded families holding this name. Without it `archive` would be
  // undefined and `row` would fail on `archive.id`.
  const archive = familiesOf(world).archives.find(({ data }) => data.name === '林国栋') as Archive;
  const kind = kinds.find(({ categoryCode }) => categoryCode === 'watch');
  const product = kind?.products[0];
  const name = product?.productName ?? '';
  return [{ id: world.newId(), archive, code: 'AXW2-260518', name, isWorn: true, kind, product }];
}

/** Finds the product by its serial number, which begins with the model. */
function madeAs(code: string) {
  // The first match in catalogue order wins, so if one model's plain form begins another's, their
  // order on the shelves decides.
  for (const kind of kinds)
    for (const product of kind.products)
      if (plainCode(code).startsWith(plainCode(product.productModel)))
        return { name: product.productName, kind, product };
  // An unknown model still gets a name, but no kind or product, so `row` leaves the category and
  // product fields undefined.
  return { name: '居家设备' };
}

/** Health devices: the catalogue, who has bound which, stations. */
export const healthDevices: MakeDomain = (world) => {
  const bindings = world.part('health devices', () => seedBindings(world));

  const row = ({ id, archive, code, name, kind, product }: Binding) => ({
    bindingId: id,
    fileId: archive.id,
    deviceCode: code,
    deviceName: name,
    categoryId: kind?.id,
    categoryCode: kind?.categoryCode,
    categoryName: kind?.categoryName,
    productId: product?.id,
    productName: product?.productName,
    productModel: product?.productModel,
    protocolCode: product?.protocolCode,
  });

  /** Binds a device to an archive. A family may share one, but a device of other people is refused. */
  function bind(resident: Resident, added: Omit<Binding, 'id'>) {
    // One device can have several bindings, one for each archive that shares it.
    const same = bindings.filter(({ code }) => plainCode(code) === plainCode(added.code));
    // A single binding in an archive closed to this resident is enough to refuse. This must run
    // before the search for a known binding and before the push.
    if (same.some(({ archive }) => !mayUse(world, resident, archive))) refuse('该设备已被其他用户绑定');
    // Binding the same device to the same archive again adds nothing: the existing binding is
    // returned with its id, and its stored fields stay as they were.
    const known = same.find(({ archive }) => archive === added.archive);
    if (known) return known;
    const binding = { id: world.newId(), ...added };
    bindings.push(binding);
    return binding;
  }

  return {
    calls: {
      'GET health/front/deviceCategory/tree': () =>
        deviceShelves.map(({ kinds: children, ...shelf }, sortOrder) => ({
          ...shelf,
          sortOrder,
          children: children.map(({ products: _, ...kind }, place) => ({
            ...kind,
            parentId: shelf.id,
            sortOrder: place,
          })),
        })),
      'GET health/front/deviceCategory/products': ({ query }) => {
        const kind = byId(kinds, query.categoryId) ?? refuse('设备分类不存在');
        return kind.products.map((product, sortOrder) => ({
          ...product,
          categoryId: kind.id,
          categoryName: kind.categoryName,
          sortOrder,
        }));
      },

      'GET health/healthDevice/list': ({ resident, query }) => {
        const archive = archiveOrOwn(world, resident, query.fileId);
        return bindings.filter((one) => one.isWorn && one.archive === archive).map(row);
      },
      'POST health/healthDevice/insertQztHealthDevice': ({ resident, body }) => {
        const numbers = 'type fileId? categoryId? productId?';
        requireFields(body, { numbers, texts: 'deviceCode name?' });
        // Trimming comes first, so a code of spaces alone becomes '' and is refused too.
        const code = String(body.deviceCode ?? '').trim() || refuse('设备编码不能为空');
        const kind = byId(kinds, body.categoryId);
        const product = byId(
          kinds.flatMap(({ products }) => products),
          body.productId,
        );
        const archive = archiveOrOwn(world, resident, body.fileId);
        // The sent name comes first, then the product's, then the category's, then a general word.
        // An empty string that was sent is kept, as `??` replaces only null and undefined.
        const name = String(body.name ?? product?.productName ?? kind?.categoryName ?? '健康设备');
        return { id: bind(resident, { archive, code, name, isWorn: true, kind, product }).id };
      },
      'DELETE health/healthDevice/unbind': ({ resident, query }) => {
        const archive = archiveFor(world, resident, query.fileId);
        // Both archive and code must match, so relatives who share the device keep their own
        // bindings.
        const place = bindings.findIndex(
          (one) => one.archive === archive && plainCode(one.code) === plainCode(query.deviceCode),
        );
        // Has to stop the call before the splice: with a place of -1, splice would remove the last
        // binding in the array.
        if (place < 0) refuse('该设备未绑定');
        bindings.splice(place, 1);
      },

      'GET health/binding/bind': ({ resident, query }) => {
        const code = query.deviceSn?.trim() || refuse('设备序列号不能为空');
        const archive = ownArchive(world, resident);
        // `madeAs` supplies the name, and the kind and product if the model is known.
        const { id } = bind(resident, { archive, code, isWorn: false, ...madeAs(code) });
        return { bindingId: id, deviceId: id };
      },
      'GET health/binding/unbind/:id': ({ resident, params }) => {
        const binding = recordFor(world, resident, bindings, params.id, '绑定记录不存在');
        // `indexOf` compares by identity, so this needs the stored object itself, not a copy of
        // it.
        bindings.splice(bindings.indexOf(binding), 1);
      },
      'GET health/healthDevice/selectQztHealthDeviceById': ({ resident, query }) =>
        row(recordFor(world, resident, bindings, query.id, '设备不存在')),

      'GET health/iot/app/fence/check-device': ({ resident, query }) => {
        // Here the category decides and `isWorn` plays no part, so a watch bound by serial number
        // counts as well.
        const archive = memberFor(world, resident, query.relativeId);
        return {
          devices: bindings
            .filter((one) => one.archive === archive && one.kind?.categoryCode === 'watch')
            .map(row),
        };
      },

      'GET health/front/cabin/getByCode': ({ query }) =>
        stations.find(({ cabinCode }) => cabinCode === query.cabinCode) ?? refuse('健康小屋不存在'),
      'PUT health/front/file/bindCabin': ({ resident, query }) => {
        // The station must be known before its code is written into the archive's data.
        if (!stations.some(({ cabinCode }) => cabinCode === query.cabinCode)) refuse('健康小屋不存在');
        archiveFor(world, resident, query.fileId).data.cabinCode = query.cabinCode;
      },
      'GET health/front/device/getBySign': ({ query }) => instruments[query.sign ?? ''] ?? '',
    },
  };
};
