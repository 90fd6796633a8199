import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { toast } from '@/app/core/widgets/toast';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { ownPreferences } from '@/app/data/services/own_preferences';

const key = 'profile_location';

const countries = [
  { initial: '选择地区', names: ['中国'] },
  { initial: 'A', names: ['安道尔', '奥地利', '澳大利亚', '阿尔巴尼亚'] },
  { initial: 'B', names: ['冰岛'] },
];

/** Where the resident says that they live. The server has no place for it yet: the phone keeps it. */
export class SettingsProfileLocationController {
  readonly keyword = new TextController();
  location = ownPreferences.get(key);

  constructor(private readonly entry: Entry) {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  onInit() {
    AppLocationService.to.ensureLocation();
  }

  get options() {
    const { address = '', fullAddress = '' } = AppLocationService.to.knownLocation ?? {};
    const here = address || fullAddress;
    const options = [
      { title: '不显示位置', note: '', location: '不展示' },
      { title: '当前所在地', note: here, location: here },
      { title: '福建地区', note: '以后在主页中展示你选择的大体位置', location: '福建地区' },
    ];
    return options.filter(({ title, location }) => location && this.matches(title + location));
  }

  get countries() {
    return countries
      .map(({ initial, names }) => ({ initial, names: names.filter(this.matches) }))
      .filter(({ names }) => names.length > 0);
  }

  private matches(text: string) {
    return text.includes(this.keyword.text.trim());
  }

  choose(location: string) {
    this.location = location;
    ownPreferences.set(key, location);
    toast('保存成功');
    this.entry.close();
  }

  async chooseRegion() {
    const region = await nav.push('/settings/edit-profile/region');
    if (region) this.choose(region);
  }
}
