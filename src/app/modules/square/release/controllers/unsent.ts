import { encodeJson, isMap, type Json } from '@/app/core/utils/json_value';
import { readJson } from '@/app/core/utils/readers';
import { watchResident } from '@/app/core/utils/same_resident';
import { toast } from '@/app/core/widgets/toast';
import { ownPreferences } from '@/app/data/services/own_preferences';

/**
 * What a form is sending. When the sign-in ends meanwhile, the sign-in page takes the form's place, and phones close apps
 * as they like; what was written waits here until the resident opens the form again.
 */
export class Unsent {
  private readonly key: string;

  constructor(form: string) {
    this.key = `unsent_${form}`;
  }

  take(): Json | undefined {
    const written = readJson(ownPreferences.get(this.key) ?? '');
    if (!isMap(written)) return undefined;
    ownPreferences.remove(this.key);
    toast('上次没有发布的内容已恢复');
    return written;
  }

  /** As it stands by now, with the pictures that have arrived since. */
  keep(written: Json) {
    ownPreferences.set(this.key, encodeJson(written));
  }

  async during<T>(written: Json, publish: () => Promise<T>): Promise<T> {
    this.keep(written);
    const hasLeft = watchResident();
    try {
      return await publish();
    } finally {
      if (!hasLeft()) ownPreferences.remove(this.key);
    }
  }
}
