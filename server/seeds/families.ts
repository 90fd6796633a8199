import type { Archive, Families } from '../shared/families.ts';
import type { Resident, World } from '../world.ts';

/** 林小满's household: her mother-in-law 周阿姨, her father in 威海, and her daughter, who has no phone. */
export function seedFamilies(world: World): Families {
  const archive = (data: Archive['data'], owner?: Resident): Archive => {
    const id = world.newId();
    const qzFileLife = {
      id: world.newId(),
      fileId: id,
      drinkRate: '0',
      smoke: '0',
      ifSitin: '1',
      trainWay: '1',
    };
    return { id, owner, data: { nation: '汉族', qzFileLife, ...data } };
  };
  const [xiaoman, zhou, chen] = [
    world.byPhone('13800138000'),
    world.byPhone('13900139000'),
    world.byPhone('13700137000'),
  ];

  const own = archive(
    {
      name: '林小满',
      phone: xiaoman.phone,
      sex: '1',
      birthday: '1991-05-21 08',
      height: 163,
      weight: 52.5,
      nativePlace: '山东威海',
      area: '威海市环翠区',
      addr: '澄屿花园3栋2单元602',
    },
    xiaoman,
  );
  const aunt = archive(
    {
      name: '周慧琴',
      phone: zhou.phone,
      sex: '1',
      birthday: '1956-11-02 06',
      height: 158,
      weight: 59,
      nativePlace: '浙江杭州',
      area: '威海市环翠区',
      addr: '澄屿花园2栋501',
      remarks: '每天早上七点，喷泉广场打太极',
    },
    zhou,
  );
  const father = archive({
    name: '林国栋',
    phone: '13500135108',
    sex: '0',
    birthday: '1960-02-14 10',
    height: 172,
    weight: 71,
    nativePlace: '山东威海',
  });
  const daughter = archive({
    name: '林一一',
    phone: '',
    sex: '1',
    birthday: '2019-06-01 14',
    height: 118,
    weight: 21,
  });
  const repairman = archive(
    {
      name: '陈建平',
      phone: chen.phone,
      sex: '0',
      birthday: '1978-03-15 04',
      height: 170,
      weight: 74,
      area: '威海市环翠区',
    },
    chen,
  );

  const related = (one: Archive, other: Archive, ...names: [string, string]) => ({
    id: world.newId(),
    between: [one, other] as [Archive, Archive],
    names,
  });
  return {
    archives: [own, aunt, father, daughter, repairman],
    relations: [
      related(own, aunt, '婆婆', '儿媳'),
      related(own, father, '爸爸', '女儿'),
      related(own, daughter, '女儿', '妈妈'),
      related(aunt, daughter, '孙女', '奶奶'),
    ],
  };
}
