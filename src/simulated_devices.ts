import { SimulatedPulseDevices } from '@/morvek_sdk/simulated_pulse_devices';
import { ScriptedAlipay, ScriptedWechat } from '@/platform/scripted_payments';
import { ScriptedWakeWord } from '@/platform/scripted_wake_word';
import { simulated } from '@/platform/simulated';
import { ScriptedRing } from '@/ring_product_plugin/scripted_ring';

// Only for the stand-in server: from a release build, the bundler removes this block and the devices' code.
if (import.meta.env.MODE === 'standin') {
  simulated.alipay = new ScriptedAlipay();
  simulated.bleCentral = new SimulatedPulseDevices();
  simulated.ringChannel = new ScriptedRing();
  const wakeWord = new ScriptedWakeWord();
  simulated.wakeWord = wakeWord;
  // For the browser's console: 小屿 answers as if its name had been said.
  Object.assign(globalThis, { sayWakeWord: wakeWord.say });
  simulated.wechat = new ScriptedWechat();
}
