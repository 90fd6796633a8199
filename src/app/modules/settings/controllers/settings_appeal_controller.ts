import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { toast } from '@/app/core/widgets/toast';
import { ownPreferences } from '@/app/data/services/own_preferences';

const key = 'settings_appeal';

/** The text of an appeal. The server doesn't accept appeals yet, so it is only kept on the phone. */
export class SettingsAppealController {
  readonly content = new TextController(ownPreferences.get(key));

  constructor(private readonly entry: Entry) {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  keep(text: string) {
    ownPreferences.set(key, text);
  }

  submit() {
    toast('已保存在本机');
    this.entry.close();
  }
}
