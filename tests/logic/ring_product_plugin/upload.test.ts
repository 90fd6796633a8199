/*
 * Follows a health reading from the scripted ring through the plugin and the DFU service to the
 * test server, and checks whose archive it lands in. The relativeId given on connecting decides
 * that, so the ring has to be connected before its data is fetched.
 */
import { expect, test, vi } from 'vitest';
import { DioHttp } from '@/app/core/utils/dio_http';
import { DfuService } from '@/app/data/services/dfu_service';
import { RingProductPlugin } from '@/ring_product_plugin/ring_product_plugin';
import { BluetoothDevice } from '@/ring_product_plugin/ring_product_plugin_data_type';
import { ScriptedRing } from '@/ring_product_plugin/scripted_ring';
import { relativesOf } from '../../../server/shared/families.ts';
import { measurementsOf } from '../../../server/shared/measurements.ts';
import { server, signIn, withServer, xiaoman } from '../stand_in.ts';

withServer();

test('the server keeps a reading for the member who wears the ring', async () => {
  vi.spyOn(console, 'debug').mockImplementation(() => {});
  const [member] = relativesOf(server.world, signIn(xiaoman));
  const dfu = await new DfuService(new RingProductPlugin(new ScriptedRing())).init();
  const id = 'D4:1E:07:5A:C3:20';
  const ring = BluetoothDevice.fromJson({ macAddress: id, deviceIdentifier: id, name: 'V8', rssiValue: -58 });
  await dfu.connectDevice(ring, { relativeId: member?.id });
  await dfu.getHealthData();
  expect(measurementsOf(server.world).at(-1)).toMatchObject({
    archive: member?.archive,
    values: { heartRate: 72, temperature: 36.5, steps: 3260 },
  });

  // This post bypasses the service and has an imei and a relativeId but no readings, so the server
  // must refuse its format.
  const upload = DioHttp.post('health/front/health/data/upload', { data: { imei: id, relativeId: 7 } });
  await expect(upload).rejects.toThrow('健康数据格式不正确');
});
